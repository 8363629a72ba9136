/*
 * Decodes a package and sums up what it holds. Each section is counted by several walks of
 * different reach, whose results meet in one SectionDetail; the totals of the report are sums over
 * these details. On the way, the names of click-here fields go straight into the report's list. A
 * summary of the styles is added on request, and the decoder's warnings are passed on in rendered
 * form.
 */
#include "ops/inspect.h"

#include <set>

#include "core/content_counts.h"
#include "core/walk.h"
#include "foundation/text.h"
#include "hwpx/reader/decode.h"
#include "json/engines.h"
#include "ops/error.h"
#include "ops/warning.h"

namespace quirebox::ops {

namespace {

// ---- The report

struct InspectMetadata {
    RECORD(InspectMetadata, "");
    FIELD(std::string, title, required, "");
    FIELD(std::string, author, required, "");
    FIELD(std::string, subject, required, "");
    FIELD(std::string, description, required, "");
    FIELD(std::string, last_saved_by, required, "");
    // The dates may be null, whereas absent texts turn into empty strings in summarise.
    FIELD(std::optional<std::string>, created, nullable, "");
    FIELD(std::optional<std::string>, modified, nullable, "");
    FIELD(std::vector<std::string>, keywords, required, "");
};
EXCHANGE(InspectMetadata);

/// The counts reach differently far. Those named top_level stay with the body's own paragraphs. The next four go
/// wherever paragraphs stand. Those named all or deep leave out master pages, and deep ones captions and groups, too.
struct SectionDetail {
    RECORD(SectionDetail, "");
    FIELD(std::uint64_t, index, required, "") = 0;
    FIELD(std::uint64_t, top_level_paragraphs, required, "") = 0;
    FIELD(std::uint64_t, top_level_tables, required, "") = 0;
    FIELD(std::uint64_t, top_level_images, required, "") = 0;
    FIELD(std::uint64_t, top_level_charts, required, "") = 0;
    FIELD(std::uint64_t, paragraphs, required, "") = 0;
    FIELD(std::uint64_t, tables, required, "") = 0;
    FIELD(std::uint64_t, images, required, "") = 0;
    FIELD(std::uint64_t, charts, required, "") = 0;
    FIELD(bool, has_header, required, "") = false;
    FIELD(bool, has_footer, required, "") = false;
    FIELD(bool, has_page_number, required, "") = false;
    FIELD(std::uint64_t, all_tables, required, "") = 0;
    FIELD(std::uint64_t, all_images, required, "") = 0;
    FIELD(std::uint64_t, all_text_boxes, required, "") = 0;
    FIELD(std::uint64_t, all_lines, required, "") = 0;
    FIELD(std::uint64_t, all_rectangles, required, "") = 0;
    FIELD(std::uint64_t, all_polygons, required, "") = 0;
    FIELD(std::uint64_t, top_level_non_empty_paragraphs, required, "") = 0;
    FIELD(std::uint64_t, deep_paragraphs, required, "") = 0;
    FIELD(std::uint64_t, deep_non_empty_paragraphs, required, "") = 0;
};
EXCHANGE(SectionDetail);

struct FontSummary {
    RECORD(FontSummary, "");
    FIELD(std::uint64_t, id, required, "") = 0;  ///< here and below the place in the style store
    FIELD(std::string, face_name, required, "");
    FIELD(std::string, lang, required, "");
};
EXCHANGE(FontSummary);

struct CharShapeSummary {
    RECORD(CharShapeSummary, "");
    FIELD(std::uint64_t, id, required, "") = 0;
    FIELD(std::uint64_t, font_id, required, "") = 0;
    FIELD(double, size_pt, required, "") = 0;
    FIELD(bool, bold, required, "") = false;
    FIELD(bool, italic, required, "") = false;
    FIELD(std::string, color, required, "");
};
EXCHANGE(CharShapeSummary);

struct ParaShapeSummary {
    RECORD(ParaShapeSummary, "");
    FIELD(std::uint64_t, id, required, "") = 0;
    FIELD(Alignment, alignment, required, "") = Alignment::Left;
    FIELD(std::int32_t, line_spacing, required, "") = 0;
};
EXCHANGE(ParaShapeSummary);

struct StyleSummary {
    RECORD(StyleSummary, "");
    FIELD(std::vector<FontSummary>, fonts, required, "");
    FIELD(std::vector<CharShapeSummary>, char_shapes, required, "");
    FIELD(std::vector<ParaShapeSummary>, para_shapes, required, "");
};
EXCHANGE(StyleSummary);

struct InspectReport {
    RECORD(InspectReport, "");
    FIELD(InspectMetadata, metadata, required, "");
    FIELD(std::uint64_t, sections, required, "") = 0;
    // This and the next three are sums of the section counts of the same names, not of the
    // top_level or all ones.
    FIELD(std::uint64_t, paragraphs, required, "") = 0;
    FIELD(std::uint64_t, tables, required, "") = 0;
    FIELD(std::uint64_t, images, required, "") = 0;
    FIELD(std::uint64_t, charts, required, "") = 0;
    FIELD(std::vector<std::string>, fields, required, "");
    FIELD(std::vector<SectionDetail>, section_details, required, "");
    // Left out of the JSON altogether unless the caller asked for styles.
    FIELD(std::optional<StyleSummary>, styles, omitted, "");
    FIELD(std::vector<WarningRecord>, warnings, required, "");
};
EXCHANGE(InspectReport);

// ---- Counts

std::uint64_t count_texts(const std::vector<Paragraph>& paragraphs, SectionDetail& detail);

/// Whether people see text in a run, those of its cells, notes and boxes included.
bool count_texts(const RunContent& content, SectionDetail& detail) {
    // Blanks alone do not count as text, and content that has no text of its own starts out as
    // false.
    bool shows = !trimmed(as_text(content).value_or("")).empty();
    // The nested list is counted even if text was already found, because the call also adds to the
    // deep counts. Stopping at the first hit would make them too small.
    const auto enter = [&](const std::vector<Paragraph>& paragraphs) { shows |= count_texts(paragraphs, detail) > 0; };
    if (const auto* table = std::get_if<Box<Table>>(&content))
        for (const TableRow& row : (*table)->rows)
            for (const TableCell& cell : row.cells) enter(cell.paragraphs);
    if (const auto* control = std::get_if<Box<Control>>(&content))
        std::visit(
            [&]<class Kind>(const Kind& kind) {
                // Takes in whichever control kinds have a paragraphs member, so a new kind with
                // such a member is entered without a change here. A memo keeps its paragraphs
                // under another name and needs the line below.
                if constexpr (requires { kind.paragraphs; }) enter(kind.paragraphs);
                if constexpr (std::is_same_v<Kind, control::Memo>) enter(kind.content);
                // A link is judged by its own text: one that consists of blanks does not show.
                if constexpr (std::is_same_v<Kind, control::Hyperlink>) shows = !trimmed(kind.text).empty();
            },
            **control);
    return shows;
}

/// Adds to the deep counts. Returns how many paragraphs of the list itself show text.
std::uint64_t count_texts(const std::vector<Paragraph>& paragraphs, SectionDetail& detail) {
    // Calls itself through the run contents, so nested paragraphs count once for themselves and
    // may also make their parent non-empty. Take one body paragraph holding a table of two cells,
    // with one paragraph each, "A" and an empty one. The cells add 2 paragraphs, 1 of them
    // non-empty, and the body adds 1 and 1. The deep counts become 3 and 2, while the call for the
    // body returns 1.
    std::uint64_t non_empty = 0;
    for (const Paragraph& paragraph : paragraphs) {
        bool shows = false;
        for_each_content(paragraph.runs, [&](const RunContent& content) { shows |= count_texts(content, detail); });
        // Adds 1 or 0, however many runs of the paragraph show text.
        non_empty += shows;
    }
    detail.deep_paragraphs += paragraphs.size();
    detail.deep_non_empty_paragraphs += non_empty;
    return non_empty;
}

SectionDetail inspect_section(const Section& section, std::size_t index, std::vector<std::string>& fields) {
    // The first gets just the body's own paragraphs, the second every paragraph that the walk over
    // the section reaches.
    ContentCounts top, all;
    for (const Paragraph& paragraph : section.paragraphs) top.add(paragraph);
    for_each_paragraph(section, [&](const Paragraph& paragraph) {
        all.add(paragraph);
        for_each_content(paragraph.runs, [&](const RunContent& content) {
            const auto* field = get_control<control::Field>(content);
            // Fields without a name are passed over. A name that occurs twice is listed twice, in
            // the order of the walk.
            if (field && field->field_type == FieldType::ClickHere && field->name) fields.push_back(*field->name);
        });
    });
    const ShapeCounters objects = count_objects(section);
    SectionDetail detail{
        .index = index,
        .top_level_paragraphs = top.paragraphs,
        .top_level_tables = top.tables,
        .top_level_images = top.images,
        .top_level_charts = top.charts,
        .paragraphs = all.paragraphs,
        .tables = all.tables,
        .images = all.images,
        .charts = all.charts,
        .has_header = !section.headers.empty(),
        .has_footer = !section.footers.empty(),
        .has_page_number = section.page_number.has_value(),
        .all_tables = objects.tables,
        .all_images = objects.images,
        .all_text_boxes = objects.text_boxes,
        .all_lines = objects.lines,
        .all_rectangles = objects.rectangles,
        .all_polygons = objects.polygons,
    };
    // The call does two things: it adds to the deep counts inside detail, which start at zero, and
    // returns the number for the body itself.
    detail.top_level_non_empty_paragraphs = count_texts(section.paragraphs, detail);
    // Headers and footers add to the deep counts only, so what the calls return is dropped.
    for (const HeaderFooter& header : section.headers) count_texts(header.paragraphs, detail);
    for (const HeaderFooter& footer : section.footers) count_texts(footer.paragraphs, detail);
    return detail;
}

// ---- Metadata and styles

InspectMetadata summarise(const Metadata& metadata) {
    // Absent texts become empty strings. The dates are handed on as they are, so an absent one can
    // still be told from an empty one.
    return {
        .title = metadata.title.value_or(""),
        .author = metadata.author.value_or(""),
        .subject = metadata.subject.value_or(""),
        .description = metadata.description.value_or(""),
        .last_saved_by = metadata.last_saved_by.value_or(""),
        .created = metadata.created,
        .modified = metadata.modified,
        .keywords = metadata.keywords,
    };
}

StyleSummary summarise(const HwpxStyleStore& store) {
    StyleSummary summary;
    // Holds views into the store's own strings, which stay valid because the store is neither
    // changed nor freed during the call.
    std::set<std::pair<std::string_view, std::string_view>> seen;
    for (std::size_t i = 0; i < store.fonts.size(); ++i) {
        const HwpxFont& font = store.fonts[i];
        // The first of several fonts with the same face and language is kept, under its place in
        // the store. The ids can therefore have gaps: A, A, B in one language give 0 and 2.
        if (seen.emplace(font.face_name, font.lang).second) summary.fonts.push_back({i, font.face_name, font.lang});
    }
    // No shape is skipped, so the size of the list before each addition equals the shape's place
    // in the store. A filter here would break that. Of the font references, only the hangul one is
    // reported.
    for (const HwpxCharShape& shape : store.char_shapes)
        summary.char_shapes.push_back({summary.char_shapes.size(), shape.font_ref.hangul, shape.height.to_pt(),
                                       shape.bold, shape.italic, shape.text_color.lower_hex()});
    // Numbered in the same way, and bound to the same condition.
    for (const HwpxParaShape& shape : store.para_shapes)
        summary.para_shapes.push_back({summary.para_shapes.size(), shape.alignment, shape.line_spacing});
    return summary;
}

}  // namespace

Json inspect(Bytes data, bool styles) {
    const HwpxDecoded decoded = decoding([&] { return decode_hwpx(data); });
    InspectReport report{
        .metadata = summarise(decoded.document.metadata),
        .sections = decoded.document.sections.size(),
        .warnings = render_warnings(decoded.warnings),
    };
    for (const Section& section : decoded.document.sections) {
        // The number of details so far serves as the section's index, which holds because each
        // round adds exactly one, at its end.
        const SectionDetail detail = inspect_section(section, report.section_details.size(), report.fields);
        // Nested paragraphs are included, since these counts come from the walk over the whole
        // section.
        report.paragraphs += detail.paragraphs;
        report.tables += detail.tables;
        report.images += detail.images;
        report.charts += detail.charts;
        report.section_details.push_back(detail);
    }
    if (styles) report.styles = summarise(decoded.style_store);
    return to_json(report);
}

}  // namespace quirebox::ops
