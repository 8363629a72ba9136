// The value types that everything else is made of: lengths, colours, indexes, identities.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <utility>

#include "foundation/describe.h"

namespace quirebox {

/// How a number type of its own stands in JSON.
struct NumberForm {
    std::string_view name;      ///< of its definition in the schema
    std::string_view expected;  ///< the word for it in error texts
    std::string_view format;
};

/// A length in 1/100 point.
struct HwpUnit {
    static constexpr NumberForm form{"HwpUnit", "i32", "int32"};
    static constexpr std::int32_t min = -100'000'000, max = 100'000'000;
    std::int32_t value = 0;
    bool operator==(const HwpUnit&) const = default;
};

/// Red in the low byte, then green, then blue.
struct Color {
    static constexpr NumberForm form{"Color", "u32", "uint32"};
    std::uint32_t value = 0;
    bool operator==(const Color&) const = default;
};

/// A position in one collection of the style store.
template <class Collection>
struct Index {
    static constexpr NumberForm form{"Index", "usize", "uint"};
    std::uint64_t value = 0;
    bool operator==(const Index&) const = default;
};
using CharShapeIndex = Index<struct CharShapes>;
using ParaShapeIndex = Index<struct ParaShapes>;
using StyleIndex = Index<struct Styles>;

struct ObjectId {
    static constexpr NumberForm form{"ObjectId", "u64", "uint64"};
    std::uint64_t value = 0;
    bool operator==(const ObjectId&) const = default;
};

/// Tells the reader of a file which part of it a value was made from. Copies keep it, and it
/// never makes two values differ.
struct SourceIndex {
    static constexpr std::uint32_t none = 0xFFFFFFFF;
    std::uint32_t value = none;
    friend bool operator==(SourceIndex, SourceIndex) { return true; }
};

/// Owns one T on the heap and copies it with itself, so that a type may hold itself.
template <class T>
class Box {
public:
    using value_type = T;

    Box() : value_(std::make_unique<T>()) {}
    Box(T value) : value_(std::make_unique<T>(std::move(value))) {}
    Box(const Box& other) : Box(*other) {}
    Box(Box&& other) noexcept = default;
    Box& operator=(Box other) noexcept { return value_ = std::move(other.value_), *this; }
    ~Box() = default;

    T& operator*() { return *value_; }
    const T& operator*() const { return *value_; }
    T* operator->() { return value_.get(); }
    const T* operator->() const { return value_.get(); }

    friend bool operator==(const Box& left, const Box& right) { return *left == *right; }

private:
    std::unique_ptr<T> value_;
};

/// An enumeration whose last value keeps what no other value names.
template <class Enum, class Raw>
struct Open {
    Enum value{};
    Raw raw{};  ///< set only beside the last value

    Open() = default;
    Open(Enum name) : value(name) {}
    Open(Enum name, Raw content) : value(name), raw(std::move(content)) {}
    bool is_open() const { return static_cast<std::size_t>(value) + 1 == names_of(Enum{}).list.size(); }
    bool operator==(const Open&) const = default;
};
template <class Enum>
using OpenText = Open<Enum, std::string>;
template <class Enum>
using OpenCode = Open<Enum, std::uint8_t>;

}  // namespace quirebox
