// Which members of wire structures and of the model say the same about the smaller controls.
#pragma once

#include "hwpx/mapping/object.h"

namespace quirebox {

// The side that is merely read may be const, because `auto&` takes that on as well.
void copy_new_number(auto copy, auto& wire, auto& number) {
    copy(wire.numType, number.kind);
    copy(wire.num, number.number);
}

// A flag missing from this list would be lost in reading and in writing alike, without an error.
void copy_page_hiding(auto copy, auto& wire, auto& hiding) {
    copy(wire.hideHeader, hiding.hide_header);
    copy(wire.hideFooter, hiding.hide_footer);
    copy(wire.hideMasterPage, hiding.hide_master_page);
    copy(wire.hideBorder, hiding.hide_border);
    copy(wire.hideFill, hiding.hide_fill);
    copy(wire.hidePageNum, hiding.hide_page_num);
}

// The option lies one level deeper in the model, in the metadata, while the wire has it beside the
// others.
void copy_dutmal(auto copy, auto& wire, auto& dutmal) {
    copy(wire.mainText, dutmal.main_text);
    copy(wire.subText, dutmal.sub_text);
    copy(wire.posType, dutmal.position);
    copy(wire.szRatio, dutmal.sz_ratio);
    copy(wire.align, dutmal.align);
    copy(wire.option, dutmal.metadata.option);
}

// Each pair touches its own two members, so their order does not matter.
void copy_compose(auto copy, auto& wire, auto& compose) {
    copy(wire.composeText, compose.compose_text);
    copy(wire.circleType, compose.circle_type);
    copy(wire.charSz, compose.char_sz);
    copy(wire.composeType, compose.compose_type);
}

}  // namespace quirebox
