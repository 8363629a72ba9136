// What the builder does where an element begins and where it ends. The element is the last open one at both times.
#include <algorithm>
#include <iterator>
#include <utility>

#include "markdown/reader/builder.h"
#include "markdown/reader/restore.h"
#include "markdown/reader/table.h"

namespace quirebox::md {
namespace {

// The comparison adds 1 or 0, so the count comes to rest at one past deepest_list_level and can't
// wrap, however deep the text nests.
void go_deeper(std::uint8_t& levels) { levels += levels <= deepest_list_level; }

// True for exactly one paragraph without text; one that has no runs counts too, as all_of holds
// for none. Two empty paragraphs are not empty, since they still say something about lines.
bool is_empty(const std::vector<Paragraph>& content) {
    const auto is_nothing = [](const Run& run) { return as_text(run.content) == ""; };
    return content.size() == 1 && std::ranges::all_of(content[0].runs, is_nothing);
}

}  // namespace

// ---- Marks

void Builder::begin(const element::Marked& marked) { scope().marks |= marked.marks; }

void Builder::begin(const element::Link& link) {
    // A refused or empty address sets no mark, but the element stays open, so its text is kept and
    // its end still finds it.
    if (link.address.empty() || !admits_link_(link.address)) return;
    scope().marks |= Linked;
    scope().link = open_.size() - 1;
}

// ---- Blocks and lists

void Builder::begin(const element::Block& block) {
    end_paragraph();
    scope().look.role = block.role.value_or(scope().look.role);
    if (block.role == Role::Quote) go_deeper(scope().look.quotes);
}

void Builder::begin(const element::List&) {
    show_head();
    go_deeper(scope().look.lists);
    // Kept as an index, so that an item finds its list whatever else has been opened in between.
    scope().list = open_.size() - 1;
}

void Builder::begin(const element::Item& item) {
    show_head();
    scope().look.role = Role::ListItem;
    ItemHead head;
    Open& list = open_[scope().list];
    // Bullets are the default: the head stays as it is for a list without a start, and also where
    // the index leads to an element that is no list.
    if (const auto* kind = std::get_if<element::List>(&list.element); kind && kind->start) {
        // The first item makes the numbering and leaves it in the open list, so the later ones
        // share it. A list without items makes none.
        if (!list.numbering) {
            budget_.copied_bytes.add(object_bytes);
            list.numbering = shapes_.add_numbering(*kind->start);
        }
        head = {.kind = ResolvedListRef::Kind::Number, .numbering = *list.numbering};
    }
    flows_.back().head = head;
    if (item.is_checked) check_box(*item.is_checked);
}

// ---- Tables. What stands in one but in no cell, such as a caption, comes before it.

void Builder::begin(const element::Grid&) {
    end_paragraph();
    tables_.emplace_back();
    scope().is_in_grid = true;
}

// It starts as true because the end of each cell can only take it away: "th, th" leaves true, "th,
// td" gives false.
void Builder::begin(const element::Row&) { tables_.back().rows.push_back({.is_header = true}); }

void Builder::begin(const element::Cell& cell) {
    if (tables_.back().rows.empty()) begin(element::Row());
    // The scope is replaced, not changed: marks, link, list and quotes from around the table don't
    // reach into a cell. Only the width and being in a note carry over.
    scope() = {.look = {.alignment = cell.alignment}, .width = scope().width, .is_in_note = scope().is_in_note};
    begin_flow();
}

void Builder::end(const element::Cell& cell) {
    end_paragraph();
    bytes_ += cell_bytes;
    // This has to look at the flow before end_flow takes it away below.
    if (flows_.back().paragraphs.empty()) budget_.copied_bytes.add(cell_bytes);  // the parser may have made it up
    TableRow& row = tables_.back().rows.back();
    row.is_header = row.is_header && cell.is_header;
    row.cells.push_back({.paragraphs = end_flow(), .col_span = cell.col_span, .row_span = cell.row_span});
}

void Builder::end(const element::Grid&) {
    Table table = std::move(tables_.back());
    tables_.pop_back();
    // A table without any cell, or without rows, leaves nothing behind.
    if (std::ranges::all_of(table.rows, [](const TableRow& row) { return row.cells.empty(); })) return;
    // This fills the places that no cell covers. It has one run, though an empty one, so that it
    // has a character shape as well.
    const Paragraph empty{{{std::string(), shapes_.char_shape(Role::Body, 0)}}, shapes_.para_shape({})};
    bytes_ += complete_grid(table, {.paragraphs = {empty}}, budget_) * cell_bytes;
    constexpr std::int32_t margins = 566;  // around a table
    share_width(table, scope().width.value - margins);
    add_block(Box(std::move(table)));
}

// ---- Notes

void Builder::define_note(std::size_t note) {
    // The item is the last open element, or the one before it if a block has begun in it: with
    // List, Item, Block open, one step further back from the end gives Item.
    const bool has_paragraph = std::holds_alternative<element::Block>(open_.back().element);
    const auto item = open_.end() - 1 - has_paragraph;
    if (!std::holds_alternative<element::Item>(item->element) || !flows_.back().head) return;
    // With its element exchanged, the item ends through end(NoteText), which hands the text to
    // notes_. The scopes of the item and of a block in it are both reset, as text may go on in
    // either.
    item->element = element::NoteText{note};
    item->scope = scope() = {.width = scope().width, .is_in_note = true};
    // The head belongs to the flow around the note, so it must go before begin_flow puts another
    // flow last.
    flows_.back().head.reset();
    begin_flow();
}

void Builder::end(const element::NoteText& text) {
    end_paragraph();
    // Worked out before end_flow, which takes away the flow that knows where its count began.
    const std::uint64_t bytes = bytes_ - flows_.back().first_byte + run_bytes;
    notes_.define(text.note, end_flow(), bytes);
}

// ---- Remarks

void Builder::begin(const element::Remarked& remarked) {
    if (remarked.is_block) {
        end_paragraph();
        // A block remark starts from a plain scope, while one within a line keeps the marks around
        // it. Both gather their content in a flow of its own until the end.
        scope() = {.width = scope().width, .is_in_note = scope().is_in_note};
    }
    begin_flow();
    if (!remarked.is_block) runs();  // within a line, blanks count from the start
}

/// Whether the content has gone there.
bool Builder::add_to_section(Remark& remark, std::vector<Paragraph>& content) {
    Section& section = document_.sections.back();
    const auto add_region = [&](auto region, auto& regions) {
        // The content is moved away here, so after true the caller must not use it again.
        region.paragraphs = std::move(content);
        regions.push_back(std::move(region));
        return true;
    };
    if (auto* header = std::get_if<Remark::OfHeader>(&remark)) return add_region(*header, section.headers);
    if (auto* footer = std::get_if<Remark::OfFooter>(&remark)) return add_region(*footer, section.footers);
    if (auto* page = std::get_if<Remark::OfMasterPage>(&remark))
        return add_region(*page, section.master_pages ? *section.master_pages : section.master_pages.emplace());

    if (const auto* start = std::get_if<Remark::OfBreak>(&remark)) {
        break_ = *start;
        // The break waits in break_ for a later paragraph. Content that is not empty gives false,
        // and the caller then adds it to the text.
        return is_empty(content);
    }
    const auto* page = std::get_if<Remark::OfSection>(&remark);
    if (!page) return false;
    const bool is_unused = section.headers.empty() && section.footers.empty() && !section.master_pages;
    // A section that has got nothing yet is replaced, so a remark at the very start leaves no
    // empty section before its own. From here on `section` may refer to one that is gone.
    if (is_unused && flows_[0].paragraphs.empty()) document_.sections.pop_back();
    else end_section();
    begin_section(*page);
    return is_empty(content);
}

/// Within a line, the first paragraph goes on with it.
void Builder::add_content(std::vector<Paragraph> content, bool is_block) {
    auto rest = content.begin();
    if (!is_block)
        for (Run& run : rest++->runs) add(std::move(run));
    if (rest == content.end()) return;
    budget_.runs.add(content.size());  // each remark around them moves them again
    end_paragraph();
    put_break(*rest);
    std::move(rest, content.end(), std::back_inserter(flows_.back().paragraphs));
}

void Builder::add_remarked(element::Remarked& remarked, std::vector<Paragraph> content) {
    // The first paragraph gets a run, so that there is a character shape to go by. Its text is
    // empty, so is_empty still gives the same answer.
    if (content[0].runs.empty()) content[0].runs.push_back({std::string(), char_shape()});
    // Sections are only changed from the outermost flow, not from within a cell, a note or another
    // remark.
    if (flows_.size() == 1 && add_to_section(*remarked.remark, content)) return;
    const auto restore_object = [&](auto& object) {
        // Only kinds of remark with a fitting restore take part; for the others the content stays
        // as it was read.
        if constexpr (requires { restore(std::move(object), content); }) restore(std::move(object), content);
    };
    std::visit(restore_object, *remarked.remark);
    bytes_ += remarked.bytes;
    add_content(std::move(content), remarked.is_block);
}

/// Without an end of its own it has nothing in it, and what came behind it are its neighbours.
void Builder::end(element::Remarked& remarked) {
    if (remarked.is_block) end_paragraph();
    std::vector<Paragraph> content = end_flow();
    if (remarked.has_end || is_empty(content)) return add_remarked(remarked, std::move(content));
    // The remark gets one paragraph without runs, in the shape of the first one read, and the
    // content follows behind it instead of going into it.
    add_remarked(remarked, {{.para_shape_id = content[0].para_shape_id}});
    add_content(std::move(content), remarked.is_block);
}

}  // namespace quirebox::md
