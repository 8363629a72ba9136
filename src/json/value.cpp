/*
 * Copies, searches and compares JSON values by the kind of content that they hold.
 */
#include "json/value.h"

namespace quirebox {

// Delegating first makes this a complete null value, so its destructor runs if copying the content
// throws.
Json::Json(const Json& other) : Json() {
    switch (other.kind()) {
        case Kind::text: new (bytes_) Text(*other.get<Text>()); return;
        case Kind::array: place(Kind::array, *other.get<Array>()); return;
        case Kind::object: place(Kind::object, *other.get<Object>()); return;
        // The remaining kinds are null, boolean and the numbers, whose content lies in these
        // bytes.
        default: std::memcpy(bytes_, other.bytes_, sizeof bytes_);
    }
}

const Json* Json::find(std::string_view key) const {
    if (const auto* object = get<Object>())
        for (const auto& member : *object)
            if (member.key == key) return &member.value;
    // Null stands both for a missing key and for a value that is no object.
    return nullptr;
}

bool operator==(const Json& left, const Json& right) {
    const auto equal = [&]<class T>(const T* value) { return *value == *right.get<T>(); };
    // Must come before `equal`, which dereferences the right side as the left one's type. It also
    // makes a natural 1 differ from a real 1.0.
    if (left.kind() != right.kind()) return false;
    switch (left.kind()) {
        case Json::Kind::text: return equal(left.get<Json::Text>());
        case Json::Kind::null: return true;
        case Json::Kind::boolean: return equal(left.get<bool>());
        case Json::Kind::natural: return equal(left.get<std::uint64_t>());
        case Json::Kind::negative: return equal(left.get<std::int64_t>());
        case Json::Kind::real: return equal(left.get<double>());
        case Json::Kind::array: return equal(left.get<Json::Array>());
        case Json::Kind::object: return equal(left.get<Json::Object>());
    }
    return false;
}

}  // namespace quirebox
