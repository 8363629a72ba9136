// What the engines share: the kinds of type that they tell apart, and the table of a record.
#pragma once

#include <array>
#include <concepts>
#include <map>
#include <optional>
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "foundation/values.h"
#include "json/exchange.h"

namespace quirebox {

struct RecordType {
    describe::Name heading;
    std::span<const describe::Field> fields;  ///< without those that are only kept
    std::span<const describe::Field> kept;
    const void* initial;              ///< a new record
    std::string_view name_in_errors;  ///< of reading; a type may declare one that differs from its schema's
};

template <describe::HasFields T>
const RecordType& record_type() {
    static const T initial{};
    static constexpr std::span<const describe::Field> all = describe::fields<T>;
    static constexpr auto exchanged = static_cast<std::size_t>(
        std::ranges::count_if(all, [](const auto& field) { return field.presence != describe::Presence::kept; }));
    static constexpr std::string_view name = [] {
        if constexpr (requires { T::name_in_errors; }) return T::name_in_errors;
        else return T::heading.name;
    }();
    static const RecordType type{T::heading, all.first(exchanged), all.subspan(exchanged), &initial, name};
    return type;
}

/// Whether the key is left out while the field has its initial value.
constexpr bool omits_initial(describe::Presence presence) {
    using enum describe::Presence;
    return presence == omitted || presence == enclosed || presence == unlisted;
}

/// Whether the array form of a record may end before the field.
constexpr bool may_end_before(describe::Presence presence) {
    using enum describe::Presence;
    return presence == defaulted || presence == omitted || presence == nullable_tail;
}

inline const void* member(const void* record, const describe::Field& field) {
    return static_cast<const char*>(record) + field.offset;
}
inline void* member(void* record, const describe::Field& field) { return static_cast<char*>(record) + field.offset; }

template <class T, template <class...> class Template>
inline constexpr bool is_a = false;
template <template <class...> class Template, class... Args>
inline constexpr bool is_a<Template<Args...>, Template> = true;

template <class T>
concept List = is_a<T, std::vector>;
template <class T>
concept Pair = is_a<T, std::pair>;
template <class T>
concept TextMap = is_a<T, std::map>;
template <class T>
concept FixedArray = requires(T value) {
    value.fill(value[0]);
};
template <class T>
concept Optional = is_a<T, std::optional>;
template <class T>
concept Boxed = is_a<T, Box>;
template <class T>
concept OpenEnumeration = is_a<T, Open>;
template <class T>
concept NamedNumber = requires {
    T::form.name;
};  // HwpUnit, Color, Index, ObjectId

/// Calls visit.operator()<I>() for the alternative number `index` of the union T.
template <describe::Union T, class Visit>
void with_alternative(std::size_t index, Visit visit) {
    [&]<std::size_t... I>(std::index_sequence<I...>) { ((index == I ? visit.template operator()<I>() : void()), ...); }
    (std::make_index_sequence<describe::alternatives<T>.size()>{});
}

}  // namespace quirebox
