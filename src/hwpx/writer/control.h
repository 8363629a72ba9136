// The smaller controls: those that stand in an hp:ctrl, and characters set over or beside others.
#pragma once

#include <optional>

#include "hwpx/writer/context.h"

namespace quirebox {

/// An automatic number. `type` is what it counts, `behind` a character that follows it.
HxCtrl encode_number(std::string_view type, std::uint32_t number, std::string_view behind = {});

// None for what packages have no word for.
std::optional<HxCtrl> encode_control(const control::Footnote& note, unsigned depth, EncodeContext& context);
std::optional<HxCtrl> encode_control(const control::Endnote& note, unsigned depth, EncodeContext& context);
std::optional<HxCtrl> encode_control(const control::IndexMark& mark, unsigned depth, EncodeContext& context);
std::optional<HxCtrl> encode_control(const control::InlinePageNumber& number, unsigned depth, EncodeContext& context);
std::optional<HxCtrl> encode_control(const control::NewNumber& number, unsigned depth, EncodeContext& context);
std::optional<HxCtrl> encode_control(const control::PageHiding& hiding, unsigned depth, EncodeContext& context);

HxDutmal encode_characters(const control::Dutmal& dutmal);
HxCompose encode_characters(const control::Compose& compose);

}  // namespace quirebox
