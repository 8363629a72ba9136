#include "pdf/layout/placeholder_lines.h"

#include <algorithm>
#include <cstdlib>

#include "core/walk.h"
#include "pdf/layout/table.h"
#include "pdf/layout/witness.h"

namespace quirebox::pdf {
namespace {

/// As wide as the text of the usual page, whatever the cell.
constexpr std::int32_t placeholder_width = 42520;

bool is_placeholder(const LineSeg& line) {
    return line.vertpos == 0 && line.horzpos == 0 && line.horzsize == placeholder_width;
}

bool has_placeholders_only(const Paragraph& paragraph) {
    return !paragraph.layout_cache || std::ranges::all_of(paragraph.layout_cache->lines, is_placeholder);
}

std::int32_t as_length(double value) {
    return static_cast<std::int32_t>(std::clamp<double>(value, INT32_MIN, INT32_MAX));
}

/// One below the other.
void stack_lines(std::vector<Paragraph>& paragraphs, double width, const HwpxStyleStore& store) {
    static const HwpxParaShape plain;  // the flow will tell of the missing one, with its place
    double top = 0;
    for (Paragraph& paragraph : paragraphs) {
        if (!paragraph.layout_cache) continue;
        const std::size_t index = paragraph.para_shape_id.value;
        const HwpxParaShape& shape = index < store.para_shapes.size() ? store.para_shapes[index] : plain;
        top += space_before(shape);
        for (LineSeg& line : paragraph.layout_cache->lines) {
            line.vertpos = as_length(top);
            line.horzsize = as_length(width);
            top += 1.0 * line.vertsize + line.spacing;
        }
        top += space_after(shape);
    }
}

void mend_cells(Table& table, const HwpxStyleStore& store) {
    for (TableRow& row : table.rows) {
        for (TableCell& cell : row.cells) {
            const double width = cell.width.value - margins_of(cell, table).width();
            const bool differs = width > 0 && std::abs(width - placeholder_width) > 10;
            if (differs && std::ranges::all_of(cell.paragraphs, has_placeholders_only))
                stack_lines(cell.paragraphs, width, store);
        }
    }
}

}  // namespace

void mend_placeholder_lines(Document& document, const HwpxStyleStore& store) {
    for_each_paragraph(document, [&](Paragraph& paragraph) {
        for (Run& run : paragraph.runs)
            if (auto* table = std::get_if<Box<Table>>(&run.content)) mend_cells(**table, store);
    });
}

}  // namespace quirebox::pdf
