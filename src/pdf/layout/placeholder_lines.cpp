#include "pdf/layout/placeholder_lines.h"

#include <algorithm>
#include <cstdlib>

#include "core/walk.h"
#include "pdf/layout/furniture.h"
#include "pdf/layout/object.h"
#include "pdf/layout/witness.h"

namespace quirebox::pdf {
namespace {

/// As wide as the text of the usual page, whatever the cell.
constexpr std::int32_t placeholder_width = 42520;

bool is_placeholder(const LineSeg& line) {
    return line.vertpos == 0 && line.horzpos == 0 && line.horzsize == placeholder_width;
}

/// Below an object that wraps text, nobody knows where the next line stands.
bool has_placeholders_only(const Paragraph& paragraph) {
    const auto takes_room = [](const Run& run) {
        return floats(run.content) && wraps_text(*placement_of(run.content));
    };
    return !paragraph.layout_cache || (std::ranges::all_of(paragraph.layout_cache->lines, is_placeholder) &&
                                       std::ranges::none_of(paragraph.runs, takes_room));
}

std::int32_t as_length(double value) {
    return static_cast<std::int32_t>(std::clamp<double>(value, INT32_MIN, INT32_MAX));
}

/// One below the other, as far as a page reaches. There the cell will be cut.
void stack_lines(std::vector<Paragraph>& paragraphs, double width, double page_height, const HwpxStyleStore& store) {
    static const HwpxParaShape plain;  // the flow will tell of the missing one, with its place
    double top = 0;
    for (Paragraph& paragraph : paragraphs) {
        if (!paragraph.layout_cache) continue;
        const std::size_t index = paragraph.para_shape_id.value;
        const HwpxParaShape& shape = index < store.para_shapes.size() ? store.para_shapes[index] : plain;
        top += space_before(shape);
        for (LineSeg& line : paragraph.layout_cache->lines) {
            if (top + line.vertsize > page_height) top = 0;
            line.vertpos = as_length(top);
            line.horzsize = as_length(width);
            top += 1.0 * line.vertsize + line.spacing;
        }
        top += space_after(shape);
    }
}

void mend_cells(Table& table, double page_height, const HwpxStyleStore& store) {
    for (TableRow& row : table.rows) {
        for (TableCell& cell : row.cells) {
            const Margins margins = margins_of(cell, table);
            const double width = cell.width.value - margins.width();
            const bool differs = width > 0 && std::abs(width - placeholder_width) > 10;
            if (differs && std::ranges::all_of(cell.paragraphs, has_placeholders_only))
                stack_lines(cell.paragraphs, width, page_height - margins.height(), store);
        }
    }
}

}  // namespace

void mend_placeholder_lines(Document& document, const HwpxStyleStore& store) {
    for (Section& section : document.sections) {
        const double page_height = PageFrame(section.page_settings, false).body.height;
        for_each_paragraph(section, [&](Paragraph& paragraph) {
            for (Run& run : paragraph.runs)
                if (auto* table = std::get_if<Box<Table>>(&run.content)) mend_cells(**table, page_height, store);
        });
    }
}

}  // namespace quirebox::pdf
