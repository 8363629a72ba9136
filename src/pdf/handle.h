// Owns what a C library made.
#pragma once

#include <memory>

namespace quirebox::pdf {

template <auto release>
struct Releaser {
    void operator()(auto* object) const { release(object); }
};

template <class Object, auto release>
using Handle = std::unique_ptr<Object, Releaser<release>>;

}  // namespace quirebox::pdf
