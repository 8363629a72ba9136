/*
 * Answers one question about a decoded document: the paragraphs of a section, the cells of a table
 * or the fields of a given name. The arguments are checked before the bytes are decoded, then one
 * of three readers fills its part of the report and the other two parts stay empty. Sections and
 * tables share the code that lists what a paragraph holds besides text. Table ordinals come from
 * one numbering of the whole document, so an ordinal found in a section can be passed back to read
 * that table.
 */
#include "ops/read.h"

#include <utility>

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

ENUMERATION_AS(ContentKind, (Table, Image, Control), (table, image, control));
ENUMERATION_AS(ParagraphKind, (Body, Heading, List), (body, heading, list));

/// What a paragraph or cell holds besides text.
struct ContainedItem {
    RECORD(ContainedItem, "");
    FIELD(ContentKind, type, required, "") = ContentKind::Image;
    FIELD(std::optional<std::uint64_t>, ordinal, omitted, "");  ///< of a table
    FIELD(std::optional<std::string>, control, omitted, "");    ///< the kind of control
};
EXCHANGE(ContainedItem);

// `kind` decides which of the optional fields are set: none for body text, `level` for a heading,
// and `numbered`, `level` and `checked` for a list.
struct ReadParagraph {
    RECORD(ReadParagraph, "");
    FIELD(ParagraphAt, at, required, "");
    FIELD(ParagraphKind, kind, required, "") = ParagraphKind::Body;
    FIELD(std::optional<bool>, numbered, omitted, "");                ///< of a list
    FIELD(std::optional<std::uint8_t>, level, omitted, "");           ///< of a list or heading
    FIELD(std::optional<std::optional<bool>>, checked, omitted, "");  ///< of a list; null where nothing can be checked
    FIELD(std::string, text, required, "");
    FIELD(std::vector<ContainedItem>, contains, omitted, "");
};
EXCHANGE(ReadParagraph);

// Both ends are indexes from 0 within the section, and the paragraphs between them follow in
// order.
struct SectionRead {
    RECORD(SectionRead, "");
    FIELD(std::uint64_t, section, required, "") = 0;
    FIELD(std::uint64_t, from, required, "") = 0;
    FIELD(std::uint64_t, to, required, "") = 0;  ///< the last one
    FIELD(std::vector<ReadParagraph>, paragraphs, required, "");
};
EXCHANGE(SectionRead);

// `row` and `col` are places in the derived grid, so `col` can differ from the cell's position in
// its row when a merged cell reaches in from above or from the left.
struct ReadCell {
    RECORD(ReadCell, "");
    FIELD(std::uint32_t, row, required, "") = 0;
    FIELD(std::uint32_t, col, required, "") = 0;
    FIELD(std::uint32_t, row_span, required, "") = 1;
    FIELD(std::uint32_t, col_span, required, "") = 1;
    FIELD(std::string, text, required, "");
    FIELD(std::vector<ContainedItem>, contains, omitted, "");
};
EXCHANGE(ReadCell);

struct TableRead {
    RECORD(TableRead, "");
    FIELD(std::uint64_t, ordinal, required, "") = 0;
    FIELD(ParagraphAt, at, required, "");
    FIELD(std::uint64_t, rows, required, "") = 0;
    FIELD(std::uint64_t, cols, required, "") = 0;
    FIELD(std::vector<ReadCell>, cells, required, "");
};
EXCHANGE(TableRead);

// A successful read sets one of the first three, the one that matches the argument given.
struct ReadReport {
    RECORD(ReadReport, "");
    FIELD(std::optional<SectionRead>, paragraphs, nullable, "");
    FIELD(std::optional<TableRead>, table, nullable, "");
    FIELD(std::optional<std::vector<FieldRecord>>, fields, nullable, "");
    FIELD(std::vector<WarningRecord>, warnings, required, "");
};
EXCHANGE(ReadReport);

// Being [[noreturn]], it can end a handler in a function that has to return a value, as
// derive_grid does.
[[noreturn]] void fail(ErrorCode code, std::string_view message, const std::vector<std::string>& values) {
    throw OpsError(code, fill_message(message, values));
}

// ---- What paragraphs hold

/// "TextBox" is "text_box".
std::string kind_of(const Control& control) {
    std::string kind;
    // The table of alternatives is indexed by the variant's own index, so the name belongs to the
    // type held now.
    for (const char letter : describe::alternatives<Control>[control.index()].name) {
        // `kind` is still empty at the first letter, so "TextBox" becomes "Text_Box" here and not
        // "_Text_Box". The letters are lowered after the loop.
        if (letter >= 'A' && letter <= 'Z' && !kind.empty()) kind += '_';
        kind += letter;
    }
    return lower_case(kind);
}

// Appends to `contents` in the order of the runs. Tables are looked up by address, so `numbers`
// must be made from the same document object that the paragraph belongs to, not from a copy.
void contained_items(const Paragraph& paragraph, const TableNumbers& numbers, std::vector<ContainedItem>& contents) {
    for_each_content(paragraph.runs, [&](const RunContent& content) {
        if (const auto* table = std::get_if<Box<Table>>(&content))
            contents.push_back({ContentKind::Table, numbers.at(&**table)});
        if (std::holds_alternative<Box<Image>>(content)) contents.push_back({ContentKind::Image});
        if (const auto* control = std::get_if<Box<Control>>(&content))
            contents.push_back({ContentKind::Control, {}, kind_of(**control)});
    });
}

// ---- Sections

struct ParagraphRange {
    // Both are included. Parsing leaves their order and the upper bound unchecked; read_section
    // refuses a bad range once it knows the paragraph count.
    std::uint64_t from, to;
};

/// "3..5", or "4" alone.
ParagraphRange parse_paras(std::string_view text) {
    // Without dots, substr(0, npos) takes the whole text and `to` repeats `from`: "4" gives 4 and
    // 4, "3..5" gives 3 and 5. An end left out, as in "3..", is an error and not an open range.
    const auto dots = text.find("..");
    const auto from = read_number<std::uint64_t>(trimmed(text.substr(0, dots)));
    const auto to = dots == text.npos ? from : read_number<std::uint64_t>(trimmed(text.substr(dots + 2)));
    if (!from || !to)
        throw invalid_input("Cannot parse paras " + std::string(text) + ": use \"A..B\" (inclusive) or a single \"N\"",
                            ErrorCode::READ_PARAS_INVALID);
    return {*from, *to};
}

// Without a list class the paragraph keeps its default kind, Body. A heading returns early, so
// that the fields meant for lists stay unset.
void set_kind(ReadParagraph& read, const std::optional<ListClass>& found) {
    if (!found) return;
    read.level = found->level;
    if (found->kind == ListClass::Heading) {
        read.kind = ParagraphKind::Heading;
        return;
    }
    read.kind = ParagraphKind::List;
    read.numbered = found->kind == ListClass::Numbered;
    // Sets the outer optional for list paragraphs, which tells a list item that cannot be checked
    // from a paragraph that is no list.
    read.checked = found->checked;
}

SectionRead read_section(const HwpxDecoded& decoded, std::uint64_t index, const std::optional<ParagraphRange>& wanted) {
    const auto& sections = decoded.document.sections;
    if (index >= sections.size())
        fail(ErrorCode::READ_SECTION_OUT_OF_RANGE, "section {} out of range (document has {} section(s))",
             {std::to_string(index), std::to_string(sections.size())});
    const std::vector<Paragraph>& paragraphs = sections[index].paragraphs;
    const std::uint64_t count = paragraphs.size();
    // Without a wish the range is the whole section. `count ? count - 1 : 0` avoids wrapping
    // around at zero; an empty section then gets 0..0, which the next check refuses because 0 >=
    // 0.
    const auto [from, to] = wanted.value_or(ParagraphRange{0, count ? count - 1 : 0});
    // The rest relies on this check: `from <= to` keeps the size passed to reserve from wrapping,
    // and `to < count` keeps the indexes in bounds and lets the `i <= to` loop end.
    if (from > to || to >= count)
        fail(ErrorCode::READ_PARA_RANGE_INVALID, "paragraph range {}..={} invalid for section {} ({} paragraph(s))",
             {std::to_string(from), std::to_string(to), std::to_string(index), std::to_string(count)});

    // Numbers the tables of the whole document and not just of this section. If two tables stand
    // in earlier sections, the first one here has ordinal 2.
    const TableNumbers numbers = number_tables(collect_tables(decoded.document));
    const StoreLookup styles(decoded.style_store);
    SectionRead read{index, from, to};
    read.paragraphs.reserve(to - from + 1);
    for (std::uint64_t i = from; i <= to; ++i) {
        ReadParagraph& paragraph = read.paragraphs.emplace_back();
        paragraph.at = {index, i};
        set_kind(paragraph, classify_list_paragraph(paragraphs[i], styles));
        paragraph.text = plain_text(paragraphs[i]);
        contained_items(paragraphs[i], numbers, paragraph.contains);
    }
    return read;
}

// ---- Tables

TableGrid derive_grid(const TableEntry& entry) try {
    // The handler covers this call alone. A grid that cannot be derived becomes an error that
    // names the table's ordinal.
    return build_table_grid(*entry.table);
} catch (const TableGridError& error) {
    fail(ErrorCode::TABLE_GRID_INVALID, "table {} grid underivable: {}", {std::to_string(entry.ordinal), error.what()});
}

TableRead read_table(const Document& document, std::uint64_t ordinal) {
    // Kept in a local because `entry` refers into it until the end, and because the numbering
    // below is made from the same list.
    const std::vector<TableEntry> tables = collect_tables(document);
    if (ordinal >= tables.size())
        fail(ErrorCode::READ_TABLE_OUT_OF_RANGE, "table {} out of range (document has {} table(s))",
             {std::to_string(ordinal), std::to_string(tables.size())});
    const TableEntry& entry = tables[ordinal];
    const TableGrid grid = derive_grid(entry);
    const TableNumbers numbers = number_tables(tables);

    // The size comes from the grid and not from the stored rows, so that it fits the anchors
    // listed below.
    TableRead read{ordinal, place_of(entry), grid.rows, grid.cols};
    read.cells.reserve(grid.anchors.size());
    for (const GridAnchor& anchor : grid.anchors) {
        ReadCell& cell = read.cells.emplace_back(ReadCell{anchor.row, anchor.col, anchor.row_span, anchor.col_span});
        // The anchor's `cell_index` counts the cells stored in the row, while `col` counts grid
        // columns. With a merged cell reaching into column 0 from above, the row's first stored
        // cell has index 0 but column 1; using `col` here would pick the wrong cell.
        const auto& paragraphs = entry.table->rows[anchor.row].cells[anchor.cell_index].paragraphs;
        cell.text = plain_text(paragraphs);
        // The contents of the cell's paragraphs run together into one list, without telling which
        // paragraph held which item.
        for (const Paragraph& paragraph : paragraphs) contained_items(paragraph, numbers, cell.contains);
    }
    return read;
}

// ---- Fields

std::vector<FieldRecord> read_field(const Document& document, std::string_view name) {
    std::vector<FieldRecord> found;
    // The names that did not match, gathered during the same pass for the error message. A name
    // used twice is listed twice.
    std::string others;
    for (FieldRecord& field : collect_fields(document)) {
        // Fields without a name can neither match nor be offered as a choice.
        if (!field.name) continue;
        // Names are compared exactly. Several fields may share one, so the search goes on after a
        // match and returns them in document order.
        if (*field.name == name) found.push_back(std::move(field));
        else others.append(others.empty() ? "" : ", ").append(quoted(*field.name));
    }
    if (found.empty())
        fail(ErrorCode::READ_FIELD_NOT_FOUND, "no field named {} (available: [{}])", {quoted(name), others});
    return found;
}

}  // namespace

Json read(Bytes data, std::optional<std::uint64_t> section, std::optional<std::string_view> paras,
          std::optional<std::uint64_t> table, std::optional<std::string_view> field) {
    // Adds the three flags as numbers: none gives 0 and two give 2, and both are refused.
    if (section.has_value() + table.has_value() + field.has_value() != 1)
        throw invalid_input("Pass exactly one of section, table, field", ErrorCode::READ_TARGET_REQUIRED);
    if (paras && !section) throw invalid_input("paras requires section", ErrorCode::READ_PARAS_WITHOUT_SECTION);
    std::optional<ParagraphRange> range;
    // Parsed before decoding, so a malformed range fails without the cost of reading the package.
    if (paras) range = parse_paras(*paras);

    constexpr Step<HwpxError> opening{ErrorCode::DECODE_FAILED, "codec: {}"};
    const HwpxDecoded decoded = opening([&] { return decode_hwpx(data); });
    ReadReport report{.warnings = render_warnings(decoded.warnings)};
    // Copied into a ParagraphRange only if `paras` was given; an empty `range` asks for the whole
    // section.
    if (section) report.paragraphs = read_section(decoded, *section, range);
    if (table) report.table = read_table(decoded.document, *table);
    if (field) report.fields = read_field(decoded.document, *field);
    return to_json(report);
}

}  // namespace quirebox::ops
