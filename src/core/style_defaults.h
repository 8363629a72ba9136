// What a document's style tables hold when nobody says otherwise.
#pragma once

#include <array>
#include <string_view>

#include "core/style_store.h"

namespace quirebox {

/// In the order in which header.xml lists them.
inline constexpr std::array<std::string_view, 7> font_langs{"HANGUL", "LATIN",  "HANJA", "JAPANESE",
                                                            "OTHER",  "SYMBOL", "USER"};

/// Without lines; without lines, but with a brush; with four solid lines.
HwpxBorderFill default_border_fill_1();
HwpxBorderFill default_border_fill_2();
HwpxBorderFill default_border_fill_3();

/// The word processor's outline numbering.
NumberingDef default_numbering();

/// Adds what header.xml cannot do without, and brings fonts and tabs into its order. A store that
/// was written and read again is complete.
void complete_style_store(HwpxStyleStore& store);

}  // namespace quirebox
