// Sections: paragraphs with their pages, headers, footers and numbering.
#pragma once

#include <array>

#include "core/page.h"
#include "core/paragraph.h"

namespace quirebox {

// The type does not tell a header from a footer; that depends on which list of the Section holds
// it.
struct HeaderFooter {
    RECORD(HeaderFooter, "A header or footer region.");
    FIELD(std::vector<Paragraph>, paragraphs, required, "Content of the header or footer.");
    FIELD(ApplyPageType, apply_page_type, required, "Which pages it applies to.") = ApplyPageType::Both;
    FIELD(VerticalAlign, vert_align, defaulted,
          "Vertical alignment of the content inside its band.") = VerticalAlign::Top;
    FIELD(HwpUnit, text_width, omitted, "Width of the text; 0 means that the page layout decides.");
    FIELD(HwpUnit, text_height, omitted, "Height of the text; 0 means that the page layout decides.");
    // Optional because 0 is a valid index: absent and "the first paragraph" must stay apart.
    FIELD(std::optional<std::uint32_t>, body_paragraph, kept,
          "Index of the body paragraph that held it; it applies from that page on.");
};

struct MasterPage {
    RECORD(MasterPage, "A background page behind the body.");
    FIELD(ApplyPageType, apply_page_type, required, "Which pages the master page applies to.") = ApplyPageType::Both;
    FIELD(std::vector<Paragraph>, paragraphs, required, "Content of the master page.");
};

// A new value has the position None, so a PageNumber being there does not yet mean that a number
// shows.
struct PageNumber {
    RECORD(PageNumber, "Page-number display of a section.");
    FIELD(PageNumberPosition, position, required, "Where the number is shown.") = PageNumberPosition::None;
    FIELD(NumberFormatType, number_format, required, "How the number is written.") = NumberFormatType::Digit;
    FIELD(std::string, decoration, required, "Characters placed around the number; empty means none.");
    FIELD(std::optional<std::uint32_t>, body_paragraph, kept,
          "Index of the body paragraph that held it; it applies from that page on.");
};

// The descriptions belong to the names by their order, so a new name needs its text at the same
// place in the list.
ENUMERATION(PageStartsOn, (Both, Even, Odd), "On which pages a section may start.",
            {
                "Start on any page.",
                "Start on an even page.",
                "Start on an odd page.",
            });

// A new value has 1 everywhere, which says the same as an absent begin_num in Section.
struct BeginNum {
    RECORD(BeginNum, "Starting numbers of the automatic numberings.");
    // After a section that ends on page 12, a 0 here goes on with 13, while the default of 1
    // starts over. Continuing must therefore be set explicitly.
    FIELD(std::uint32_t, page, defaulted,
          "Starting page number; 0 in a section means that numbering continues from the previous one.") = 1;
    FIELD(std::uint32_t, footnote, defaulted, "Starting footnote number.") = 1;
    FIELD(std::uint32_t, endnote, defaulted, "Starting endnote number.") = 1;
    FIELD(std::uint32_t, pic, defaulted, "Starting picture number.") = 1;
    FIELD(std::uint32_t, tbl, defaulted, "Starting table number.") = 1;
    FIELD(std::uint32_t, equation, defaulted, "Starting equation number.") = 1;
    FIELD(PageStartsOn, page_starts_on, omitted, "Page parity on which the section starts.") = PageStartsOn::Both;
};

// A new value hides nothing, so it says the same as an absent one in Section.
struct Visibility {
    RECORD(Visibility, "What a section shows and what it hides on its first page.");
    FIELD(bool, hide_first_header, defaulted, "Hide the header on the first page.") = false;
    FIELD(bool, hide_first_footer, defaulted, "Hide the footer on the first page.") = false;
    FIELD(bool, hide_first_master_page, defaulted, "Hide the master page on the first page.") = false;
    FIELD(bool, hide_first_page_num, defaulted, "Hide the page number on the first page.") = false;
    FIELD(bool, hide_first_empty_line, defaulted, "Hide an empty line on the first page.") = false;
    // The flags above take something away when set; this one adds something.
    FIELD(bool, show_line_number, defaulted, "Show line numbers in the section.") = false;
    FIELD(ShowMode, border, defaulted, "On which pages the border shows.") = ShowMode::ShowAll;
    FIELD(ShowMode, fill, defaulted, "On which pages the fill shows.") = ShowMode::ShowAll;
};

// As count_by starts at 0, a new value shows no numbers, just like an absent one in Section.
struct LineNumberShape {
    RECORD(LineNumberShape, "Line numbering of a section.");
    // A plain number rather than an enumeration, so the type also admits values above 2.
    FIELD(std::uint8_t, restart_type, defaulted,
          "0 continuous, 1 restart on every page, 2 restart in every section.") = 0;
    // With 5, every fifth line gets a number.
    FIELD(std::uint16_t, count_by, defaulted, "Show a number every N lines; 0 means none.") = 0;
    FIELD(HwpUnit, distance, defaulted, "Distance from the text to the line number.");
    FIELD(std::uint32_t, start_number, defaulted, "First line number.") = 0;
};

using PageOffsets = std::array<HwpUnit, 4>;

// The kinds of page, border and area are plain strings here, so the compiler does not notice a
// misspelt or lower-case value.
struct PageBorderFillEntry {
    RECORD(PageBorderFillEntry, "Border and fill of a section's pages.");
    FIELD(std::string, apply_type, required, "Which pages the entry applies to: BOTH, EVEN or ODD.") = "BOTH";
    // Take 1 off before using it as an index that starts at 0.
    FIELD(std::uint32_t, border_fill_id, defaulted, "Border/fill definition of the style store, counted from 1.") = 1;
    FIELD(std::string, text_border, defaulted,
          "Whether the border is measured from the text or from the paper.") = "PAPER";
    FIELD(bool, header_inside, defaulted, "Whether the header lies inside the border.") = false;
    FIELD(bool, footer_inside, defaulted, "Whether the footer lies inside the border.") = false;
    FIELD(std::string, fill_area, defaulted, "Fill area: PAPER or PAGE.") = "PAPER";
    // The order differs from the usual left, top, right, bottom. 1417 units of 7200 to the inch
    // are 5 mm.
    FIELD(PageOffsets, offset, defaulted,
          "Offsets from the page edge: left, right, top, bottom.") = {{{1417}, {1417}, {1417}, {1417}}};
};

/// The line between text and notes, and the gaps around it. A new value is the usual one of footnotes.
struct NoteLayout {
    /// 0 is no line, -1 is 5 cm, -2 is 2 cm, -3 a third of the column and -4 all of it. No line is longer than that.
    std::int32_t line_length = -1;
    BorderLineType line_type = BorderLineType::Solid;
    HwpUnit line_width = 34;  ///< 0.12 mm
    Color line_color;
    // About 3 mm, 2 mm and 1 mm.
    HwpUnit above_line = 850, below_line = 567, between_notes = 283;
    // Compares all members, so a new one is included without further work.
    bool operator==(const NoteLayout&) const = default;
};
// The length is about 52 m, more than a column holds, and since no line is longer than its column,
// it spans all of it. Members not named here keep the values of footnotes, such as the 850 above
// the line.
inline constexpr NoteLayout usual_endnote_layout{.line_length = 14692344, .between_notes = 0};

struct Section {
    RECORD(Section, "A document section: paragraphs + page geometry.");
    // The body_paragraph of headers, footers and the page number is an index into this list.
    // Inserting a paragraph at 3 therefore means adding 1 to each such index from 3 on.
    FIELD(std::vector<Paragraph>, paragraphs, required, "Body paragraphs in order.");
    FIELD(PageSettings, page_settings, required, "Page size, margins, gutter and orientation.");
    // The number in a path such as "header[1]" is the position in this list, not a page.
    FIELD(std::vector<HeaderFooter>, headers, omitted, "Headers, told apart by the pages they apply to.");
    FIELD(std::vector<HeaderFooter>, footers, omitted, "Footers, told apart by the pages they apply to.");
    FIELD(std::optional<PageNumber>, page_number, omitted, "Page-number display.");
    FIELD(std::optional<ColumnSettings>, column_settings, omitted, "Multi-column layout; absent means one column.");
    FIELD(std::optional<Visibility>, visibility, omitted, "What is hidden; absent means that everything shows.");
    FIELD(std::optional<LineNumberShape>, line_number_shape, omitted, "Line numbering; absent means none.");
    // Absent and empty differ: absent stands for the default entries, while an empty list has no
    // entry at all.
    FIELD(std::optional<std::vector<PageBorderFillEntry>>, page_border_fills, omitted,
          "Page borders and fills; absent means the default entry for both, even and odd pages.");
    FIELD(std::optional<std::vector<MasterPage>>, master_pages, omitted, "Background pages.");
    FIELD(std::optional<BeginNum>, begin_num, omitted, "Starting numbers; absent means that all start at 1.");
    FIELD(TextDirection, text_direction, defaulted, "Writing direction.") = TextDirection::Horizontal;
    // column_settings holds one layout at most. A body that goes from one column to two and back
    // has three entries here.
    FIELD(std::vector<ColumnSettings>, column_changes, kept,
          "All column settings of the body in order, those with a single column included.");
    FIELD(std::uint32_t, outline_numbering, kept, "The numbering definition that heads the outline levels.") = 1;
    FIELD(NoteLayout, footnote_layout, kept, "How footnotes are set off from the text.");
    // Needs its own initial value, as a new NoteLayout is that of footnotes.
    FIELD(NoteLayout, endnote_layout, kept, "How endnotes are set off from the text.") = usual_endnote_layout;
};

}  // namespace quirebox
