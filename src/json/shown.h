// Compares values as their JSON trees would, without making the trees.
#pragma once

#include "json/exchange.h"

namespace quirebox {

bool show_the_same(const describe::Operations& type, const void* left, const void* right);

/// Whether the two differ in nothing but fields that are only kept, which a value that came from a tree cannot have.
template <class T>
bool show_the_same(const T& left, const T& right) {
    return show_the_same(T::exchange(), &left, &right);
}

}  // namespace quirebox
