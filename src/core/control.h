// Controls: everything but text, tables and images that a run carries inline.
#pragma once

#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "core/chart.h"
#include "core/image.h"
#include "core/paragraph.h"
#include "core/shape.h"
#include "foundation/enumerations.h"
#include "foundation/values.h"

namespace quirebox {

// ---- Values of single controls

ENUMERATION(DutmalPosition, (Top, Bottom, Right, Left), "Position of dutmal annotation text relative to the main text.",
            {
                "Annotation above main text (default).",
                "Annotation below main text.",
                "Annotation to the right of main text.",
                "Annotation to the left of main text.",
            });

// Names and descriptions pair up by position, so a new alignment needs its text at the same place
// in the second list.
ENUMERATION(DutmalAlign, (Center, Left, Right), "Alignment of dutmal annotation text.",
            {
                "Center-aligned (default).",
                "Left-aligned.",
                "Right-aligned.",
            });

// Dutmal embeds this by value, so a dutmal built in code carries option 0 without further steps.
struct DutmalMetadata {
    RECORD(DutmalMetadata, "Values of a dutmal that are kept without being interpreted.");
    FIELD(std::uint32_t, option, required, "The option value, kept as read.") = 0;
};

struct MemoMetadata {
    RECORD(MemoMetadata, "The parameters of a memo.");
    FIELD(std::uint32_t, shape_id_ref, required,
          "Entry of the memo-shape table; the word processor's default is 65535.") = 65535;
    FIELD(std::uint32_t, number, required, "Memo number.") = 0;
    // Nothing here ties this text to the number above, so code that renumbers a memo has to set
    // both.
    FIELD(std::string, id, required, "Identifier, typically \"memo\" and the number; may be empty.");
    FIELD(std::string, author, required, "Memo author; empty when unknown.");
    // Held as plain text and not parsed here, which is why an empty value can stand for an unknown
    // time.
    FIELD(std::string, create_datetime, required, "Creation time in ISO 8601, UTC; may be empty.");
    FIELD(std::string, command, required, "The raw command parameter; may be empty.");
};

// Two alternatives share the type std::string, so the index alone separates a bookmark name from a
// raw text. Access by type, such as std::get<std::string>, does not compile; use the Form values
// for reading and for emplace. A default-constructed target is a Name with an empty string.
struct RefTarget : std::variant<std::string, ObjectId, std::string> {
    UNION(RefTarget, "The target of a cross-reference.",
          {
              {"Name", "A user-defined bookmark name."},
              {"Object", "The numeric id of the note, caption, equation or heading that is the target."},
              {"Raw", "A target text that fits neither form, kept as it was."},
          });
    // These are the variant's indexes, Name 0, Object 1 and Raw 2, so their order must follow the
    // template arguments above. The enum is unscoped so that its values convert to the std::size_t
    // that std::get and index() work with.
    enum Form : std::size_t { Name, Object, Raw };
};

/// The target as files name it: an object as "#12".
std::string wire_text(const RefTarget& target);

// HWP 5.0 values 6 to 15 all end up as Unknown, and NewNumber stores nothing else about the
// counter, so the value that was read cannot be told from the control afterwards.
ENUMERATION(NewNumberKind, (Page, Footnote, Endnote, Picture, Table, Equation, Unknown), "The counter that restarts.",
            {
                "Page numbers (OWPML PAGE, HWP 5.0 value 0).",
                "Footnote numbers (OWPML FOOTNOTE, HWP 5.0 value 1).",
                "Endnote numbers (OWPML ENDNOTE, HWP 5.0 value 2).",
                "Picture numbers (OWPML PICTURE, HWP 5.0 value 3).",
                "Table numbers (OWPML TABLE, HWP 5.0 value 4).",
                "Equation numbers (OWPML EQUATION, HWP 5.0 value 5).",
                "A counter without a name here (HWP 5.0 values 6 to 15); writers skip it.",
            });

// The flags are not consecutive: TotalPages is second in this list but has flag 0x06. Convert case
// by case and not by casting the position.
ENUMERATION(InlinePageKind, (CurrentPage, TotalPages, Unknown), "What an inline page number shows.",
            {
                "The current page number (HWP 5.0 flag 0x00).",
                "The total page count (HWP 5.0 flag 0x06).",
                "Something without a name here (any other flag).",
            });

// The command for PathAndFileName contains the other two, so the whole text has to be compared. A
// search for $F alone would also match $P$F and give FileName.
ENUMERATION(PathFieldCommand, (FileName, Path, PathAndFileName, Unknown), "What a path field shows.",
            {
                "The file name only ($F).",
                "The folder path only ($P).",
                "The full path including the file name ($P$F).",
                "Any other command, kept as it was.",
            });

// ---- The controls

namespace control {

// Fields that many controls share.
inline constexpr std::string_view width_text = "Width of the bounding box in HWPUNIT.";
inline constexpr std::string_view height_text = "Height of the bounding box in HWPUNIT.";
// Shared so that the field reads the same in each kind. An empty optional is a meaningful state
// here, not a missing value: the object then sits in the line like a character.
inline constexpr std::string_view placement_text =
    "Anchoring and text wrap; absent means inline, treated as a character.";
inline constexpr std::string_view caption_text = "The object's caption.";
inline constexpr std::string_view style_text = "Border, fill and line overrides.";
// This text and the next two go with the kinds that can have paragraphs inside: TextBox, Ellipse
// and Polygon.
inline constexpr std::string_view vertical_align_text = "Vertical alignment of the text inside the object.";
inline constexpr std::string_view text_layout_text = "How the lines inside the object run.";
inline constexpr std::string_view text_margin_text = "Space around the text inside the object.";
inline constexpr std::string_view roundness_text = "Roundness of the corners in percent.";
// Used where the shown value is a copy from the last rendering. Changing what such a field refers
// to does not change this copy, so both need attention. Field words its own description, because
// there the text can be user input.
inline constexpr std::string_view display_text_text = "The value as last rendered; empty when there is none.";

// Shares the element hp:rect with Rect; the presence of hp:drawText decides between them. The
// paragraphs can hold controls again, so text boxes nest. for_each_content does not enter them, so
// a table in this box is not reported for the paragraph that holds the box.
struct TextBox {
    ALTERNATIVE(TextBox, "An inline text box with its own paragraphs (a drawing object, hp:rect with hp:drawText).");
    FIELD(std::vector<Paragraph>, paragraphs, required, "The box's paragraphs.");
    FIELD(HwpUnit, width, required, "Box width in HWPUNIT.");
    FIELD(HwpUnit, height, required, "Box height in HWPUNIT.");
    FIELD(std::optional<ObjectPlacement>, placement, omitted, placement_text);
    FIELD(std::optional<Caption>, caption, nullable, caption_text);
    FIELD(std::optional<ShapeStyle>, style, nullable, style_text);
    FIELD(VerticalAlign, text_vertical_align, defaulted, vertical_align_text) = VerticalAlign::Top;
    FIELD(TextLayout, text_layout, kept, text_layout_text);
    FIELD(std::optional<TableMargin>, text_margin, kept, text_margin_text);
    FIELD(std::uint8_t, roundness, kept, roundness_text) = 0;
};

// The visible text is one plain string and not a list of runs, so for_each_content has nothing to
// descend into here.
struct Hyperlink {
    ALTERNATIVE(Hyperlink, "A hyperlink with display text and URL (a hyperlink field).");
    FIELD(std::string, text, required, "Visible text of the link; empty means no display text.");
    FIELD(std::string, url, required, "Target URL.");
};

// The body is a list of full paragraphs and can therefore hold tables, images and further
// controls, which a walk over the outer paragraph's runs does not reach.
struct Footnote {
    ALTERNATIVE(Footnote, "A footnote with its body (hp:footNote).");
    // A reference whose RefTarget is Object with the same number points here: id 12 is written
    // there as "#12". Without an id there is no number for such a reference to hold.
    FIELD(std::optional<ObjectId>, inst_id, nullable, "Identity of the note as a cross-reference target.");
    FIELD(std::vector<Paragraph>, paragraphs, required, "The note body.");
};

// Has the same fields as Footnote but is a type of its own, so get_control<Footnote> returns null
// for an endnote and code that handles notes must ask for both.
struct Endnote {
    ALTERNATIVE(Endnote, "An endnote with its body (hp:endNote).");
    FIELD(std::optional<ObjectId>, inst_id, nullable, "Identity of the note as a cross-reference target.");
    FIELD(std::vector<Paragraph>, paragraphs, required, "The note body.");
};

// Control::line makes the points relative to the top left corner of the box, so the original
// position is gone from the result. A caller that needs it must keep the corner and express it in
// placement, which is left empty.
struct Line {
    ALTERNATIVE(Line, "A line between two end points (hp:line).");
    FIELD(ShapePoint, start, required, "Start point.");
    FIELD(ShapePoint, end, required, "End point.");
    // Control::line raises a side shorter than 100 to 100, so a horizontal line from x 0 to x 5000
    // gets width 5000 and height 100. The box can thus be larger than the span of the points.
    FIELD(HwpUnit, width, required, width_text);
    FIELD(HwpUnit, height, required, height_text);
    FIELD(std::optional<ObjectPlacement>, placement, omitted, placement_text);
    FIELD(std::optional<Caption>, caption, nullable, caption_text);
    FIELD(std::optional<ShapeStyle>, style, nullable, style_text);
};

// The shape is given by three points, while width and height are stored separately. Code that
// moves or scales an ellipse has to update both descriptions, since nothing here derives one from
// the other.
struct Ellipse {
    ALTERNATIVE(Ellipse, "An ellipse or circle, optionally with text (hp:ellipse).");
    FIELD(ShapePoint, center, required, "Centre point.");
    FIELD(ShapePoint, axis1, required, "End point of the first (semi-major) axis.");
    FIELD(ShapePoint, axis2, required, "End point of the second (semi-minor) axis.");
    FIELD(HwpUnit, width, required, width_text);
    FIELD(HwpUnit, height, required, height_text);
    FIELD(std::optional<ObjectPlacement>, placement, omitted, placement_text);
    FIELD(std::vector<Paragraph>, paragraphs, required, "Text inside the ellipse; may be empty.");
    FIELD(std::optional<Caption>, caption, nullable, caption_text);
    FIELD(std::optional<ShapeStyle>, style, nullable, style_text);
    FIELD(VerticalAlign, text_vertical_align, defaulted, vertical_align_text) = VerticalAlign::Top;
    FIELD(TextLayout, text_layout, kept, text_layout_text);
    FIELD(std::optional<TableMargin>, text_margin, kept, text_margin_text);
};

// A different type from Chart, with the chart as finished XML instead of structured data.
// get_control<Chart> returns null for it, so ContentCounts::charts counts structured charts only.
struct EmbeddedChart {
    ALTERNATIVE(EmbeddedChart, "A chart carried as chart XML with an OLE object as its fallback.");
    FIELD(std::string, chart_xml, required, "The complete chart XML document.");
    FIELD(std::vector<std::uint8_t>, ole_bytes, required, "The compound file of the OLE object; may be empty.");
    FIELD(HwpUnit, width, required, "Chart width in HWPUNIT.");
    FIELD(HwpUnit, height, required, "Chart height in HWPUNIT.");
    FIELD(std::optional<ObjectPlacement>, placement, omitted, placement_text);
};

// Has no paragraphs and none of the text settings that TextBox has. A rectangle that gains text
// has to become a TextBox, with size, placement, caption, style and roundness carried over.
struct Rect {
    ALTERNATIVE(Rect, "A plain rectangle without text (hp:rect without hp:drawText).");
    FIELD(HwpUnit, width, required, width_text);
    FIELD(HwpUnit, height, required, height_text);
    FIELD(std::optional<ObjectPlacement>, placement, omitted, placement_text);
    FIELD(std::optional<Caption>, caption, nullable, caption_text);
    FIELD(std::optional<ShapeStyle>, style, nullable, style_text);
    FIELD(std::uint8_t, roundness, kept, roundness_text) = 0;
};

struct Polygon {
    ALTERNATIVE(Polygon, "A closed polygon, optionally with text (hp:polygon).");
    // The minimum is enforced in Control::polygon and not by this struct, so code that fills the
    // vector itself must check it. That factory leaves the vertices in the caller's coordinates:
    // (100, 100), (300, 100), (200, 400) stay as they are and give width 200 and height 300.
    FIELD(std::vector<ShapePoint>, vertices, required, "The vertices in order; at least 3.");
    FIELD(HwpUnit, width, required, width_text);
    FIELD(HwpUnit, height, required, height_text);
    FIELD(std::optional<ObjectPlacement>, placement, omitted, placement_text);
    FIELD(std::vector<Paragraph>, paragraphs, required, "Text inside the polygon; may be empty.");
    FIELD(std::optional<Caption>, caption, nullable, caption_text);
    FIELD(std::optional<ShapeStyle>, style, nullable, style_text);
    FIELD(VerticalAlign, text_vertical_align, defaulted, vertical_align_text) = VerticalAlign::Top;
    FIELD(TextLayout, text_layout, kept, text_layout_text);
    FIELD(std::optional<TableMargin>, text_margin, kept, text_margin_text);
};

// Width and height are stored values and are not computed from the script here, so a changed
// script keeps the old box until someone sets a new one.
struct Equation {
    ALTERNATIVE(Equation, "An equation in the HancomEQN script language (hp:equation).");
    FIELD(std::string, script, required, "The script text, for example \"{a+b} over {c+d}\".");
    FIELD(HwpUnit, width, required, width_text);
    FIELD(HwpUnit, height, required, height_text);
    FIELD(std::uint32_t, base_line, required, "Baseline position, typically 51 to 90.") = 0;
    FIELD(Color, text_color, required, "Text colour.");
    FIELD(std::string, font, required, "Font name, typically \"HancomEQN\".");
    FIELD(std::optional<ObjectId>, inst_id, nullable, "Identity of the equation as a cross-reference target.");
    FIELD(std::optional<ObjectPlacement>, placement, kept, placement_text);
    FIELD(SavedId, saved_id, kept, "");
    // A HWPUNIT is a hundredth of a point, so the initial 1000 stands for 10-point characters.
    FIELD(std::uint32_t, base_unit, kept, "Size of the characters in HWPUNIT.") = 1000;
};

// The optional settings each matter to certain chart types only. An empty one means the default
// named in its description, which keeps "not stated" apart from a default that was set explicitly.
struct Chart {
    ALTERNATIVE(Chart, "A structured chart (hp:chart).");
    FIELD(ChartType, chart_type, required, "Kind of the chart.") = ChartType::Bar;
    FIELD(ChartData, data, required, "The chart's data.");
    FIELD(HwpUnit, width, required, "Chart width in HWPUNIT.");
    FIELD(HwpUnit, height, required, "Chart height in HWPUNIT.");
    FIELD(std::optional<std::string>, title, nullable, "Chart title.");
    FIELD(LegendPosition, legend, required, "Legend position.") = LegendPosition::Right;
    FIELD(ChartGrouping, grouping, required, "How the series are arranged.") = ChartGrouping::Clustered;
    FIELD(std::optional<BarShape>, bar_shape, nullable, "Shape of 3D bars and columns; none means Box.");
    FIELD(std::optional<std::uint32_t>, explosion, nullable, "Explosion of pie and doughnut slices in percent.");
    FIELD(std::optional<OfPieType>, of_pie_type, nullable, "Pie-of-pie or bar-of-pie; none means pie-of-pie.");
    FIELD(std::optional<RadarStyle>, radar_style, nullable, "Radar rendering style; none means Standard.");
    FIELD(std::optional<bool>, wireframe, nullable, "Surface chart drawn as wireframe; none means solid.");
    FIELD(std::optional<bool>, bubble_3d, nullable, "3D bubbles; none means flat.");
    FIELD(std::optional<ScatterStyle>, scatter_style, nullable, "Scatter style; none means Dots.");
    FIELD(std::optional<bool>, show_markers, nullable, "Data point markers on line charts; none means no markers.");
    FIELD(std::optional<StockVariant>, stock_variant, nullable, "Form of a stock chart; none means Hlc.");
    FIELD(std::optional<ObjectPlacement>, placement, kept, placement_text);
    // Takes precedence over the structured fields on writing. A change to data, title or legend of
    // a chart that was read does not reach the output as long as the old XML is still held here.
    FIELD(std::string, part, kept, "The chart XML that it was read from, which is written in place of the above.");
    FIELD(std::string, fallback, kept, "Path of the OLE object for programs that know no charts; may be empty.");
};

struct Dutmal {
    ALTERNATIVE(Dutmal, "Ruby text: an annotation set beside a main text (hp:dutmal).");
    FIELD(std::string, main_text, required, "The text that receives the annotation.");
    FIELD(std::string, sub_text, required, "The annotation text.");
    FIELD(DutmalPosition, position, required, "Where the annotation stands.") = DutmalPosition::Top;
    // Zero is a marker for automatic sizing and not a size, so test for it before scaling by this
    // value.
    FIELD(std::uint32_t, sz_ratio, required,
          "Size of the annotation relative to the main text; 0 means automatic.") = 0;
    FIELD(DutmalAlign, align, required, "Alignment of the annotation.") = DutmalAlign::Center;
    FIELD(DutmalMetadata, metadata, required, "Values kept without being interpreted.");
};

struct Compose {
    ALTERNATIVE(Compose, "Overlaid characters: several drawn in one cell, optionally in a frame (hp:compose).");
    FIELD(std::string, compose_text, required, "The combined text, for example \"12\" for two overlaid digits.");
    FIELD(std::string, circle_type, required, "Kind of circle or frame.");
    // Signed, because adjustments below zero make the characters smaller.
    FIELD(std::int32_t, char_sz, required, "Character size adjustment; -3 is slightly smaller.") = 0;
    FIELD(std::string, compose_type, required, "Layout of the composition.");
    // The marker 4294967295 is the largest 32-bit value, the same bits as -1. Compare with it
    // before using an entry to look up a character shape, or the lookup goes far out of range.
    FIELD(std::vector<std::uint32_t>, char_pr_ids, required,
          "Character shapes of the composed characters; 4294967295 means no override.");
};

// Comes from the same element as Ellipse, so a reader has to look at hasArcPr before it chooses
// the type. The centre and axes describe the whole parent ellipse, and the four points below pick
// the part that is drawn.
struct Arc {
    ALTERNATIVE(Arc, "An arc, pie or chord of an ellipse (hp:ellipse with hasArcPr).");
    FIELD(ArcType, arc_type, required, "Open arc, pie or chord.") = ArcType::Normal;
    FIELD(ShapePoint, center, required, "Centre of the parent ellipse.");
    FIELD(ShapePoint, axis1, required, "End point of the semi-major axis.");
    FIELD(ShapePoint, axis2, required, "End point of the semi-minor axis.");
    FIELD(ShapePoint, start1, required, "Arc start point 1.");
    FIELD(ShapePoint, end1, required, "Arc end point 1.");
    FIELD(ShapePoint, start2, required, "Arc start point 2.");
    FIELD(ShapePoint, end2, required, "Arc end point 2.");
    FIELD(HwpUnit, width, required, width_text);
    FIELD(HwpUnit, height, required, height_text);
    FIELD(std::optional<ObjectPlacement>, placement, omitted, placement_text);
    FIELD(std::optional<Caption>, caption, nullable, caption_text);
    FIELD(std::optional<ShapeStyle>, style, nullable, style_text);
};

// Entry i of segment_types belongs to the stretch from point i to point i + 1, so there is one
// entry fewer than points: 4 points need 3. Code that inserts or removes a point must do the same
// with a segment. Control::curve sets up this relation and marks each segment as Curve.
struct Curve {
    ALTERNATIVE(Curve, "A path of straight and curved segments (hp:curve).");
    FIELD(std::vector<ShapePoint>, points, required, "Points of the path in order.");
    FIELD(std::vector<CurveSegmentType>, segment_types, required, "Kind of each segment between consecutive points.");
    FIELD(HwpUnit, width, required, width_text);
    FIELD(HwpUnit, height, required, height_text);
    FIELD(std::optional<ObjectPlacement>, placement, omitted, placement_text);
    FIELD(std::optional<Caption>, caption, nullable, caption_text);
    FIELD(std::optional<ShapeStyle>, style, nullable, style_text);
};

// Control::connect_line yields type "STRAIGHT" with no routing points, and start and end counted
// from the box corner as for Line.
struct ConnectLine {
    ALTERNATIVE(ConnectLine, "A connector with routing points (hp:connectLine).");
    FIELD(ShapePoint, start, required, "Start point.");
    FIELD(ShapePoint, end, required, "End point.");
    FIELD(std::vector<ShapePoint>, control_points, required, "Routing points between the ends.");
    FIELD(std::string, connect_type, required, "Kind of connector, for example \"STRAIGHT\".");
    FIELD(HwpUnit, width, required, width_text);
    FIELD(HwpUnit, height, required, height_text);
    FIELD(std::optional<ObjectPlacement>, placement, omitted, placement_text);
    FIELD(std::optional<Caption>, caption, nullable, caption_text);
    FIELD(std::optional<ShapeStyle>, style, nullable, style_text);
};

struct Group {
    ALTERNATIVE(Group, "A group of drawing objects (hp:container).");
    // Control is still incomplete at this point. std::vector allows that as a member type,
    // provided Control is complete before the vector's members are used. A walk over the children
    // must recurse for nested groups; for_each_content does not look at them, so a chart in a
    // group is not visited.
    FIELD(std::vector<Control>, children, required, "The grouped objects in z-order; may hold groups.");
    FIELD(HwpUnit, width, required, width_text);
    FIELD(HwpUnit, height, required, height_text);
    FIELD(std::optional<ObjectPlacement>, placement, omitted, placement_text);
    FIELD(std::optional<ObjectId>, inst_id, nullable, "Instance id of the group.");
};

struct TextArt {
    ALTERNATIVE(TextArt, "Decorative text warped into a shape (hp:textart).");
    // Split lines at the two-character sequence CR LF; splitting at LF alone would leave a CR at
    // the end of each line but the last.
    FIELD(std::string, text, required, "The displayed text; a line break is CR LF.");
    FIELD(std::string, shape, required, "Name of the shape, for example \"WAVE2\".");
    FIELD(std::string, font_name, required, "Font family name.");
    FIELD(std::string, font_style, required, "Font style label.");
    FIELD(std::string, align, required, "Alignment, for example \"LEFT\".");
    FIELD(std::uint32_t, line_spacing, required, "Line spacing in percent.") = 0;
    FIELD(std::uint32_t, char_spacing, required, "Character spacing in percent.") = 0;
    FIELD(HwpUnit, width, required, width_text);
    FIELD(HwpUnit, height, required, height_text);
    FIELD(std::optional<ObjectPlacement>, placement, omitted, placement_text);
    FIELD(std::optional<Color>, fill_color, nullable, "Fill colour of the glyphs.");
    FIELD(std::optional<ObjectId>, inst_id, nullable, "Instance id of the object.");
};

// One control marks one place, so a span takes two of them, a start and an end. Moving or deleting
// one means handling its partner as well.
struct Bookmark {
    ALTERNATIVE(Bookmark, "A named location (hp:bookmark for a point, a BOOKMARK field for a span).");
    FIELD(std::string, name, required, "Bookmark name, unique within the document.");
    FIELD(BookmarkType, bookmark_type, required, "Point, or start or end of a span.") = BookmarkType::Point;
};

// A default-constructed reference targets a bookmark with an empty name, so the target has to be
// set before the reference means anything.
struct CrossRef {
    ALTERNATIVE(CrossRef, "A cross-reference (a CROSSREF field).");
    FIELD(RefTarget, target, required, "What is referenced.");
    FIELD(OpenCode<RefType>, ref_type, required, "Kind of target.");
    FIELD(OpenCode<RefContentType>, content_type, required, "What the reference shows.");
    FIELD(bool, as_hyperlink, required, "The reference is rendered as a clickable link.") = false;
    FIELD(std::string, display_text, required, display_text_text);
};

struct Field {
    ALTERNATIVE(Field, "A click-here field or another typed field (a CLICK_HERE field and the like).");
    FIELD(FieldType, field_type, required, "Kind of field.") = FieldType::ClickHere;
    // For this and the next two fields an empty optional means that the file or caller gave none,
    // which differs from an empty string.
    FIELD(std::optional<std::string>, hint_text, nullable, "Hint shown in the field's placeholder.");
    FIELD(std::optional<std::string>, help_text, nullable, "Help shown when the user points at the field.");
    FIELD(std::optional<std::string>, name, nullable, "Name by which the field is addressed.");
    // For a click-here field this is the user's own input and cannot be regenerated, unlike the
    // rendered copies in the other field kinds.
    FIELD(std::string, display_text, required,
          "The value as last rendered; for a click-here field what the user filled in.");
};

// The annotated runs are stored inside the memo and not beside it in the paragraph. A loop over
// the paragraph's runs alone therefore misses that text; for_each_content goes into anchor_runs
// for this reason. It does not visit the body in content.
struct Memo {
    ALTERNATIVE(Memo, "A memo attached to a span of text (a MEMO field).");
    FIELD(std::vector<Paragraph>, content, required, "The memo body.");
    FIELD(std::vector<Run>, anchor_runs, required, "The runs of text that the memo is attached to.");
    FIELD(MemoMetadata, metadata, required, "The memo's parameters.");
};

// Without a secondary key the mark is an entry of the primary key itself.
struct IndexMark {
    ALTERNATIVE(IndexMark, "A mark for building an index (hp:indexmark).");
    FIELD(std::string, primary, required, "Primary index key.");
    FIELD(std::optional<std::string>, secondary, nullable, "Secondary (sub-entry) key.");
};

// The token is held as text because no FieldType stands for it, so it is the only record of which
// property was meant.
struct UnknownSummary {
    ALTERNATIVE(UnknownSummary, "A summary field whose token has no field type of its own.");
    FIELD(std::string, token, required, "The raw token, for example \"$company\".");
    FIELD(std::string, display_text, required, display_text_text);
};

struct DateCodeField {
    ALTERNATIVE(DateCodeField, "A date or time field with a format pattern.");
    FIELD(bool, is_time_mode, required, "A time format (true) or a date format (false).") = false;
    FIELD(std::string, display_text, required, display_text_text);
};

struct PathField {
    ALTERNATIVE(PathField, "A file name or path field (a PATH field).");
    FIELD(OpenText<PathFieldCommand>, command, required, "Which part of the path is shown.");
    FIELD(std::string, display_text, required, display_text_text);
};

// Holds what to show and no number, since the value depends on the page on which the text falls.
struct InlinePageNumber {
    ALTERNATIVE(InlinePageNumber, "The current page number or the page count in the text (hp:autoNum).");
    FIELD(InlinePageKind, kind, required, "What is shown.") = InlinePageKind::CurrentPage;
};

struct NewNumber {
    ALTERNATIVE(NewNumber, "Restarts a numbering counter, from the page that holds it (hp:newNum).");
    FIELD(NewNumberKind, kind, required, "The counter that restarts.") = NewNumberKind::Page;
    // Starts at 0, so set it together with the kind; the pair is all that the control carries.
    FIELD(std::uint32_t, number, required, "The new counter value.") = 0;
};

// The six switches are independent, and a default-constructed control hides nothing.
struct PageHiding {
    ALTERNATIVE(PageHiding, "Hides page furniture on the page that holds it (hp:pageHiding).");
    FIELD(bool, hide_header, required, "Hides the header.") = false;
    FIELD(bool, hide_footer, required, "Hides the footer.") = false;
    FIELD(bool, hide_master_page, required, "Hides the master page.") = false;
    FIELD(bool, hide_border, required, "Hides the page border.") = false;
    FIELD(bool, hide_fill, required, "Hides the page background.") = false;
    FIELD(bool, hide_page_num, required, "Hides the page number; counting goes on.") = false;
};

struct Unknown {
    ALTERNATIVE(Unknown, "An unrecognised control.");
    FIELD(std::string, tag, required, "Tag name or type identifier of the element.");
    // An empty optional says that the content was dropped, while an empty string says that there
    // was none to keep.
    FIELD(std::optional<std::string>, data, nullable, "Serialised content of the element, when it was kept.");
};

}  // namespace control

// A struct and not an alias, so that it can be declared ahead and used within its own alternatives
// through Box and std::vector. Each type appears once, which std::get_if by type in get_control
// requires. The first alternative makes a default-constructed Control an empty TextBox. A new kind
// also needs handling wherever kinds are told apart.
struct Control : std::variant<control::TextBox, control::Hyperlink, control::Footnote, control::Endnote, control::Line,
                              control::Ellipse, control::EmbeddedChart, control::Rect, control::Polygon,
                              control::Equation, control::Chart, control::Dutmal, control::Compose, control::Arc,
                              control::Curve, control::ConnectLine, control::Group, control::TextArt, control::Bookmark,
                              control::CrossRef, control::Field, control::Memo, control::IndexMark,
                              control::UnknownSummary, control::DateCodeField, control::PathField,
                              control::InlinePageNumber, control::NewNumber, control::PageHiding, control::Unknown> {
    UNION(Control,
          "An inline control: a non-text element within a run, each kind with data of its own. Kinds may be added.");

    // Drawing objects in the box around their points. Points that make no such object throw CoreError. Those of the
    // first two count from the corner of the box afterwards.
    static Control line(ShapePoint start, ShapePoint end);
    static Control connect_line(ShapePoint start, ShapePoint end);
    // Takes the points by value, so a caller that is done with them can move them in. Fewer than 2
    // points throw, as does a side longer than a HwpUnit can hold.
    static Control curve(std::vector<ShapePoint> points);
    static Control polygon(std::vector<ShapePoint> vertices);
};

// Compares exact types, so a const or reference variant of a listed type does not count. With no
// types to compare, the fold gives false.
template <class Kind, class... Kinds>
inline constexpr bool is_one_of = (std::is_same_v<Kind, Kinds> || ...);

/// The control that a run holds if it is of this kind, else null.
template <class Kind>
const Kind* get_control(const RunContent& content) {
    const auto* control = std::get_if<Box<Control>>(&content);
    // The two stars go through the pointer and then the Box to reach the Control. The result
    // points into the run's content and is valid only while that content lives unchanged. Null
    // covers both a run without a control and one with another kind.
    return control ? std::get_if<Kind>(&**control) : nullptr;
}

/// Visits what the runs of one paragraph hold. What a memo is attached to belongs to them and follows the memo.
template <class Visit>
void for_each_content(const std::vector<Run>& runs, const Visit& visit) {
    // The same visitor is passed down by const reference, so its call operator must be const; a
    // mutable lambda does not compile. Paragraphs within tables, notes and boxes are left to the
    // caller.
    for (const Run& run : runs) {
        visit(run.content);
        // Runs holding text, a memo attached to an image, and a table are visited as text, memo,
        // image, table. The recursion also covers a memo within the anchor of another.
        if (const auto* memo = get_control<control::Memo>(run.content)) for_each_content(memo->anchor_runs, visit);
    }
}

}  // namespace quirebox
