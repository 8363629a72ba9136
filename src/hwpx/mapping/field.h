// What packages say about each type of field, and what it is in the model: both directions side by side.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "core/control.h"
#include "hwpx/schema/field_controls.h"

namespace quirebox {

/// The first parameter with this name.
std::optional<std::string> field_parameter(const HxFieldBegin& field, std::string_view name);

/// A field of a HWP 5.0 file, which says everything in its command, as a package would have it. `code` is the four
/// letters of a type that packages can be written with.
HxFieldBegin field_with_command(std::uint32_t code, std::string_view command);

/// A cross-reference, without its text, from what its command says. Codes that the model has no name for are kept.
control::CrossRef reference_with_codes(std::string_view target, std::uint8_t type, std::uint8_t content, bool is_link);

/// As many characters from the begin of a text as it takes to have this many UTF-16 code units.
std::string_view first_units(std::string_view text, std::size_t units);

/// The control that shows the text of a field; none for fields that the model knows nothing about, and for those that
/// have runs in them: ranges and memos.
std::optional<Control> decode_field(const HxFieldBegin& field, const std::string& text);
MemoMetadata decode_memo_parameters(const HxFieldBegin& field);

/// A field without its id, and the text in it.
struct FieldParts {
    HxFieldBegin begin;
    std::string text{};
    bool is_computed = false;  ///< by the word processor, which then has an empty text behind the field
};

/// Not so is one that must not be opened, such as "javascript:…".
bool is_safe_address(const std::string& address);

FieldParts encode_field(const control::Hyperlink& link);  ///< throws HwpxError for an address that is not safe
FieldParts encode_field(const control::CrossRef& reference);
FieldParts encode_field(const control::Field& field);
FieldParts encode_field(const control::UnknownSummary& summary);
FieldParts encode_field(const control::DateCodeField& date);
FieldParts encode_field(const control::PathField& path);
FieldParts encode_field(const control::Bookmark& range);
FieldParts encode_field(const control::Memo& memo);  ///< without what it says

}  // namespace quirebox
