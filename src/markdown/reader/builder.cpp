/*
 * Fills a document by way of two stacks: open elements, each with the scope that its content takes
 * over, and flows, the lists of paragraphs being written. Text and objects go into the last
 * paragraph of the innermost flow, in the look of the innermost scope. The first entry of each
 * stack stands for the document and its body, so neither stack may stay empty. At the end, what is
 * still open is closed, the last section stored, and only then are the notes filled in.
 */
#include "markdown/reader/builder.h"

#include <algorithm>
#include <utility>

#include "core/picture_size.h"
#include "markdown/signs.h"

namespace quirebox::md {
namespace {

/// The text that a run ends with, if more of the same link or of none can join it.
std::string* text_to_join(Run& run, const std::string* address) {
    if (!address) return std::get_if<std::string>(&run.content);
    auto* control = std::get_if<Box<Control>>(&run.content);
    auto* link = control ? std::get_if<control::Hyperlink>(&**control) : nullptr;
    return link && link->url == *address ? &link->text : nullptr;
}

void drop_last_blanks(std::vector<Run>& runs) {
    auto* text = runs.empty() ? nullptr : std::get_if<std::string>(&runs.back().content);
    if (!text) return;
    // With nothing but blanks, the search gives npos, and npos + 1 is 0, so the whole text goes.
    text->erase(text->find_last_not_of(blank_signs) + 1);
    if (text->empty() && runs.size() > 1) runs.pop_back();
}

}  // namespace

Builder::Builder(const PageSettings& page, bool (*admits_link)(const std::string&), Shapes& shapes, Notes& notes,
                 Budget& budget)
    : admits_link_(admits_link), shapes_(shapes), notes_(notes), budget_(budget), open_(1), flows_(1) {
    begin_section(page);
}

// ---- Elements

void Builder::open(Element element, Origin origin) {
    // The document counts in open_.size(), so with max_depth at 128 an HTML element is passed over
    // once 128 others are open.
    if (origin.rank == Origin::Html && open_.size() > max_depth) return;
    const bool needs_grid =
        std::holds_alternative<element::Row>(element) || std::holds_alternative<element::Cell>(element);
    if (needs_grid && !scope().is_in_grid) element = element::Block();
    // The scope around is copied before the push, so begin() can change the copy, and popping the
    // element brings the old scope back.
    open_.push_back({std::move(element), origin, scope()});
    std::visit([this](const auto& kind) { this->begin(kind); }, open_.back().element);
}

void Builder::close(Origin origin, std::string_view barrier) {
    for (std::size_t place = open_.size() - 1; place > 0; --place) {
        const Origin found = open_[place].origin;
        // A higher rank or the barrier ends the search with nothing closed. The barrier is tested
        // before the match, so an element of that very name is not closed either.
        if (found.rank > origin.rank || (!barrier.empty() && found.name == barrier)) return;
        if (found != origin) continue;
        if (place + 1 < open_.size())
            if (auto* remarked = std::get_if<element::Remarked>(&open_[place + 1].element)) remarked->has_end = true;
        while (open_.size() > place) pop();
        return;
    }
}

void Builder::pop() {
    // The element is still on the stack here, so end() sees its own scope.
    std::visit([this](auto& kind) { this->end(kind); }, open_.back().element);
    open_.pop_back();
}

// ---- Paragraphs

std::vector<Run>& Builder::runs() {
    // The body is split only between two of its paragraphs, hence the test before one is opened.
    if (flows_.size() == 1 && !flows_[0].is_open) end_full_section();
    Flow& flow = flows_.back();
    if (!std::exchange(flow.is_open, true)) {
        ParagraphLook look = scope().look;
        // Taken once, so only the first paragraph of an item gets the head.
        look.head = std::exchange(flow.head, {});
        flow.paragraphs.push_back({.para_shape_id = shapes_.para_shape(look)});
        put_break(flow.paragraphs.back());
    }
    return flow.paragraphs.back().runs;
}

/// For a paragraph that has just begun.
void Builder::put_break(Paragraph& paragraph) {
    // In a cell or a note the break is kept for the next paragraph of the body.
    if (flows_.size() > 1) return;
    paragraph.page_break = std::exchange(break_.page, false);
    paragraph.column_break = std::exchange(break_.column, false);
}

void Builder::add(Run run) {
    const bool is_light = is_text(run.content) || get_control<control::Hyperlink>(run.content);
    const std::uint64_t bytes = is_light ? run_bytes : object_bytes;
    // An object counts as 2048 / 256 = 8 runs, a text or a link as one.
    budget_.runs.add(bytes / run_bytes);
    bytes_ += bytes;
    runs().push_back(std::move(run));
}

void Builder::add_block(RunContent content) {
    end_paragraph();
    add({std::move(content), char_shape()});
    end_paragraph();
}

void Builder::end_paragraph() {
    Flow& flow = flows_.back();
    if (std::exchange(flow.is_open, false)) drop_last_blanks(flow.paragraphs.back().runs);
}

/// An item without text is an item still.
void Builder::show_head() {
    if (flows_.back().head) add_block(std::string());
    end_paragraph();
}

void Builder::begin_flow() { flows_.push_back({.first_byte = bytes_}); }

/// Has a paragraph at least.
std::vector<Paragraph> Builder::end_flow() {
    if (flows_.back().paragraphs.empty()) add({std::string(), char_shape()});
    std::vector<Paragraph> paragraphs = std::move(flows_.back().paragraphs);
    flows_.pop_back();
    return paragraphs;
}

// ---- What stands in them

void Builder::text(std::string_view text) {
    if (!flows_.back().is_open && !is_in_code_block()) text.remove_prefix(count_leading(text, blank_signs));
    if (text.empty()) return;
    bytes_ += text.size();
    const CharShapeIndex shape = char_shape();
    const auto* address =
        scope().marks & Linked ? &std::get<element::Link>(open_[scope().link].element).address : nullptr;
    if (address) {
        // Each piece of linked text pays for the address, even when it then joins the run before:
        // three pieces under an address of 100 bytes cost 300.
        budget_.copied_bytes.add(address->size());
        bytes_ += address->size();
    }

    std::vector<Run>& list = runs();
    std::string* last =
        !list.empty() && list.back().char_shape_id == shape ? text_to_join(list.back(), address) : nullptr;
    if (last) *last += text;
    else if (address) add({Box<Control>(control::Hyperlink{std::string(text), *address}), shape});
    else add({std::string(text), shape});
}

void Builder::picture(std::string target, std::string_view alternative, HwpUnit width, HwpUnit height) {
    bytes_ += target.size() + alternative.size();
    Image image{.path = std::move(target), .width = width, .height = height};
    const CharShapeIndex shape = shapes_.char_shape(scope().look.role, scope().marks & ~Linked);
    if (!alternative.empty())
        image.caption = {.paragraphs = {{{{std::string(alternative), shape}}, shapes_.para_shape({})}}};
    add({Box(std::move(image)), shape});
}

/// The word processor has no notes in notes.
void Builder::note_reference(std::size_t note) {
    if (scope().is_in_note) text(notes_.reference_text(note));
    else add(Notes::reference(note, char_shape()));
}

void Builder::check_box(bool is_checked) {
    auto& head = flows_.back().head;
    if (head) head = {ResolvedListRef::Kind::CheckBullet, is_checked};
}

void Builder::rule() { add_block(Box(Control::line({0, 0}, {scope().width.value, 0}))); }

// ---- Sections

void Builder::begin_section(PageSettings page) {
    document_.sections.push_back({.page_settings = page, .outline_numbering = shapes_.outline_numbering()});
    for (Open& open : open_) open.scope.width = text_width(page);
}

void Builder::end_section() {
    end_paragraph();
    // This takes away the only flow, so the next must begin at once: the other methods count on
    // flows_.back().
    document_.sections.back().paragraphs = end_flow();
    begin_flow();
}

/// A package holds no section of more than 50 MB, so a long text takes several.
void Builder::end_full_section() {
    constexpr std::uint64_t section_bytes = 40'000'000;
    // The test for paragraphs also prevents a loop: end_flow() adds its empty paragraph through
    // runs(), which comes back here.
    if (flows_[0].paragraphs.empty() || bytes_ - flows_[0].first_byte < section_bytes) return;
    // The flow goes with the old section, so a head that still waits is carried over to the new
    // one.
    const std::optional<ItemHead> head = flows_[0].head;
    end_section();
    begin_section(document_.sections.back().page_settings);
    flows_[0].head = head;
}

Document Builder::finish() && {
    while (open_.size() > 1) pop();
    end_section();
    notes_.fill(document_, budget_.copied_bytes);
    return std::move(document_);
}

}  // namespace quirebox::md
