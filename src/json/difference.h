// The place of the first difference between two values.
#pragma once

#include "json/engine.h"

namespace quirebox {

// Gives the path below this record, such as ".a.b", or none if nothing differs. Fields named
// `except` are skipped, and the name is handed on to nested values.
DifferencePath record_difference(const RecordType& type, const void* left, const void* right, std::string_view except);

/// Looks at each part once, however deep it lies: two documents may differ at their very end.
template <class T>
DifferencePath value_difference(const T& left, const T& right, std::string_view except) {
    const auto within = [except]<class Part>(const Part& left_part, const Part& right_part) {
        return describe::operations<Part>().difference(&left_part, &right_part, except);
    };
    // If just one side is set, neither return applies and the end of the function reports a
    // difference at this very place.
    if constexpr (Optional<T>) {
        if (left && right) return within(*left, *right);
        if (!left && !right) return {};
    } else if constexpr (Boxed<T>) return within(*left, *right);
    else if constexpr (List<T> || FixedArray<T>) {
        // Lists of unequal length are reported as such, without a look at their elements.
        if (left.size() != right.size())
            return " (len " + std::to_string(left.size()) + " vs " + std::to_string(right.size()) + ")";
        for (std::size_t i = 0; i < left.size(); ++i)
            if (const auto path = within(left[i], right[i])) return "[" + std::to_string(i) + "]" + *path;
        return {};
    } else if constexpr (TextMap<T>) {
        // Stops at the first entry whose key or value differs and names its key without going into
        // the value. Keys a, c against a, b give ".b", the lesser of the two.
        const auto [in_left, in_right] = std::ranges::mismatch(left, right);
        if (in_left == left.end() && in_right == right.end()) return {};
        if (in_left == left.end()) return "." + in_right->first;
        return "." + (in_right == right.end() ? in_left->first : std::min(in_left->first, in_right->first));
    } else if constexpr (describe::Union<T>) {
        const std::string_view name = describe::alternatives<T>[left.index()].name;
        const std::string_view other = describe::alternatives<T>[right.index()].name;
        // Different alternatives keep this empty path and are reported under the name that sorts
        // first; the same one is searched within.
        DifferencePath path = "";
        if (name == other)
            with_alternative<T>(left.index(),
                                [&]<std::size_t I> { path = within(*std::get_if<I>(&left), *std::get_if<I>(&right)); });
        if (path) path->insert(0, "." + std::string(std::min(name, other)));
        return path;
    } else if constexpr (describe::HasFields<T>) return record_difference(record_type<T>(), &left, &right, except);
    else if (left == right) return {};
    // An empty path means a difference right here, while no path means equality.
    return "";
}

}  // namespace quirebox
