// The records of tables, pictures, equations and drawings.
#pragma once

#include <optional>
#include <string>

#include "hwp5/records/lines_and_fills.h"

namespace quirebox::hwp5::record {

/// What follows the id in the CtrlHeader of any object.
struct ObjectHeader {
    std::uint32_t attribute = 0;
    std::int32_t y = 0, x = 0, width = 0, height = 0, z_order = 0;
    Margins margins{};
    std::uint32_t instance_id = 0;
};
void fields(auto& io, ObjectHeader& object) {
    io(object.attribute);
    io(object.y);
    io(object.x);
    io(object.width);
    io(object.height);
    io.may_end();
    io(object.z_order);
    io(object.margins);
    io(object.instance_id);
}

struct CaptionHeader {
    std::uint32_t attribute = 3;  ///< below the object
    std::int32_t width = 0;
    std::int16_t gap = 850;
};
void fields(auto& io, CaptionHeader& caption) {
    io.may_end();
    io.skip(8);  // as in every ListHeader
    io(caption.attribute);
    io(caption.width);
    io(caption.gap);
}

// ---- Tables

struct CellZone {
    std::uint16_t start_row = 0, start_col = 0, end_row = 0, end_col = 0, border_fill = 0;
};
void fields(auto& io, CellZone& zone) {
    io(zone.start_row);
    io(zone.start_col);
    io(zone.end_row);
    io(zone.end_col);
    io(zone.border_fill);
}

struct TableRecord {
    std::uint32_t attribute = 0;
    std::uint16_t rows = 0, cols = 0;
    std::int16_t cell_spacing = 0;
    Margins margins{};
    std::uint16_t border_fill = 0, zone_count = 0;
    std::vector<CellZone> zones;
};
void fields(auto& io, TableRecord& table) {
    io.may_end();
    io(table.attribute);
    io(table.rows);
    io(table.cols);
    io(table.cell_spacing);
    io(table.margins);
    io.skip(2 * std::size_t{table.rows});  // the number of cells in each
    io(table.border_fill);
    io(table.zone_count);
    io.list(table.zones, table.zone_count);
}

/// The ListHeader of a cell.
struct Hwp5Cell {
    bool has_short_count = false;  ///< no field: a record of 30 bytes has
    std::uint32_t attribute = 0;
    std::uint16_t col = 0, row = 0, col_span = 1, row_span = 1;
    std::int32_t width = 0, height = 0;
    Margins margins{};
    std::uint16_t border_fill = 0;
};
void fields(auto& io, Hwp5Cell& cell) {
    io.skip(cell.has_short_count ? 2 : 4);  // the number of paragraphs
    io(cell.attribute);
    io(cell.col);
    io(cell.row);
    io(cell.col_span);
    io(cell.row_span);
    io(cell.width);
    io(cell.height);
    io(cell.margins);
    io.may_end();
    io(cell.border_fill);
}

struct EqEdit {
    std::string script;
    std::uint32_t char_height = 0;
};
void fields(auto& io, EqEdit& equation) {
    io.skip(4);
    io.text(equation.script, any_units);
    io.may_end();
    io(equation.char_height);
}

// ---- Drawings: a ShapeComponent, and below it the record of their kind

/// Takes (x, y) to (a x + b y + shift_x, c x + d y + shift_y).
struct Matrix {
    double a = 1, b = 0, shift_x = 0, c = 0, d = 1, shift_y = 0;
};
void fields(auto& io, Matrix& matrix) {
    io(matrix.a);
    io(matrix.b);
    io(matrix.shift_x);
    io(matrix.c);
    io(matrix.d);
    io(matrix.shift_y);
}

struct Outline {
    std::uint32_t color = 0, width = 0, attribute = 0;
};
void fields(auto& io, Outline& line) {
    io(line.color);
    io(line.width);
    io(line.attribute);
    io.skip(1);
}

struct ShapeComponent {
    bool is_member = false;  ///< no field: outside of groups the id stands twice
    std::uint32_t id = 0;
    std::int32_t original_width = 0, original_height = 0, shown_width = 0, shown_height = 0;
    std::uint32_t flip = 0;
    std::int16_t angle = 0;
    std::uint16_t levels = 0;
    std::vector<Matrix> matrices;  ///< a shift, then a scale and a turn for each level from the outermost group on
    std::optional<Outline> line;
    Fill fill;
};
void fields(auto& io, ShapeComponent& shape) {
    io(shape.id);
    io.may_end();
    if (!shape.is_member) io(shape.id);
    io.skip(12);  // its place, which the matrices have too; its level and a version
    io(shape.original_width);
    io(shape.original_height);
    io(shape.shown_width);
    io(shape.shown_height);
    io(shape.flip);
    io(shape.angle);
    io.skip(8);  // the centre of the turn
    io(shape.levels);
    io.list(shape.matrices, 1 + 2 * std::size_t{shape.levels});
    if (shape.id == id_of("$pic") || shape.id == id_of("$ole") || shape.id == id_of("$con")) return;
    io(shape.line);
    io(shape.fill);
}

using Point = std::array<std::int32_t, 2>;

struct ShapeComponentLine {
    Point start{}, end{};
};
void fields(auto& io, ShapeComponentLine& line) {
    io(line.start);
    io(line.end);
}

struct ShapeComponentRectangle {
    std::uint8_t roundness = 0;
};
void fields(auto& io, ShapeComponentRectangle& rectangle) {
    io.may_end();
    io(rectangle.roundness);
}

struct ShapeComponentEllipse {
    std::uint32_t attribute = 0;
};
void fields(auto& io, ShapeComponentEllipse& ellipse) {
    io(ellipse.attribute);
    io.skip(56);  // seven points, of which all but arcs leave four to chance
}

struct ShapeComponentPolygon {
    std::uint32_t count = 0;
    std::vector<Point> points;
};
void fields(auto& io, ShapeComponentPolygon& polygon) {
    io(polygon.count);
    io.list(polygon.points, polygon.count);
}

struct ShapeComponentCurve : ShapeComponentPolygon {
    std::vector<std::uint8_t> segment_types;
};
void fields(auto& io, ShapeComponentCurve& curve) {
    io(static_cast<ShapeComponentPolygon&>(curve));
    io.may_end();
    if (curve.count > 0) io.list(curve.segment_types, curve.count - 1);
}

struct ShapeComponentOle {
    std::int32_t width = 0, height = 0;
    std::uint16_t bin_item = 0;  ///< as that of a picture
};
void fields(auto& io, ShapeComponentOle& ole) {
    io.skip(4);
    io(ole.width);
    io(ole.height);
    io(ole.bin_item);
}

struct ShapeComponentPicture {
    std::int32_t left = 0, top = 0, right = 0, bottom = 0;  ///< of what shows, out of the whole size
    PictureInfo picture;
    std::uint32_t effects = 0;
    std::int32_t whole_width = 0, whole_height = 0;
};
void fields(auto& io, ShapeComponentPicture& shape) {
    io.skip(44);  // its border and its corners
    io(shape.left);
    io(shape.top);
    io(shape.right);
    io(shape.bottom);
    io.skip(8);  // margins
    io(shape.picture);
    io.may_end();
    io.skip(5);
    io(shape.effects);
    if (bit(shape.effects, 0)) io.skip(56);  // a shadow
    if (shape.effects > 1) return;           // the settings of other effects stand before the size, too
    io(shape.whole_width);
    io(shape.whole_height);
}

struct ShapeTextArt {
    std::string text, font_name, font_style;
    std::uint32_t text_shape = 0, line_spacing = 0, char_spacing = 0, align = 0;
};
void fields(auto& io, ShapeTextArt& art) {
    io.skip(32);  // its corners
    io(art.text);
    io(art.font_name);
    io(art.font_style);
    io.skip(4);  // the type of the font
    io(art.text_shape);
    io(art.line_spacing);
    io(art.char_spacing);
    io(art.align);
}

}  // namespace quirebox::hwp5::record
