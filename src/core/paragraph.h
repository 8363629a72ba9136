// Text: paragraphs, their runs, and the lines that the word processor saved with them.
#pragma once

#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "foundation/values.h"

namespace quirebox {

struct Control;
struct Image;
struct Table;

struct InlineTabAttr {
    RECORD(InlineTabAttr, "One tab with its own attributes.");
    FIELD(HwpUnit, width, required, "Distance to the tab stop.");
    FIELD(std::uint8_t, leader, required,
          "Fill character: 0 none, 1 dot, 2 long dash, 3 dash, 4 underscore; other codes are kept as read.") = 0;
    FIELD(std::uint8_t, tab_type, required,
          "Alignment: 0 left, 1 right, 2 center, 3 decimal; other codes are kept as read.") = 0;
};

struct InlineSegment : std::variant<std::string, InlineTabAttr> {
    UNION(InlineSegment, "One piece of an inline text.",
          {
              {"Plain", "Plain text."},
              {"Tab", "One tab with its own attributes."},
          });
};

struct InlineText {
    RECORD(InlineText, "Text with per-segment attributes.");
    FIELD(std::vector<InlineSegment>, segments, required, "The segments in order.");
};

// In plain text U+000A is a line break, U+0009 a tab, U+00A0 a non-breaking and U+001F a fixed-width space.
struct RunContent : std::variant<std::string, InlineText, Box<Table>, Box<Image>, Box<Control>> {
    UNION(RunContent, "What a run holds.",
          {
              {"Text", "Plain text; the common case."},
              {"InlineText", "Text with per-segment attributes."},
              {"Table", "An inline table."},
              {"Image", "An inline image."},
              {"Control", "An inline control, such as a text box, a note, a shape or a field."},
          });
};

enum class NewNumberKind : std::uint8_t;

struct Run {
    RECORD(Run, "One piece of content with one character shape.");
    FIELD(RunContent, content, required, "What the run holds.");
    FIELD(CharShapeIndex, char_shape_id, required, "Index into the character shapes of the style store.");
    FIELD(SourceIndex, source, kept, "The run in the file.");
    FIELD(std::optional<NewNumberKind>, counted, kept, "What the run's text is the automatic number of.");
};

/// Where a line starts in its paragraph. Objects take no room in `textpos`, so that alone cannot tell.
struct LineStart {
    std::uint32_t run = 0;     ///< index of the run; behind the last, the number of runs
    std::uint32_t offset = 0;  ///< in the text that the run holds or, as a control, shows; in bytes
    auto operator<=>(const LineStart&) const = default;
};

struct LineSeg {
    RECORD(LineSeg, "The saved layout of one line of a paragraph, in HWPUNIT.");
    FIELD(std::uint32_t, textpos, required,
          "Position in the paragraph text where the line starts, in UTF-16 code units.") = 0;
    FIELD(std::int32_t, vertpos, required,
          "Vertical position of the line, relative to its container: the page's body or the table cell.") = 0;
    FIELD(std::int32_t, vertsize, required, "Full height of the line.") = 0;
    FIELD(std::int32_t, textheight, required, "Height of the text part.") = 0;
    FIELD(std::int32_t, baseline, required, "Distance from the top of the line to its baseline.") = 0;
    FIELD(std::int32_t, spacing, required, "Line spacing, the gap to the next line.") = 0;
    FIELD(std::int32_t, horzpos, required, "Horizontal start of the line, relative to the column.") = 0;
    FIELD(std::int32_t, horzsize, required, "Width of the line.") = 0;
    FIELD(std::uint32_t, flags, required, "The line's flag bits, kept as read.") = 0;
    FIELD(std::optional<LineStart>, start, kept, "Where the line starts.");
};

struct LayoutCache {
    RECORD(LayoutCache, "The line layout that the word processor saved with one paragraph.");
    FIELD(std::vector<LineSeg>, lines, required, "The lines, from the first.");
};

struct Paragraph {
    RECORD(Paragraph, "An ordered list of runs that share one paragraph shape.");
    FIELD(std::vector<Run>, runs, required, "The runs in reading order.");
    FIELD(ParaShapeIndex, para_shape_id, required, "Index into the paragraph shapes of the style store.");
    FIELD(bool, column_break, defaulted, "The paragraph starts a new column.") = false;
    FIELD(bool, page_break, defaulted, "The paragraph starts a new page.") = false;
    FIELD(std::optional<std::uint8_t>, heading_level, omitted,
          "Heading level 1 to 7 for table-of-contents participation.");
    FIELD(std::optional<StyleIndex>, style_id, omitted, "The named style; absent means the default style.");
    FIELD(std::optional<LayoutCache>, layout_cache, omitted, "The line layout saved with the paragraph.");
    FIELD(SourceIndex, source, kept, "The paragraph in the file.");
};

/// Whether a run holds text, plain or with attributes.
bool is_text(const RunContent& content);

/// The text of a run, with U+0009 for each tab; none for tables, images and controls.
std::optional<std::string> as_text(const RunContent& content);

/// The texts of all segments or runs joined. What stands in tables and controls is not among them, but for the words
/// that a memo is attached to.
std::string plain_text(const InlineText& text);
std::string plain_text(const Paragraph& paragraph);
std::string plain_text(const std::vector<Paragraph>& paragraphs);  ///< one to a line

}  // namespace quirebox

// A paragraph may hold any of these, so whoever makes one needs them all.
#include "core/control.h"
#include "core/image.h"
#include "core/table.h"

namespace quirebox {

extern template class Box<Control>;
extern template class Box<Image>;
extern template class Box<Table>;

}  // namespace quirebox
