/*
 * Compares two documents and sorts their differences into field values, cell texts, paragraphs and
 * counts, with a raw list for what fits none of these. It works by elimination: a change that has
 * been reported in a fine step is blanked in both documents, so that the coarser comparison after
 * it sees only what is left. The order of the steps therefore matters: fields first, then
 * paragraph by paragraph, tables before the raw comparison. The documents are taken by value
 * because they are changed on the way.
 */
#include "core/semantic_diff.h"

#include <algorithm>
#include <map>
#include <span>
#include <utility>

#include "core/table_grid.h"
#include "core/table_list.h"
#include "core/walk.h"
#include "foundation/text.h"
#include "json/engines.h"

namespace quirebox {

EXCHANGE(FieldValueChange);
EXCHANGE(CellChange);
EXCHANGE(ParagraphChange);
EXCHANGE(StructureCount);
EXCHANGE(RawDifference);
EXCHANGE(SemanticDiff);

namespace {

// A change on one page moves the lines of all that follow it, so saved lines never tell which paragraphs belong
// together.
constexpr std::string_view saved_lines = "layout_cache";

// Counts characters, not bytes, and cuts where the 121st begins, so none is split. A text of
// exactly 120 characters stays whole.
std::string preview_text(std::string text) {
    static constexpr std::size_t longest = 120;
    std::size_t characters = 0;
    for (std::size_t i = 0; i < text.size(); ++i)
        if (starts_character(text[i]) && ++characters > longest) return text.substr(0, i) + "…";
    return text;
}

/// Differences of which a report lists the first and counts the rest.
struct RawList {
    std::vector<RawDifference> first;
    std::uint64_t dropped = 0;

    void add(RawDifference difference) {
        static constexpr std::size_t longest = 100;
        if (first.size() < longest) first.push_back(std::move(difference));
        else ++dropped;
    }
    // With 60 entries here, a list of 70 that had already dropped 5 fills the 40 free places and
    // adds 30 + 5 to the count.
    void append(RawList list) {
        for (RawDifference& difference : list.first) add(std::move(difference));
        dropped += list.dropped;
    }
};

// ---- Click-here fields

/// The values of all fields with a name. Fields may share one.
using FieldValues = std::map<std::string, std::vector<std::string>>;

/// Takes the values out of the paragraphs, so that only what else changed there is left to compare.
FieldValues blank_click_here_values(Document& document) {
    FieldValues values;
    for_each_run(document, [&](Paragraph&, Run& run, const RunPlace& at) {
        auto* control = std::get_if<Box<Control>>(&run.content);
        auto* field = control ? std::get_if<control::Field>(&**control) : nullptr;
        // A field without a name cannot be paired with another, so its text stays in the paragraph
        // and is compared there.
        if (!field || field->field_type != FieldType::ClickHere || !field->name) return;
        // Noted in document order, by which compare_fields pairs fields of one name.
        values[*field->name].push_back(field->display_text);
        // Text boxes, notes and captions are compared as a whole.
        const auto is_object = [](const TreeStep& step) { return step.key == "Control" || step.key == "caption"; };
        if (std::ranges::none_of(at.path, is_object)) field->display_text.clear();
    });
    return values;
}

/// Fields of the same name belong together by their order.
std::vector<FieldValueChange> compare_fields(FieldValues base, FieldValues revised) {
    using enum FieldChangeKind;
    std::vector<FieldValueChange> changes;
    for (const auto& [name, before] : base) {
        // A name missing from the revised document gets an empty list here, so all its fields come
        // out as removed.
        const auto& after = revised[name];
        for (std::size_t i = 0; i < before.size(); ++i) {
            if (i >= after.size()) changes.push_back({name, Removed, preview_text(before[i]), {}});
            else if (before[i] != after[i])
                changes.push_back({name, ValueChanged, preview_text(before[i]), preview_text(after[i])});
        }
    }
    // Starts behind the pairs compared above: with two fields before and three after, only the
    // third is added. The empty lists made above add nothing.
    for (const auto& [name, after] : revised)
        for (std::size_t i = base[name].size(); i < after.size(); ++i)
            changes.push_back({name, Added, {}, preview_text(after[i])});
    return changes;
}

// ---- Tables

std::vector<Table*> tables_in(std::span<Paragraph> paragraphs) {
    // Finds only tables that stand directly in the runs. Those inside cells are reached when
    // compare_cells calls compare_tables again.
    std::vector<Table*> tables;
    for (Paragraph& paragraph : paragraphs)
        for (Run& run : paragraph.runs)
            if (auto* table = std::get_if<Box<Table>>(&run.content)) tables.push_back(&**table);
    return tables;
}

/// The cells with their places; none when they do not tile a grid.
std::vector<GridAnchor> anchors_of(const Table& table) try {
    return build_table_grid(table).anchors;
} catch (const TableGridError&) {
    // Two tables without a grid both give an empty list, so compare_cells goes through no cells
    // and leaves both as they are for the raw comparison.
    return {};
}

// Declared ahead because this and compare_cells call each other, once for each level of nesting.
void compare_tables(std::span<Paragraph> base, std::span<Paragraph> revised, const TableNumbers& numbers,
                    std::vector<CellChange>& changes);

/// Empties the cells whose texts changed, so that only what else changed is left to compare.
void compare_cells(Table& base, Table& revised, const TableNumbers& numbers, std::vector<CellChange>& changes) {
    const std::vector<GridAnchor> anchors = anchors_of(base);
    // With different grids there is no telling which cells belong together. The cells stay filled,
    // so the difference still shows in the raw comparison.
    if (anchors != anchors_of(revised)) return;
    for (const GridAnchor& anchor : anchors) {
        auto& left = base.rows[anchor.row].cells[anchor.cell_index].paragraphs;
        auto& right = revised.rows[anchor.row].cells[anchor.cell_index].paragraphs;
        const std::string before = plain_text(left), after = plain_text(right);
        if (before != after)
            changes.push_back({numbers.at(&base), anchor.row, anchor.col, preview_text(before), preview_text(after)});
        // Must come before the clearing below, which destroys the nested tables, and after the
        // texts were taken, since it may empty cells further in.
        compare_tables(left, right, numbers, changes);
        // Cells with equal texts stay, so that a difference in their formatting is still found.
        if (before == after) continue;
        left.clear();
        right.clear();
    }
}

void compare_tables(std::span<Paragraph> base, std::span<Paragraph> revised, const TableNumbers& numbers,
                    std::vector<CellChange>& changes) {
    const std::vector<Table*> left = tables_in(base), right = tables_in(revised);
    // Tables are paired by their order, which means nothing once one was added or removed.
    if (left.size() != right.size()) return;
    for (std::size_t i = 0; i < left.size(); ++i) compare_cells(*left[i], *right[i], numbers, changes);
}

// ---- Paragraphs

struct Comparison {
    SemanticDiff changes;
    TableNumbers tables;  ///< of the base document
    RawList raw;
    RawList moved_lines;
};

bool equal_but_for_lines(const Paragraph& base, const Paragraph& revised) {
    return first_difference(base, revised, saved_lines).empty();
}

void compare_paragraphs(Paragraph& base, Paragraph& revised, ParagraphAt place, Comparison& comparison) {
    // This comparison includes saved lines, so whatever passes it differs in something.
    if (base == revised) return;
    auto& [changes, tables, raw, moved_lines] = comparison;
    const std::string before = plain_text(base), after = plain_text(revised);
    if (before != after)
        changes.paragraphs.push_back({place, ParagraphChangeKind::Changed, preview_text(before), preview_text(after)});
    // Remembered to tell below whether the tables of this paragraph brought any changes.
    const std::size_t cells = changes.cells.size();
    compare_tables({&base, 1}, {&revised, 1}, tables, changes.cells);
    // The paragraph is already reported as changed and gets no raw entry on top.
    if (before != after) return;

    const std::string path =
        "$.sections[" + std::to_string(place.section) + "].paragraphs[" + std::to_string(place.para) + "]";
    // If nothing but the lines differs and no cell was reported, moved lines are the whole
    // difference. If a cell was reported, it already stands for the change.
    if (auto detail = first_difference(base, revised, saved_lines); !detail.empty()) raw.add({path, std::move(detail)});
    else if (changes.cells.size() == cells) moved_lines.add({path, first_difference(base, revised)});
}

/// What stands between the common beginning and the common end belongs together by its order.
void compare_bodies(std::vector<Paragraph>& base, std::vector<Paragraph>& revised, std::size_t section,
                    Comparison& comparison) {
    const std::size_t shorter = std::min(base.size(), revised.size());
    std::size_t first = 0, last = 0;
    while (first < shorter && equal_but_for_lines(base[first], revised[first])) ++first;
    // The sum keeps the end from reaching into the beginning. For A A against A, the one paragraph
    // counts as beginning, and the second A is removed.
    while (first + last < shorter &&
           equal_but_for_lines(base[base.size() - 1 - last], revised[revised.size() - 1 - last]))
        ++last;

    auto& paragraphs = comparison.changes.paragraphs;
    // For A B C D against A X D, one paragraph is common at the end, so pairs is 3 - 1 = 2: A with
    // A and B with X. C is left over as removed.
    const std::size_t pairs = shorter - last;
    // Starts at 0 rather than at `first`, because paragraphs of the common beginning may still
    // differ in their saved lines. The last loop does the same for the common end.
    for (std::size_t i = 0; i < pairs; ++i) compare_paragraphs(base[i], revised[i], {section, i}, comparison);
    for (std::size_t i = pairs; i < base.size() - last; ++i)
        paragraphs.push_back({{section, i}, ParagraphChangeKind::Removed, preview_text(plain_text(base[i])), {}});
    // Added paragraphs carry their index in the revised document, the others that in the base.
    for (std::size_t i = pairs; i < revised.size() - last; ++i)
        paragraphs.push_back({{section, i}, ParagraphChangeKind::Added, {}, preview_text(plain_text(revised[i]))});
    for (std::size_t i = base.size() - last, j = revised.size() - last; i < base.size(); ++i, ++j)
        compare_paragraphs(base[i], revised[j], {section, i}, comparison);
}

void compare_counts(std::string scope, std::size_t before, std::size_t after, SemanticDiff& changes) {
    if (before != after) changes.structure.push_back({std::move(scope), before, after});
}

}  // namespace

SemanticDiff diff_semantic(Document base, Document revised, std::vector<RawDifference> others) {
    Comparison comparison;
    SemanticDiff& changes = comparison.changes;
    // One new object changes the numbers of others that have nothing to do with it.
    strip_z_orders(base);
    strip_z_orders(revised);
    // Must come before the bodies are compared, or each new value would also show as a changed
    // paragraph.
    changes.field_values = compare_fields(blank_click_here_values(base), blank_click_here_values(revised));
    if (base.metadata != revised.metadata)
        comparison.raw.add({"$.metadata", first_difference(base.metadata, revised.metadata)});

    // The braces matter: given a list, minmax returns values, while given two temporaries it would
    // return references to them that are dead by the next line.
    const auto [common, all] = std::minmax({base.sections.size(), revised.sections.size()});
    compare_counts("sections", base.sections.size(), revised.sections.size(), changes);
    // The shorter document is filled up with empty sections, so the paragraphs of a section that
    // only one side has come out as added or removed.
    base.sections.resize(all);
    revised.sections.resize(all);
    // The numbers are looked up by the address of a table in `base`, so its tables must stay where
    // they are until the bodies have been compared.
    comparison.tables = number_tables(collect_tables(base));
    for (std::size_t i = 0; i < all; ++i) {
        auto& before = base.sections[i].paragraphs;
        auto& after = revised.sections[i].paragraphs;
        // Sections that only one side has are already covered by the count of sections.
        if (i < common)
            compare_counts("section " + std::to_string(i) + " paragraphs", before.size(), after.size(), changes);
        compare_bodies(before, after, i, comparison);
    }

    // Moved lines are many and tell little, so they may not push the others out.
    comparison.raw.append({std::move(others)});
    comparison.raw.append(std::move(comparison.moved_lines));
    changes.raw = std::move(comparison.raw.first);
    changes.raw_dropped = comparison.raw.dropped;
    // `changes` refers to a member, so without the move it would be copied.
    return std::move(changes);
}

}  // namespace quirebox
