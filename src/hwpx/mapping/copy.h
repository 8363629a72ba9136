// How a value gets from a wire structure into the model and back. A list of the members that say the same serves both
// directions: with FromWire as `copy` it fills the model, with ToWire the structure. The wire's side comes first.
//
//     void copy_columns(auto copy, auto& wire, auto& columns) {
//         copy(wire.type, columns.column_type);
//         copy(wire.layout, columns.layout_mode);
//     }
#pragma once

#include <algorithm>
#include <cmath>
#include <concepts>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "foundation/enumerations.h"
#include "foundation/text.h"
#include "hwpx/mapping/words/object.h"
#include "hwpx/schema/shapes_common.h"

namespace quirebox {

/// How much larger than it was drawn something shows.
struct ObjectScale {
    // With 1 a point passes unchanged. scaled_point uses these two and leaves the offsets to
    // others.
    double x = 1, y = 1;
    double left = 0, top = 0;  ///< of a member, from the corner of the outermost group
};

inline std::int32_t scaled(std::int32_t length, double scale) {
    // Halves are rounded away from zero: 5 at a scale of 0.5 gives 3, and -5 gives -3.
    const double result = std::round(length * scale);
    // Converting NaN or a number beyond the range to an integer is undefined, so both are caught
    // before the cast. 2000000000 at a scale of 2 ends at 2147483647.
    return std::isnan(result) ? 0 : static_cast<std::int32_t>(std::clamp<double>(result, INT32_MIN, INT32_MAX));
}

/// Any of the wire's points, as the model has them.
ShapePoint scaled_point(const auto& point, const ObjectScale& scale) {
    return {scaled(point.x, scale.x), scaled(point.y, scale.y)};
}

/// A length of the model, or 0 when the wire's is longer than any may be.
inline HwpUnit length_of(std::int64_t length) { return HwpUnit::in_range(length) ? HwpUnit(length) : HwpUnit(); }

/// Leaves the model's value as it is where the wire says nothing that the model knows.
struct FromWire {
    // Lets a list take a step in one direction only, decided while compiling.
    static constexpr bool reading = true;
    ObjectScale points{};
    bool any_case = false;  ///< of words

    template <class Wire, class Value>
    void operator()(const Wire& wire, Value& value) const {
        // The result can be dropped: a read that fails has left the value alone.
        read(wire, value);
    }
    template <class Wire, class Value>
    void operator()(const Wire& wire, std::optional<Value>& value) const {
        // The value is read into a fresh one first, so text that cannot be read neither fills an
        // empty optional nor wipes out an earlier value.
        if (Value found{}; read(wire, found)) value = found;
    }
    // Chosen when both sides are optionals of the same type. Unlike the overload above, it passes
    // emptiness on and so clears a value that was set.
    template <class Value>
    void operator()(const std::optional<Value>& wire, std::optional<Value>& value) const {
        value = wire;
    }

    /// The child to copy from; null when there is none.
    template <class Wire>
    static Wire* child(std::optional<Wire>& wire) {
        return wire ? &*wire : nullptr;
    }
    /// Parts that have a list of their own, named copy_fields.
    template <class Wire, class Value>
    void child(std::optional<Wire>& wire, std::optional<Value>& value) const {
        // The call depends on the template's types, so a copy_fields declared after this header is
        // still found through its arguments. The part starts from its defaults, and what the wire
        // leaves out stays at them.
        if (wire) copy_fields(*this, *wire, value.emplace());
    }
    template <class Wire, class Value>
    void list(std::vector<Wire>& wire, std::vector<Value>& values) const {
        // Items are added behind those already in the list; nothing is cleared.
        values.reserve(wire.size());
        for (Wire& item : wire) copy_fields(*this, item, values.emplace_back());
    }

private:
    template <class Value>
    static bool read(const Value& wire, Value& value) {
        value = wire;
        return true;
    }
    static bool read(std::uint32_t wire, bool& flag) {
        flag = wire != 0;
        return true;
    }
    static bool read(std::int32_t wire, std::uint32_t& value) {
        // A negative number counts as nothing said: -1 leaves the value as it was.
        if (wire >= 0) value = static_cast<std::uint32_t>(wire);
        return wire >= 0;
    }
    static bool read(std::uint32_t wire, std::int32_t& value) {
        // Numbers too large are capped, not refused: 4294967295 becomes 2147483647.
        value = static_cast<std::int32_t>(std::min<std::uint32_t>(wire, INT32_MAX));
        return true;
    }
    static bool read(std::uint32_t wire, std::uint64_t& id) {
        id = wire;
        return true;
    }
    // A missing flag keeps the model's value, which may be true.
    static bool read(const std::optional<std::uint32_t>& wire, bool& flag) { return wire && read(*wire, flag); }
    static bool read(const std::string& wire, bool& flag) {
        // " TRUE " and "1" are true. Any other text, the empty one too, sets the flag to false
        // instead of leaving it.
        flag = trimmed(wire) == "1" || equal_but_for_case(trimmed(wire), "true");
        return true;
    }
    template <describe::Enumeration Word>
    static bool read(bool marker, Word& word) {
        // A marker tells two words apart, absent for the first and present for the second, so a
        // third word could not be reached.
        static_assert(describe::names<Word>.list.size() == 2);
        word = static_cast<Word>(marker);
        return true;
    }
    static bool read(std::integral auto wire, HwpUnit& length) {
        // A length out of range becomes 0 and still counts as read.
        length = length_of(wire);
        return true;
    }
    template <std::integral Number>
    static bool read(const std::string& wire, Number& number) {
        const auto found = read_number<Number>(wire);
        if (found) number = *found;
        return found.has_value();
    }
    static bool read(const std::string& wire, HwpUnit& length) {
        std::int32_t number = 0;
        // Text that is no 32-bit number leaves the length alone, whereas a number that is too long
        // a length gives 0.
        return read(wire, number) && read(number, length);
    }
    static bool read(const std::string& wire, Color& color) {
        const auto found = read_color(wire);
        if (found) color = *found;
        return found.has_value();
    }
    template <describe::Enumeration Word>
    bool read(const std::string& wire, Word& word) const {
        // With any_case the text is put in capitals, so only spellings that are in capitals
        // themselves can match.
        const auto found = any_case ? find_spelling<Word>(upper_case(wire)) : find_spelling<Word>(wire);
        if (found) word = *found;
        return found.has_value();
    }
    template <class Word>
    static bool read(const std::string& wire, OpenText<Word>& word) {
        // An empty word says nothing, so an optional stays empty instead of holding an open word
        // without text.
        if (wire.empty()) return false;
        word = open_spelling<Word>(wire);
        return true;
    }
    static bool read(const HxFlip& wire, Flip& flip) {
        // Horizontal is bit 0 and vertical bit 1, so both together give 3. No flip reports false,
        // which keeps an optional empty.
        flip = static_cast<Flip>((wire.horizontal != 0) | (wire.vertical != 0) << 1);
        return flip != Flip::None;
    }
    // Not static, as points are the values that need the scale of this copy.
    template <class Point>
    bool read(const std::optional<Point>& wire, ShapePoint& point) const {
        if (wire) point = scaled_point(*wire, points);
        return wire.has_value();
    }
};

/// Leaves the structure's value as it is where the model has none.
struct ToWire {
    static constexpr bool reading = false;

    template <class Wire, class Value>
    void operator()(Wire& wire, const Value& value) const {
        write(wire, value);
    }
    template <class Wire, class Value>
    void operator()(Wire& wire, const std::optional<Value>& value) const {
        // An empty optional leaves the structure's default standing, which is then what gets
        // written.
        if (value) write(wire, *value);
    }
    template <class Value>
    void operator()(std::optional<Value>& wire, const std::optional<Value>& value) const {
        // Emptiness passes over too, and removes what the structure had.
        wire = value;
    }

    template <class Wire>
    static Wire* child(std::optional<Wire>& wire) {
        // Makes a new child at each call and discards an earlier one, so a list should ask once.
        // The result is not null here, unlike in FromWire.
        return &wire.emplace();
    }
    template <class Wire, class Value>
    void child(std::optional<Wire>& wire, std::optional<Value>& value) const {
        // Without a value no child is made, so the element stays away entirely.
        if (value) copy_fields(*this, wire.emplace(), *value);
    }
    template <class Wire, class Value>
    void list(std::vector<Wire>& wire, std::vector<Value>& values) const {
        wire.reserve(values.size());
        for (Value& value : values) copy_fields(*this, wire.emplace_back(), value);
    }

private:
    template <class Value>
    static void write(Value& wire, const Value& value) {
        wire = value;
    }
    static void write(std::uint8_t& wire, bool flag) { wire = flag; }
    static void write(std::uint32_t& wire, bool flag) { wire = flag; }
    // The cap keeps a large number from turning negative.
    static void write(std::int32_t& wire, std::uint32_t value) { wire = std::min<std::uint32_t>(value, INT32_MAX); }
    // A negative number is written as 0, since the unsigned side would make a huge one of it.
    static void write(std::uint32_t& wire, std::int32_t value) { wire = std::max(value, 0); }
    static void write(std::uint32_t& wire, std::uint64_t id) { wire = static_cast<std::uint32_t>(id); }
    // False is written as 0 and not left out, so it can override a default on the way back.
    static void write(std::optional<std::uint32_t>& wire, bool flag) { wire = flag; }
    template <describe::Enumeration Word>
    static void write(bool& marker, Word word) {
        // The counterpart of reading a marker: the first word of the enumeration is the absent
        // one.
        marker = word != Word{};
    }
    template <class Wire>
    static void write(Wire& wire, HwpUnit length) {
        // Goes on to the overload for the number inside, so that a length can end up in a text as
        // well as in a number.
        write(wire, length.value);
    }
    // A bool is integral too and becomes "1" or "0", which reading understands.
    static void write(std::string& wire, std::integral auto number) { wire = std::to_string(number); }
    static void write(std::string& wire, Color color) { wire = write_color(color); }
    template <describe::Enumeration Word>
    static void write(std::string& wire, Word word) {
        wire = wire_name(word);
    }
    template <class Word>
    static void write(std::string& wire, const OpenText<Word>& word) {
        wire = wire_name(word);
    }
    static void write(HxFlip& wire, Flip flip) {
        // Takes apart the two bits that reading put together: 2 gives horizontal 0 and vertical 1.
        wire.horizontal = static_cast<std::uint32_t>(flip) & 1;
        wire.vertical = static_cast<std::uint32_t>(flip) >> 1;
    }
    template <class Point>
    static void write(std::optional<Point>& wire, ShapePoint point) {
        // The coordinates are written as the model has them; the scale applied in reading is not
        // undone.
        wire.emplace();
        wire->x = point.x;
        wire->y = point.y;
    }
};

}  // namespace quirebox
