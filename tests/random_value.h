// Random values of every described type, for tests that must hold for all of them.
#pragma once

#include <random>
#include <span>

#include "json/engine.h"

namespace quirebox {

// Builds a random value of a described type by walking its structure. `make` starts from a
// value-initialised object and hands it to `fill`, whose overloads draw numbers, texts and HwpUnit
// directly; other types go through `fill_parts`, which picks a branch by the kind of type and
// calls `fill` again for what lies inside. All draws come from one engine, so adding or reordering
// a draw changes the values that follow for the same seed. The depth count empties optionals and
// lists far down, which ends the recursion of types that contain themselves.
class RandomValues {
public:
    explicit RandomValues(unsigned seed) : engine_(seed) {}

    /// Whether codes without a name may occur, which JSON holds but its schema does not know.
    bool unnamed_codes = true;
    /// What texts are made of.
    std::span<const std::string_view> pieces = odd_pieces;

    template <class T>
    T make() {
        T value{};
        fill(value);
        return value;
    }

private:
    // `fill` counts up before it looks at the parts, so the outermost composite is at depth 1 and
    // the last shallow one at 23. From 24 on, optionals stay empty, lists get no items and unions
    // take alternative 0.
    static constexpr int max_depth = 24;
    static constexpr std::string_view odd_pieces[] = {
        "a", "\"",   "\\",     "\n", "\t",   std::string_view("\0", 1),       "\x1F", "\x7F",
        "é", "한글", "\u2028", "😀",  "</t>", "long enough to leave its place"};

    // Both ends of the distribution count, so `below(4)` gives 0 to 3. The limit must be at least
    // 1, since 0 - 1 wraps round to the largest number.
    std::uint64_t below(std::uint64_t limit) {
        return std::uniform_int_distribution<std::uint64_t>(0, limit - 1)(engine_);
    }
    bool is_shallow() const { return depth_ < max_depth; }

    template <std::integral T>
    void fill(T& value) {
        using Limits = std::numeric_limits<T>;
        const T extremes[] = {Limits::min(), Limits::max(), 0, 1};
        value = below(2) ? extremes[below(4)] : static_cast<T>(engine_());
    }
    template <std::floating_point T>
    void fill(T& value) {
        const T some[] = {
            0, T(-0.0), T(0.1), T(1e16), T(1e-5), std::numeric_limits<T>::max(), std::numeric_limits<T>::denorm_min()};
        value = below(2) ? some[below(std::size(some))] : static_cast<T>(below(1000)) / 8;
    }
    void fill(std::string& text) {
        text.clear();
        for (auto count = below(4); count > 0; --count) text += pieces[below(std::size(pieces))];
    }
    // The cast comes before the subtraction, so the result can be negative: a draw of 0 gives
    // -100'000'000 and 200'000'000 gives 100'000'000.
    void fill(HwpUnit& value) { value = static_cast<std::int64_t>(below(200'000'001)) - 100'000'000; }

    template <class T>
    void fill(T& value) {
        ++depth_;
        fill_parts(value);
        --depth_;
    }

    template <class T>
    void fill_parts(T& value) {
        if constexpr (NamedNumber<T>) fill(value.value);
        else if constexpr (Optional<T>) {
            if (below(2) && is_shallow()) fill(value.emplace());
        } else if constexpr (Boxed<T>) fill(*value);
        else if constexpr (Pair<T>) fill(value.first), fill(value.second);
        else if constexpr (FixedArray<T>)
            for (auto& item : value) fill(item);
        else if constexpr (List<T>) {
            value.resize(is_shallow() ? below(4) : 0);
            for (auto&& item : value) fill(item);
        } else if constexpr (TextMap<T>) {
            for (auto count = below(4); count > 0; --count) fill(value[make<std::string>()]);
        } else if constexpr (describe::Enumeration<T>) value = static_cast<T>(below(describe::names<T>.list.size()));
        else if constexpr (OpenEnumeration<T>) {
            constexpr bool is_code = std::integral<decltype(value.raw)>;
            fill(value.value);
            // With `unnamed_codes` off, an open value with a numeric raw code goes back to its
            // default; an open one with a raw text is still filled.
            if (value.is_open() && is_code && !unnamed_codes) value = {};
            else if (value.is_open()) fill(value.raw);
        } else if constexpr (describe::Union<T>) {
            // The first alternative of each is the plainest, and holds no others.
            const auto chosen = is_shallow() ? below(describe::alternatives<T>.size()) : 0;
            with_alternative<T>(chosen, [&]<std::size_t I> { fill(value.template emplace<I>()); });
        } else [&]<std::size_t... I>(std::index_sequence<I...>) {
                (fill_field<describe::field_lines<T>[I]>(value), ...);
            }
        (std::make_index_sequence<describe::field_lines<T>.size()>{});
    }

    template <int Line, class T>
    void fill_field(T& record) {
        constexpr auto field = T::field_here(describe::OnLine<Line>{});
        // Fields marked `kept` are passed over and stay as the record was constructed.
        if constexpr (field.presence != describe::Presence::kept)
            fill(*static_cast<typename decltype(field)::Value*>(member(&record, field)));
    }

    std::mt19937_64 engine_;
    int depth_ = 0;
};

}  // namespace quirebox
