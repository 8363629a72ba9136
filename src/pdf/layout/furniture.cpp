/*
 * Works out the rectangles of a page and draws what stands around its body. A section starts with
 * `begin_section`, which must come before the first `reach` or `furnish`, since both read
 * `section_`. `reach` then moves the current headers, footers and page number forward as the text
 * advances, and `furnish` joins them with one finished body. Odd or even is decided by
 * `context.counters.page`, which must already hold the number of the page at hand. The state keeps
 * pointers into the sections, so these have to outlive it.
 */
#include "pdf/layout/furniture.h"

#include <algorithm>

#include "foundation/text.h"
#include "pdf/layout/flow.h"
#include "pdf/layout/line.h"
#include "pdf/layout/numbers.h"

namespace quirebox::pdf {
namespace {

// What readers of PDF take.
constexpr double least_paper = 300, largest_paper = 1'440'000;

ApplyPageType side_of(const Context& context) {
    return context.counters.page % 2 ? ApplyPageType::Odd : ApplyPageType::Even;
}

// For any side but Odd the mode is compared with ShowEven, so `side` is expected to be Odd or
// Even, as `side_of` gives it.
bool shows_on(ShowMode mode, ApplyPageType side) {
    return mode == ShowMode::ShowAll || mode == (side == ApplyPageType::Odd ? ShowMode::ShowOdd : ShowMode::ShowEven);
}

/// The first for this side of the sheet, else the first for both; null without either.
template <class Entry>
const Entry* choose(const std::optional<std::vector<Entry>>& entries, Context& context, auto is_for) {
    // The outer loop runs over the sides, so an entry for just this side wins even if one for both
    // stands before it in the list.
    if (!entries) return nullptr;
    context.budget.spend(price::point * entries->size());
    for (const ApplyPageType side : {side_of(context), ApplyPageType::Both})
        for (const Entry& entry : *entries)
            if (is_for(entry, side)) return &entry;
    return nullptr;
}

/// The work stands at another place for as long as this lives.
class Detour {
public:
    // Faults are reported with the path in the shared context, so it must name the header or
    // master page while that is laid out. The destructor puts the old path back, also when the
    // layout ends by an exception.
    Detour(ParagraphPath& path, ParagraphPath other) : path_(path), before_(std::exchange(path, std::move(other))) {}
    ~Detour() { path_ = std::move(before_); }
    Detour(const Detour&) = delete;

private:
    ParagraphPath& path_;
    ParagraphPath before_;
};

/// Paragraphs that are laid out anew for each page, and count nothing in the text.
void draw_list(const std::vector<Paragraph>& paragraphs, const Rect& area, VerticalAlign alignment, ParagraphPath path,
               Context& context, Block& page) {
    // Only the page number is carried into the counters of this context. Whatever the paragraphs
    // count is dropped with it, so a header repeated on ten pages does not advance the numbering
    // of the text. Faults and budget are still those of the caller.
    Context own{context.styles,     context.fonts,   context.gallery, context.faults, context.budget,
                context.page_count, context.section, context.paper,   context.body,   {context.counters.page}};
    const Detour detour(context.faults.path, std::move(path));
    // Only the width of the area binds the text. Its height serves the alignment below and cuts
    // nothing off.
    Block text = stack(lay_out_list(paragraphs, area.width, own));
    const double top = area.y + alignment_offset(alignment, area.height - text.height);
    page.merge(std::move(text), {area.x, top});
}

void draw_border(const control::PageHiding& hidden, const PageFrame& frame, Context& context, Marks& marks) {
    // A border that is missing or shows nothing is passed over here, so an entry for odd pages
    // with an invisible border still lets one for both sides take its place.
    const auto* entry = choose(context.section->page_border_fills, context, [&](auto& one, ApplyPageType side) {
        const BorderFill* border = context.styles.border_fill(one.border_fill_id);
        return one.apply_type == wire_name(side) && border && border->shows();
    });
    if (!entry) return;
    const auto& [left, right, top, bottom] = entry->offset;
    const Margins offsets = Margins::of(TableMargin{left, right, top, bottom});
    // Starts from the body and grows over the header and footer bands if the entry counts them as
    // inside.
    Rect text = frame.body;
    if (entry->header_inside) text = text.with(frame.header);
    if (entry->footer_inside) text = text.with(frame.footer);
    // The words mean the opposite of what they say: "PAPER" counts from the text.
    const Rect box = entry->text_border == "CONTENT" ? frame.paper.inside(offsets) : text.inside(-offsets);
    // Fills the whole sheet, the text with the bands taken in above, or else just what the border
    // encloses.
    const Rect& filled = entry->fill_area == "PAPER" ? frame.paper : entry->fill_area == "PAGE" ? text : box;

    // Can be dereferenced because `choose` accepted only an entry whose border fill exists.
    const BorderFill& border = *context.styles.border_fill(entry->border_fill_id);
    const Visibility visibility = context.section->visibility.value_or(Visibility{});
    // Fill and border are hidden independently of each other. The fill goes first so that the
    // border lines lie over it.
    if (!hidden.hide_fill && shows_on(visibility.fill, side_of(context)))
        context.styles.draw_fill(filled, border, marks);
    if (!hidden.hide_border && shows_on(visibility.border, side_of(context))) draw_borders(box, border.borders, marks);
}

void draw_number(const PageNumber& number, const PageFrame& frame, Context& context, Block& page) {
    using enum Alignment;
    // The outer edge is on the right of odd pages and on the left of even ones.
    const bool is_odd = side_of(context) == ApplyPageType::Odd;
    const Alignment outside = is_odd ? Right : Left, inside = is_odd ? Left : Right;
    // By PageNumberPosition, behind None.
    const std::pair<const Rect&, Alignment> places[] = {
        {frame.header, Left},   {frame.header, Center}, {frame.header, Right},   {frame.footer, Left},
        {frame.footer, Center}, {frame.footer, Right},  {frame.header, outside}, {frame.footer, outside},
        {frame.header, inside}, {frame.footer, inside},
    };
    // Has to come before the lookup: None would make the index wrap around below zero.
    if (number.position == PageNumberPosition::None) return;
    // `band` refers to the rectangle in `frame` itself, not to a copy. The comparison of addresses
    // below, which tells the footer from the header, depends on that.
    const auto& [band, alignment] = places[static_cast<std::size_t>(number.position) - 1];
    std::string text = number_text(context.counters.page, number.number_format);
    if (const std::string side = excerpt(number.decoration); !side.empty()) text = side + " " + text + " " + side;

    const CharShapeIndex shape = context.styles.page_number_shape();
    Line line(context);
    line.add_text(text, shape);
    // Without a band it goes into the middle of the margin.
    const double margin_middle = (band.y + (&band == &frame.footer ? frame.paper.height : 0)) / 2;
    // With a band, the descent of the text rests on its bottom edge. Without one, a header band at
    // y 4000 gives 2000, and a footer band at 80000 on paper 84000 high gives 82000.
    const double baseline = (band.height > 0 ? band.bottom() : margin_middle) -
                            (1 - ascent) * context.styles.char_shape(shape).height.value;
    page.add(std::move(line).set(band.width, alignment, true), {band.x, baseline});
}

}  // namespace

PageFrame::PageFrame(const PageSettings& page, bool is_even)
    : paper{0, 0, std::clamp<double>(page.width.value, least_paper, largest_paper),
            std::clamp<double>(page.height.value, least_paper, largest_paper)} {
    // Both sides were held to the same limits, so swapping them afterwards cannot break these.
    if (page.landscape) std::swap(paper.width, paper.height);
    Margins margins =
        Margins::of(TableMargin{page.margin_left, page.margin_right, page.margin_top, page.margin_bottom});
    const bool is_bound_above = page.gutter_type == GutterType::TopOnly || page.gutter_type == GutterType::TopBottom;
    (is_bound_above ? margins.top : margins.left) += page.gutter.value;
    // The gutter was added before this, so it changes sides together with the margin. Left 5000,
    // right 3000 and gutter 1000 give 6000 and 3000 on odd pages, 3000 and 6000 on even ones. A
    // gutter at the top stays there.
    if (is_even && (page.mirror_margins || page.gutter_type == GutterType::LeftRight))
        std::swap(margins.left, margins.right);

    const Rect inner = paper.inside(margins);
    // The header and footer margins are the heights of the bands, cut from the inner area. With a
    // top margin of 5000 and a header margin of 4000, the header runs from 5000 to 9000, where the
    // body begins. A margin of 0 leaves a band without height, for which `draw_number` has a case
    // of its own.
    body = inner.inside({.top = 1.0 * page.header_margin.value, .bottom = 1.0 * page.footer_margin.value});
    header = {inner.x, inner.y, inner.width, body.y - inner.y};
    footer = {inner.x, body.bottom(), inner.width, inner.bottom() - body.bottom()};
}

// Rewinds the lists but leaves `current` and `number_` alone, which is how those of earlier
// sections stay in force.
void Furniture::begin_section(const Section& section, std::size_t index) {
    section_ = &section;
    section_index_ = index;
    is_first_page_ = true;
    headers_.all = section.headers;
    footers_.all = section.footers;
    headers_.next = footers_.next = 0;
}

// An entry without a paragraph counts as set at paragraph 0, so it holds from the start of the
// section.
void Furniture::reach(std::size_t paragraph, const Faults& faults) {
    reach(headers_, paragraph, faults);
    reach(footers_, paragraph, faults);
    if (section_->page_number && section_->page_number->body_paragraph.value_or(0) <= paragraph)
        number_ = &*section_->page_number;
}

void Furniture::reach(Bands& bands, std::size_t paragraph, const Faults& faults) const {
    // Starts empty at each call. That is enough to find rivals, as neighbouring entries for the
    // same paragraph are taken up in the same call.
    std::array<const HeaderFooter*, 3> last_for{};  // by ApplyPageType
    // Stops at the first entry that lies beyond the paragraph, so the list is expected in the
    // order of paragraphs. `next` never goes back within a section.
    for (; bands.next < bands.all.size() && bands.all[bands.next].body_paragraph.value_or(0) <= paragraph;
         ++bands.next) {
        const HeaderFooter& text = bands.all[bands.next];
        const HeaderFooter* rival = std::exchange(last_for[static_cast<std::size_t>(text.apply_page_type)], &text);
        if (rival && rival->body_paragraph == text.body_paragraph)
            faults.fail(RenderFault::AMBIGUOUS_HEADER_FOOTER, bands.step == Step::Header ? "header" : "footer");
        const Band band{&text, {{Step::Section, section_index_}, {bands.step, bands.next}}};
        // Slot 0 is for even pages and slot 1 for odd ones, matching `page % 2` in `furnish`. An
        // entry for both fills both slots; an Even one after it replaces slot 0 alone.
        if (text.apply_page_type != ApplyPageType::Odd) bands.current[0] = band;
        if (text.apply_page_type != ApplyPageType::Even) bands.current[1] = band;
    }
}

control::PageHiding Furniture::hidden_on(const Block& body) const {
    using Hiding = control::PageHiding;
    // Flags are only ever added: a page hides a part if the section's first page rule or one of
    // the marks in its body says so. The first page rule does not touch border and fill.
    Hiding hidden;
    if (const auto& first = section_->visibility; first && is_first_page_)
        hidden = {.hide_header = first->hide_first_header,
                  .hide_footer = first->hide_first_footer,
                  .hide_master_page = first->hide_first_master_page,
                  .hide_page_num = first->hide_first_page_num};
    for (const Hiding* hiding : body.hidings)
        for (const auto flag : {&Hiding::hide_header, &Hiding::hide_footer, &Hiding::hide_master_page,
                                &Hiding::hide_border, &Hiding::hide_fill, &Hiding::hide_page_num})
            hidden.*flag |= hiding->*flag;
    return hidden;
}

Page Furniture::furnish(Block&& body, const PageFrame& frame, Context& context) {
    // Must be read before `is_first_page_` is cleared and before the body is flattened.
    const control::PageHiding hidden = hidden_on(body);
    is_first_page_ = false;
    Block page, master, bands;
    draw_border(hidden, frame, context, page.marks);

    const auto* master_page = choose(section_->master_pages, context,
                                     [](auto& one, ApplyPageType side) { return one.apply_page_type == side; });
    if (master_page && !hidden.hide_master_page)
        draw_list(master_page->paragraphs, frame.body, VerticalAlign::Top, {{Step::Section, section_index_}}, context,
                  master);
    const std::size_t side = context.counters.page % 2;
    if (const auto& band = headers_.current[side]; band && !hidden.hide_header)
        draw_list(band->text->paragraphs, frame.header, band->text->vert_align, band->path, context, bands);
    if (const auto& band = footers_.current[side]; band && !hidden.hide_footer)
        draw_list(band->text->paragraphs, frame.footer, band->text->vert_align, band->path, context, bands);
    // The number joins the body's own layer, so it has to be added before the layers are flattened
    // below.
    if (number_ && !hidden.hide_page_num) draw_number(*number_, frame, context, body);

    // The border and fill are already in `page`; the master page, the bands and the body follow in
    // this order, so that later ones are painted over earlier ones.
    for (Block* layer : {&master, &bands, &body}) page.add({.marks = std::move(*layer).flatten()});
    return {{frame.paper.width, frame.paper.height}, std::move(page.marks)};
}

}  // namespace quirebox::pdf
