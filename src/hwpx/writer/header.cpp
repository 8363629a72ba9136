/*
 * Writes the style store as the head part: the first numbers, the lists of fonts, shapes, tabs and
 * other styles, and a fixed ending. The store is completed and checked first, then copied into
 * wire structures, and these are reworked before they are written. Lengths of paragraphs and tab
 * stops go into switches that hold two forms, one for programs that know the other unit's
 * namespace and one for the rest.
 */
#include "hwpx/writer/header.h"

#include <algorithm>
#include <string>
#include <utility>

#include "core/style_defaults.h"
#include "hwpx/error.h"
#include "hwpx/mapping/style.h"
#include "hwpx/mapping/words/style.h"
#include "hwpx/namespaces.h"
#include "hwpx/schema/header.h"
#include "hwpx/writer/part.h"
#include "xml/element.h"

namespace quirebox {
namespace {

/// The fonts of a complete store stand together by language.
HxFontFaces encode_fonts(const std::vector<HwpxFont>& fonts) {
    static const HxTypeInfo type_info{"FCAT_GOTHIC", 6, 0, 0, 1, 1, 1, 1, 1};
    HxFontFaces faces;
    for (const HwpxFont& font : fonts) {
        // A new group begins where the language differs from that of the font before. Fonts of
        // languages A, A, B give two groups with the counts 2 and 1; A, B, A would give three.
        if (faces.fontface.empty() || faces.fontface.back().lang != font.lang)
            faces.fontface.push_back({.lang = font.lang});
        HxFontFaceGroup& group = faces.fontface.back();
        group.font.push_back({font.id, clean_name(font.face_name), "TTF", 0, type_info});
        ++group.fontCnt;
    }
    faces.itemCnt = static_cast<std::uint32_t>(faces.fontface.size());
    return faces;
}

/// Programs that know the other unit find half the lengths.
void put_into_switch(HxParaPr& shape) {
    // Both forms are copied from the plain members before these are emptied, so the lengths stand
    // in the switch alone. A left margin of 1000 stays 1000 in the default and becomes 500 in the
    // case.
    HxSwitchDefault full{.margin = shape.margin, .lineSpacing = shape.lineSpacing};
    shape.margin.reset();
    shape.lineSpacing.reset();
    HxSwitchCase half{full, std::string(unit_char_namespace)};
    HxMargin& margin = *half.margin;
    for (auto* length : {&margin.intent, &margin.left, &margin.right, &margin.prev, &margin.next})
        (*length)->value /= 2;
    // A percentage is no length: 160 percent is 160 in either form.
    if (half.lineSpacing->type != wire_name(LineSpacingType::Percentage)) half.lineSpacing->value /= 2;
    shape.switch_.push_back({std::move(half), std::move(full)});
}

// Here the stored position is the case's form and the default is doubled: 4000 becomes 4000 with
// its unit named, and 8000 in the default. Stops get a switch apiece, in their old order, and the
// plain list is left empty.
void put_into_switches(HxTabPr& tab) {
    for (const HxTabItem& stop : std::exchange(tab.tabItem, {})) {
        HxTabItem half = stop, full = stop;
        half.unit = "HWPUNIT";
        full.pos *= 2;
        tab.switch_.push_back(
            {HxTabSwitchCase{{{half}}, std::string(unit_char_namespace)}, HxTabSwitchDefault{{full}}});
    }
}

// Has to come before the copy to the wire, whose position is unsigned: a negative one would turn
// into a huge number there.
void check_tab_stops(const std::vector<TabDef>& tabs) {
    for (const TabDef& tab : tabs)
        for (const TabStop& stop : tab.stops)
            if (stop.position.value < 0)
                throw invalid_structure("tab stop position {} cannot be serialized as unsigned HWPX tabItem pos",
                                        {std::to_string(stop.position.value)});
}

// Works on its own copy of the store, so completing it does not touch the caller's styles.
HxRefList encode_styles(HwpxStyleStore styles) {
    complete_style_store(styles);
    check_tab_stops(styles.tabs);

    HxRefList list;
    if (!styles.fonts.empty()) list.fontfaces = encode_fonts(styles.fonts);
    copy_styles(CopyTo::header, list, styles);

    // Paragraphs and runs refer to shapes by index, so the id must be the place in the list.
    std::uint32_t id = 0;
    if (list.charProperties)
        for (HxCharPr& shape : list.charProperties->charPr) shape.id = id++;
    id = 0;
    if (list.paraProperties) {
        for (HxParaPr& shape : list.paraProperties->paraPr) {
            shape.id = id++;
            put_into_switch(shape);
        }
    }
    for (HxTabPr& tab : list.tabProperties->tabPr) put_into_switches(tab);
    return list;
}

/// A 0 means "goes on from before" in a section; before the first one there is nothing.
HxBeginNum encode_first_numbers(const BeginNum& numbers) {
    const auto from_one = [](std::uint32_t number) { return std::max(number, 1U); };
    return {from_one(numbers.page), from_one(numbers.footnote), from_one(numbers.endnote),
            from_one(numbers.pic),  from_one(numbers.tbl),      from_one(numbers.equation)};
}

// Goes out as it stands, without escaping, so it must remain well-formed and use the prefix of the
// head element.
constexpr std::string_view after_styles =
    R"(<hh:compatibleDocument targetProgram="HWP201X"><hh:layoutCompatibility/></hh:compatibleDocument>)"
    R"(<hh:docOption><hh:linkinfo path="" pageInherit="0" footnoteInherit="0"/></hh:docOption>)"
    R"(<hh:trackchageConfig flags="56"/>)";

}  // namespace

void encode_header_xml(HwpxStyleStore styles, std::uint32_t section_count, const std::optional<BeginNum>& first_numbers,
                       XmlWriter& out) {
    // Encoded before the part is opened, so that a bad tab stop throws while `out` is still
    // untouched.
    const HxRefList list = encode_styles(std::move(styles));
    open_part("hh:head", out);
    out.attribute("version", "1.4");
    out.attribute("secCnt", section_count);
    write_element("hh:beginNum", encode_first_numbers(first_numbers.value_or(BeginNum())), out);
    write_element("hh:refList", list, out);
    out.raw(after_styles);
    out.close();
}

}  // namespace quirebox
