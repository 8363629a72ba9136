// The place of the first difference between two values.
#pragma once

#include "json/engine.h"

namespace quirebox {

/// The way to the first difference, as far as it has been followed.
struct Difference {
    std::string_view except;  ///< the name of a field that may differ, wherever it stands
    std::string path = {};

    /// Whether two unequal parts differ in more than what may; `step` leads to them.
    bool lies_in(std::string_view step, const describe::Operations& type, const void* left, const void* right);
};

bool records_differ(const RecordType& type, const void* left, const void* right, Difference& difference);

/// Follows the difference between two unequal values. False when only what may differ does.
template <class T>
bool values_differ(const T& left, const T& right, Difference& difference) {
    const auto parts_differ = [&]<class Part>(std::string_view step, const Part& left_part, const Part& right_part) {
        return difference.lies_in(step, describe::operations<Part>(), &left_part, &right_part);
    };
    if constexpr (Optional<T>) return !left || !right || parts_differ("", *left, *right);
    else if constexpr (Boxed<T>) return parts_differ("", *left, *right);
    else if constexpr (List<T>) {
        for (std::size_t i = 0; i < left.size() && i < right.size(); ++i) {
            if (left[i] == right[i]) continue;
            if (parts_differ("[" + std::to_string(i) + "]", left[i], right[i])) return true;
        }
        return left.size() != right.size();
    } else if constexpr (describe::Union<T>) {
        bool differ = left.index() != right.index();
        if (!differ)
            with_alternative<T>(left.index(), [&]<std::size_t I> {
                const auto step = "." + std::string(describe::alternatives<T>[I].name);
                differ = parts_differ(step, *std::get_if<I>(&left), *std::get_if<I>(&right));
            });
        return differ;
    } else if constexpr (describe::HasFields<T>) return records_differ(record_type<T>(), &left, &right, difference);
    else return true;
}

}  // namespace quirebox
