// The place of the first difference between two unequal values.
#pragma once

#include "json/engine.h"

namespace quirebox {

void locate_in_record(const RecordType& type, const void* left, const void* right, std::string& path);

/// Extends `path` to the first place at which the two differ. They must be unequal.
template <class T>
void locate(const T& left, const T& right, std::string& path) {
    describe::operations<T>().locate(&left, &right, path);
}

template <class T>
void locate_in(const T& left, const T& right, std::string& path) {
    if constexpr (Optional<T>) {
        if (left && right) locate(*left, *right, path);
    } else if constexpr (Boxed<T>) locate(*left, *right, path);
    else if constexpr (List<T>) {
        for (std::size_t i = 0; i < left.size() && i < right.size(); ++i) {
            if (left[i] == right[i]) continue;
            path += "[" + std::to_string(i) + "]";
            return locate(left[i], right[i], path);
        }
    } else if constexpr (describe::Union<T>) {
        if (left.index() != right.index()) return;
        with_alternative<T>(left.index(), [&]<std::size_t I> {
            path.append(".").append(describe::alternatives<T>[I].name);
            locate(*std::get_if<I>(&left), *std::get_if<I>(&right), path);
        });
    } else if constexpr (describe::HasFields<T>) locate_in_record(record_type<T>(), &left, &right, path);
}

}  // namespace quirebox
