/*
 * Pairs the begin and end marks of fields and reports the pairs whose marks lie in different
 * paragraphs. One walk opens a field at each begin mark and closes one at each end mark, so the
 * paragraphs must come in the order of the file.
 */
#include "hwpx/edit/in_place/field_ends.h"

#include <map>
#include <optional>
#include <string_view>

#include "xml/walk.h"

namespace quirebox {
namespace {

std::string_view value_of(const XmlNode& element, std::string_view name) {
    const XmlAttribute* attribute = element.attribute(name);
    return attribute ? attribute->value() : "";
}

// Holds the fields begun and not yet ended. Both maps must change together: one orders the fields
// by where they begin, the other stacks those places for each id.
class OpenFields {
public:
    void begin(std::string_view id, const XmlNode& element, std::size_t paragraph) {
        by_place_[element.begin] = {id, paragraph};
        places_[id].push_back(element.begin);
    }

    /// The paragraph in which the field began: the last one with this id or, since not all programs number their ends,
    /// the last of all.
    std::optional<std::size_t> end(std::string_view id) {
        if (by_place_.empty()) return {};
        // With A and B open in that order, an end without an id closes B, and the next such end
        // closes A.
        if (places_[id].empty()) id = by_place_.rbegin()->second.id;
        const std::size_t paragraph = by_place_.extract(places_[id].back()).mapped().paragraph;
        places_[id].pop_back();
        return paragraph;
    }

private:
    struct Field {
        std::string_view id;
        std::size_t paragraph;
    };
    std::map<std::uint32_t, Field> by_place_;
    std::map<std::string_view, std::vector<std::uint32_t>> places_;  ///< by ids
};

}  // namespace

std::vector<FieldEnds> find_fields_across(std::span<const XmlNode* const> paragraphs) {
    std::vector<FieldEnds> fields;
    OpenFields open;
    for (std::size_t i = 0; i < paragraphs.size(); ++i) {
        for_each_element(*paragraphs[i], [&](const XmlNode& element) {
            const std::string_view name = element.local_name();
            if (name == "fieldBegin") open.begin(value_of(element, "id"), element, i);
            if (name != "fieldEnd") return;
            // An end with no field open yields nothing and is passed over.
            if (const auto begin = open.end(value_of(element, "beginIDRef")); begin && *begin != i)
                fields.push_back({*begin, i});
        });
    }
    return fields;
}

}  // namespace quirebox
