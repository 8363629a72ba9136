#include "json/difference.h"

#include "json/shown.h"

namespace quirebox {

/// In place of the name of a field that may differ: all that are only kept.
constexpr std::string_view kept_fields = "(kept)";

// Of several fields that differ, the one whose name comes first in the alphabet is found, as in any JSON tree, whose
// keys have no order. Those that the tree does not show come last.
DifferencePath record_difference(const RecordType& type, const void* left, const void* right, std::string_view except) {
    for (const auto fields : {type.fields, except == kept_fields ? type.kept.first(0) : type.kept}) {
        std::string_view first;
        DifferencePath path;
        for (const auto& field : fields) {
            if (field.name == except || (path && first < field.name)) continue;
            auto within = field.operations().difference(member(left, field), member(right, field), except);
            if (!within) continue;
            first = field.name;
            path = "." + std::string(first) + *within;
        }
        if (path) return path;
    }
    return {};
}

std::string first_difference(const describe::Operations& type, const void* left, const void* right,
                             std::string_view except) {
    if (type.equal(left, right)) return {};
    const DifferencePath path = type.difference(left, right, except);
    return path ? "$" + *path : "";
}

bool show_the_same(const describe::Operations& type, const void* left, const void* right) {
    return !type.difference(left, right, kept_fields);
}

}  // namespace quirebox
