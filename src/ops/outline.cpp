/*
 * Decodes a package and lists what stands where: headings, tables, fields and bookmarks, with
 * counts for each section. A first pass over the sections goes through the body paragraphs, finds
 * headings and bookmarks, and adds one entry per section. A second pass over the collected tables
 * describes each and counts it in its section's entry, so it relies on the first being complete.
 * Fields come ready-made from collect_fields.
 */
#include "ops/outline.h"

#include <algorithm>
#include <set>

#include "core/content_counts.h"
#include "core/field_list.h"
#include "core/paragraph_at.h"
#include "core/table_grid.h"
#include "foundation/text.h"
#include "hwpx/reader/decode.h"
#include "hwpx/style_lookup.h"
#include "json/engines.h"
#include "ops/error.h"
#include "ops/warning.h"

namespace quirebox::ops {

namespace {

// ---- The report

struct OutlineSection {
    RECORD(OutlineSection, "");
    FIELD(std::uint64_t, section, required, "") = 0;
    FIELD(std::uint64_t, paragraphs, required, "") = 0;  ///< of the body itself, like images and charts
    FIELD(std::uint64_t, tables, required, "") = 0;      ///< also those within others
    FIELD(std::uint64_t, images, required, "") = 0;
    FIELD(std::uint64_t, charts, required, "") = 0;
};
EXCHANGE(OutlineSection);

ENUMERATION_AS(HeadingSource, (Outline, Style), (outline, style));

struct OutlineHeading {
    RECORD(OutlineHeading, "");
    FIELD(std::string, text, required, "");
    FIELD(std::uint8_t, level, required, "") = 1;
    FIELD(HeadingSource, source, required, "") = HeadingSource::Outline;  ///< what made it a heading
    FIELD(ParagraphAt, at, required, "");
};
EXCHANGE(OutlineHeading);

struct OutlineTable {
    RECORD(OutlineTable, "");
    FIELD(std::uint64_t, ordinal, required, "") = 0;
    FIELD(ParagraphAt, at, required, "");
    // Rows and columns stay null, and addressable false, when no grid can be built from the table.
    FIELD(std::optional<std::uint64_t>, rows, nullable, "");
    FIELD(std::optional<std::uint64_t>, cols, nullable, "");
    FIELD(bool, addressable, required, "") = false;  ///< whether its cells can be named by row and column
    FIELD(std::optional<std::string>, caption, nullable, "");
};
EXCHANGE(OutlineTable);

struct OutlineBookmark {
    RECORD(OutlineBookmark, "");
    FIELD(std::string, name, required, "");
    FIELD(ParagraphAt, at, required, "");
};
EXCHANGE(OutlineBookmark);

struct DocumentOutline {
    RECORD(DocumentOutline, "");
    FIELD(std::optional<std::string>, title, nullable, "");
    FIELD(std::vector<OutlineSection>, sections, required, "");
    FIELD(std::vector<OutlineHeading>, headings, required, "");
    FIELD(std::vector<OutlineTable>, tables, required, "");
    FIELD(std::vector<FieldRecord>, fields, required, "");
    FIELD(std::vector<OutlineBookmark>, bookmarks, required, "");
};
EXCHANGE(DocumentOutline);

struct OutlineReport {
    RECORD(OutlineReport, "");
    FIELD(DocumentOutline, outline, required, "");
    FIELD(std::vector<WarningRecord>, warnings, required, "");
};
EXCHANGE(OutlineReport);

// ---- What stands where

void list_heading(const Paragraph& paragraph, ParagraphAt at, const StyleLookup& styles,
                  std::vector<OutlineHeading>& headings) {
    const auto found = classify_list_paragraph(paragraph, styles);
    // Other kinds of list paragraph are not headings, and paragraphs that are no list at all give
    // nothing to look at.
    if (!found || found->kind != ListClass::Heading) return;
    std::string text(trimmed(plain_text(paragraph)));
    // A heading without visible text is not listed.
    if (text.empty()) return;
    // Keeps a heading on one line: a break between "Part 1" and "Scope" gives "Part 1 Scope".
    std::ranges::replace(text, '\n', ' ');
    headings.push_back(
        {std::move(text), found->level, found->from_style ? HeadingSource::Style : HeadingSource::Outline, at});
}

std::optional<std::string> caption_text(const Table& table) {
    if (!table.caption) return {};
    std::string text;
    // The blank keeps the paragraphs apart: "Table 1" and "Sales" become "Table 1 Sales ", and
    // trimming takes off the last blank.
    for (const Paragraph& paragraph : table.caption->paragraphs) text.append(plain_text(paragraph)).append(" ");
    const std::string_view seen = trimmed(text);
    // A caption of nothing but blanks is reported like a missing one.
    if (seen.empty()) return {};
    return std::string(seen);
}

OutlineTable describe_table(const TableEntry& entry) {
    OutlineTable table{.ordinal = entry.ordinal, .at = place_of(entry), .caption = caption_text(*entry.table)};
    try {
        // Throws before any of the three values is set, so a table that fails keeps its defaults
        // throughout.
        const TableGrid grid = build_table_grid(*entry.table);
        table.rows = grid.rows;
        table.cols = grid.cols;
        table.addressable = true;
    } catch (const TableGridError&) {
        // Listed all the same: it can be read, though not by rows and columns.
    }
    return table;
}

DocumentOutline outline_headings(const Document& document, const StyleLookup& styles) {
    DocumentOutline outline{.title = document.metadata.title, .fields = collect_fields(document)};
    // Stands outside the loop over the sections, so a bookmark name is listed once for the whole
    // document, at its first place. The views point into the document, which outlives the set.
    std::set<std::string_view> names;
    for (const Section& section : document.sections) {
        // Equals the section's position because each round adds one entry at its end.
        const std::uint64_t index = outline.sections.size();
        ContentCounts counts;
        for (const Paragraph& paragraph : section.paragraphs) {
            // Taken before the paragraph is counted, so the first one has index 0. With the two
            // lines swapped, every place would be one too high.
            const ParagraphAt at{index, counts.paragraphs};
            counts.add(paragraph);
            list_heading(paragraph, at, styles, outline.headings);
            for_each_content(paragraph.runs, [&](const RunContent& content) {
                const auto* bookmark = get_control<control::Bookmark>(content);
                if (bookmark && names.insert(bookmark->name).second) outline.bookmarks.push_back({bookmark->name, at});
            });
        }
        // The zero stands for the tables, which the loop below counts.
        outline.sections.push_back({index, counts.paragraphs, 0, counts.images, counts.charts});
    }
    // Needs the entries of all sections, since each table is counted in the one that its section
    // number points to.
    for (const TableEntry& entry : collect_tables(document)) {
        outline.tables.push_back(describe_table(entry));
        ++outline.sections[entry.section].tables;
    }
    return outline;
}

}  // namespace

Json outline(Bytes data) {
    const HwpxDecoded decoded = decoding([&] { return decode_hwpx(data); });
    // The lookup is a temporary that lives until the whole statement ends, long enough for
    // outline_headings, whose result keeps no reference to it.
    return to_json(OutlineReport{outline_headings(decoded.document, StoreLookup(decoded.style_store)),
                                 render_warnings(decoded.warnings)});
}

}  // namespace quirebox::ops
