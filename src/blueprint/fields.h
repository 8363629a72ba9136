// The fields of a described record with their types, for the engines that read and inherit templates.
#pragma once

#include <cstddef>

#include "foundation/describe.h"

namespace quirebox {

template <class T, class Value>
struct TypedField {
    std::string_view name;
    describe::Presence presence;
    std::size_t offset;

    Value& of(T& record) const { return *reinterpret_cast<Value*>(reinterpret_cast<std::byte*>(&record) + offset); }
    const Value& of(const T& record) const { return of(const_cast<T&>(record)); }
};

template <class T, int Line>
consteval auto typed_field() {
    const auto field = T::field_here(describe::OnLine<Line>{});
    return TypedField<T, typename decltype(field)::Value>{field.name, field.presence, field.offset};
}

/// Calls `visit` with the TypedField of each field that has a written form, in declared order.
template <describe::HasFields T>
void for_each_field(auto visit) {
    const auto visit_written = [&](const auto& field) {
        if (field.presence != describe::Presence::kept) visit(field);
    };
    [&]<std::size_t... I>(std::index_sequence<I...>) {
        (visit_written(typed_field<T, describe::field_lines<T>[I]>()), ...);
    }
    (std::make_index_sequence<describe::field_lines<T>.size()>{});
}

}  // namespace quirebox
