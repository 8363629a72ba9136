// Tables: rows and cells as they are written. Counts and addresses are taken as found; nothing here compares them.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "hwpx/schema/caption.h"
#include "hwpx/schema/values.h"

namespace quirebox {

// Column first, while HxCellSpan has the row first. Without names, HxCellAddr{2, 5} is column 2 in
// row 5, but HxCellSpan{2, 5} is two rows high and five columns wide.
struct HxCellAddr {
    std::uint32_t colAddr = 0, rowAddr = 0;
    bool operator==(const HxCellAddr&) const = default;
};
template <class V>
void fields(HxCellAddr& s, V& v) {
    v.attr("colAddr", s.colAddr);
    v.attr("rowAddr", s.rowAddr);
}

struct HxCellSpan {
    // Both start at 1, a cell that covers just its own place. A cell without the whole element has
    // an empty cellSpan instead, so readers must treat that case as 1 by 1 themselves.
    std::uint32_t rowSpan = 1, colSpan = 1;
    bool operator==(const HxCellSpan&) const = default;
};
template <class V>
void fields(HxCellSpan& s, V& v) {
    v.attr("rowSpan", s.rowSpan);
    v.attr("colSpan", s.colSpan);
}

struct HxTableCell {
    std::string name;
    // Flags as numbers, except borderFillIDRef, which refers to a border. Nothing here ties
    // hasMargin to cellMargin: either can be set without the other.
    std::uint32_t header = 0, hasMargin = 0, protect = 0, editable = 0, dirty = 0, borderFillIDRef = 0;
    std::optional<HxSubList> subList;
    std::optional<HxCellAddr> cellAddr;
    std::optional<HxCellSpan> cellSpan;
    std::optional<HxCellSz> cellSz;
    std::optional<HxTableMargin> cellMargin;
    bool operator==(const HxTableCell&) const = default;
};
template <class V>
void fields(HxTableCell& s, V& v) {
    v.attr("name", s.name);
    v.attr("header", s.header);
    v.attr("hasMargin", s.hasMargin);
    v.attr("protect", s.protect);
    v.attr("editable", s.editable);
    v.attr("dirty", s.dirty);
    v.attr("borderFillIDRef", s.borderFillIDRef);
    v.child("hp:subList", s.subList);
    v.child("hp:cellAddr", s.cellAddr);
    v.child("hp:cellSpan", s.cellSpan);
    v.child("hp:cellSz", s.cellSz);
    v.child("hp:cellMargin", s.cellMargin);
}

struct HxTableRow {
    // The index in this list is not the column. After a cell at column 0 with a colSpan of 2, the
    // next one has index 1 but stands at column 2; its cellAddr says so.
    std::vector<HxTableCell> tc;
    bool operator==(const HxTableRow&) const = default;
};
template <class V>
void fields(HxTableRow& s, V& v) {
    v.child("hp:tc", s.tc);
}

/// Its numbers are texts, so that an odd one cannot stop a document.
struct HxCellZone {
    std::string startRowAddr, startColAddr, endRowAddr, endColAddr, borderFillIDRef;
    bool operator==(const HxCellZone&) const = default;
};
template <class V>
void fields(HxCellZone& s, V& v) {
    v.attr("startRowAddr", s.startRowAddr);
    v.attr("startColAddr", s.startColAddr);
    v.attr("endRowAddr", s.endRowAddr);
    v.attr("endColAddr", s.endColAddr);
    v.attr("borderFillIDRef", s.borderFillIDRef);
}

struct HxCellZoneList {
    std::vector<HxCellZone> cellzone;
    bool operator==(const HxCellZoneList&) const = default;
};
template <class V>
void fields(HxCellZoneList& s, V& v) {
    v.child("hp:cellzone", s.cellzone);
}

struct HxTable : HxObject, HxObjectPlace {
    // A table made in code starts with these words and numbers. Whoever fills tr must set rowCnt
    // and colCnt as well, since they stay at 0 and are not derived from the rows.
    std::string pageBreak = "CELL";
    std::uint32_t repeatHeader = 1, rowCnt = 0, colCnt = 0, cellSpacing = 0, borderFillIDRef = 0, noAdjust = 0;
    std::optional<HxCaption> caption;
    std::optional<HxTableMargin> inMargin;
    std::optional<HxCellZoneList> cellzoneList;
    std::vector<HxTableRow> tr;
    bool operator==(const HxTable&) const = default;
};
template <class V>
void fields(HxTable& s, V& v) {
    fields_of<HxObject>(s, v);
    v.attr("pageBreak", s.pageBreak);
    v.attr("repeatHeader", s.repeatHeader);
    v.attr("rowCnt", s.rowCnt);
    v.attr("colCnt", s.colCnt);
    v.attr("cellSpacing", s.cellSpacing);
    v.attr("borderFillIDRef", s.borderFillIDRef);
    v.attr("noAdjust", s.noAdjust);
    fields_of<HxObjectPlace>(s, v);
    v.child("hp:caption", s.caption);
    v.child("hp:inMargin", s.inMargin);
    // The zones of a second list are not added to those of the first.
    v.child("hp:cellzoneList", s.cellzoneList, first_counts);
    v.child("hp:tr", s.tr);
}

}  // namespace quirebox
