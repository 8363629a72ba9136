// The value types that everything else is made of: lengths, colours, indexes, identities.
#pragma once

#include <compare>
#include <concepts>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "foundation/describe.h"
#include "foundation/message.h"

namespace quirebox {

/// How a number type of its own stands in JSON.
struct NumberForm {
    std::string_view name;      ///< of its definition in the schema
    std::string_view expected;  ///< the word for it in error texts
    std::string_view format;
    std::string_view text = {};  ///< what the schema says about it
};

/// What cannot be a value of the foundation's types.
struct FoundationError : Failure {
    enum Kind : std::uint8_t {  // with the values that each carries, in the order of its message
        InvalidHwpUnit,         ///< the number, the least and the largest length
        InvalidColor,           ///< what has the colour, the value
        IndexOutOfBounds,       ///< the collection, the index, the largest one
        EmptyValue,             ///< what must not be empty
        InvalidField,           ///< the field, the reason
        ParseError,             ///< the text, the type, its valid values
    };

    FoundationError(Kind kind, std::vector<std::string> values);

    Kind kind;
    std::vector<std::string> values;
};

/// A length in 1/100 point. Making one from a number outside the range throws FoundationError.
struct HwpUnit {
    static constexpr NumberForm form{"HwpUnit", "i32", "int32"};
    static constexpr std::int32_t min = -100'000'000, max = 100'000'000;

    constexpr HwpUnit() = default;
    constexpr HwpUnit(std::integral auto number) {
        if (!in_range(number))
            fail(std::in_range<std::int64_t>(number) ? static_cast<std::int64_t>(number) : INT64_MAX);
        value = static_cast<std::int32_t>(number);
    }
    static constexpr bool in_range(std::integral auto number) {
        return std::cmp_greater_equal(number, min) && std::cmp_less_equal(number, max);
    }

    // Halves are rounded away from zero.
    static HwpUnit from_mm(double millimetres) { return rounded(millimetres * per_mm); }
    static HwpUnit from_pt(double points) { return rounded(points * 100); }
    static HwpUnit from_inch(double inches) { return rounded(inches * 7200); }
    double to_mm() const { return value / per_mm; }
    double to_pt() const { return value / 100.0; }

    auto operator<=>(const HwpUnit&) const = default;

    std::int32_t value = 0;

private:
    static constexpr double per_mm = 283.46456692913387;
    static HwpUnit rounded(double units);
    [[noreturn]] static void fail(std::int64_t number);
};

/// Red in the low byte, then green, then blue.
struct Color {
    static constexpr NumberForm form{"Color", "u32", "uint32"};

    static constexpr Color from_rgb(std::uint8_t red, std::uint8_t green, std::uint8_t blue) {
        return {red | std::uint32_t{green} << 8 | std::uint32_t{blue} << 16};
    }
    constexpr std::uint8_t red() const { return static_cast<std::uint8_t>(value); }
    constexpr std::uint8_t green() const { return static_cast<std::uint8_t>(value >> 8); }
    constexpr std::uint8_t blue() const { return static_cast<std::uint8_t>(value >> 16); }
    std::string fmt_hex() const;    ///< #RRGGBB
    std::string lower_hex() const;  ///< #rrggbb

    bool operator==(const Color&) const = default;

    std::uint32_t value = 0;
};
/// The fill colour of a shape that lets show through what lies behind it.
inline constexpr Color no_color{0xFFFFFFFF};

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
    static constexpr NumberForm form{"ObjectId", "u64", "uint64",
                                     "The identity by which cross-references know an object."};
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
/// What makes, ends or compares a T stands outside the class: it is then not inline, and
/// "extern template class Box<T>" spares all files but one the work of compiling it.
template <class T>
class Box {
public:
    using value_type = T;

    Box();
    Box(T value);
    Box(const Box& other);
    Box(Box&& other) noexcept : value_(other.value_.release()) {}
    Box& operator=(Box other) noexcept {
        value_.swap(other.value_);
        return *this;
    }
    ~Box();

    T& operator*() { return *value_; }
    const T& operator*() const { return *value_; }
    T* operator->() { return value_.get(); }
    const T* operator->() const { return value_.get(); }

    bool operator==(const Box& other) const;

private:
    std::unique_ptr<T> value_;
};

template <class T>
Box<T>::Box() : value_(std::make_unique<T>()) {}
template <class T>
Box<T>::Box(T value) : value_(std::make_unique<T>(std::move(value))) {}
template <class T>
Box<T>::Box(const Box& other) : Box(*other) {}
template <class T>
Box<T>::~Box() = default;
template <class T>
bool Box<T>::operator==(const Box& other) const {
    return *value_ == *other.value_;
}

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
