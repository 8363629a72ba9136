/*
 * The JSON form of the style store: fonts, character and paragraph shapes, styles, borders and
 * fills, numberings, bullets and tabs.
 */
#include "core/style_store.h"
#include "json/engines.h"

namespace quirebox {

EXCHANGE(HwpxStyleStore);
EXCHANGE(HwpxFont);
EXCHANGE(HwpxFontRef);
EXCHANGE(HwpxCharShape);
EXCHANGE(HwpxParaShape);
EXCHANGE(HwpxStyle);
EXCHANGE(HwpxBorderFill);
EXCHANGE(HwpxBorderLine);
EXCHANGE(HwpxDiagonalLine);
EXCHANGE(HwpxFill);
EXCHANGE(HwpxGradientFill);
EXCHANGE(HwpxImageFill);
EXCHANGE(NumberingDef);
EXCHANGE(ParaHead);
EXCHANGE(BulletDef);
EXCHANGE(TabDef);
EXCHANGE(TabStop);

}  // namespace quirebox
