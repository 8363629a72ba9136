/*
 * Lays the sections of a document out as pages and hands each page to a callback. Pages serves a
 * Flow as its Columns: area() tells where a column lies, and turn() takes a filled one into body_
 * and ends the page behind the last column. A page can hold several bands, and band_bottom_ tells
 * change_columns where the next one may start. An ended page waits in last_page_ until another
 * ends, so that marks can still be added to it.
 */
#include "pdf/layout/pages.h"

#include <algorithm>

#include "core/walk.h"
#include "pdf/layout/flow.h"
#include "pdf/layout/furniture.h"

namespace quirebox::pdf {
namespace {

constexpr std::size_t most_pages = 10'000;

/// Between the text of one setting of columns and that of the next.
constexpr double gap_between_bands = 1134;

/// The left edges and widths of the columns in a body.
std::vector<Rect> columns_of(const ColumnSettings& settings, double width, bool is_even) {
    const std::vector<ColumnDef>& all = settings.columns;
    double widths = 0, gaps = 0;
    for (const ColumnDef& column : all) widths += column.width.value, gaps += column.gap.value;
    // Widths that differ are shares of the body, and so are their gaps.
    const double scale = widths > 0 && widths + gaps > 0 ? width / (widths + gaps) : 1;
    std::vector<Rect> columns;
    for (double x = 0; const ColumnDef& column : all) {
        // Without any widths the columns share evenly what the gaps leave. With widths 3 and 1 and
        // a gap of 1 behind the first, a body of 5000 has a scale of 1000: the columns are 3000
        // wide at 0 and 1000 wide at 4000.
        const double own = widths > 0 ? column.width.value * scale : (width - gaps) / static_cast<double>(all.size());
        columns.push_back({std::exchange(x, x + own + column.gap.value * scale), 0, own});
    }
    if (columns.empty()) return {{0, 0, width}};
    // The order stays, so the first column filled is now the rightmost. Columns of 3000 at 0 and
    // 1000 at 4000 go to 2000 and 0.
    if (settings.layout_mode == ColumnLayoutMode::Right ||
        (settings.layout_mode == ColumnLayoutMode::Mirror && is_even))
        for (Rect& column : columns) column.x = width - column.right();
    return columns;
}

/// The line that sets notes off, and the gaps around it.
Block note_line(const NoteLayout& layout, double column_width) {
    const double named_lengths[] = {0, 14173, 5669, column_width / 3, column_width};
    // Zero and below choose a named length: -1 takes 14173, -3 a third of the column, and -4 or
    // less the whole of it.
    const double length =
        layout.line_length > 0 ? layout.line_length : named_lengths[-std::max(layout.line_length, -4)];
    const double y = layout.above_line.value;
    Block line{.height = y + layout.below_line.value};
    draw_line({0, y}, {std::min(length, column_width), y},
              {wire_name(layout.line_type), 1.0 * layout.line_width.value, layout.line_color}, line.marks);
    return line;
}

/// The body of each page in turn. It has one band of columns for each setting that its paragraphs make.
class Pages final : public Columns {
public:
    Pages(Context& context, const std::function<void(Page&&)>& take_page) : context_(context), take_page_(take_page) {}

    void add_section(const Section& section, std::size_t index, bool is_last);
    std::size_t count() const { return count_; }

    Rect area(std::size_t ahead) const override;
    bool turn(Block&& column) override;
    void begin_paragraph() override { furniture_.reach(paragraph_, context_.faults); }
    void add_to_last_page(Marks&& marks) override;
    void hand_over_last_page();

private:
    void number_first_page(const BeginNum& numbers);
    void change_columns(const ColumnSettings& settings, const Paragraph& paragraph, Flow& flow);
    void add_endnotes(Flow& flow);
    void begin_band(double top);
    void put_column(Block&& column);
    void end_band();
    void put_footnotes();
    void end_page();

    Context& context_;
    const std::function<void(Page&&)>& take_page_;
    Furniture furniture_;
    std::size_t count_ = 0, paragraph_ = 0;
    const ColumnSettings* settings_ = nullptr;

    std::optional<Page> last_page_;  ///< waits for objects that have pushed their paragraphs off it

    // Of the page at hand, from the corner of its body.
    Block body_;
    std::vector<Rect> columns_;
    // Equals columns_.size() between the turn of the last column and the next begin_band, which
    // end_band allows for.
    std::size_t column_ = 0;
    // Both are measured from the top of the body. A bottom of 0 means that nothing with a height
    // stands on the page yet.
    double band_top_ = 0, band_bottom_ = 0;
    /// By the left edge of the column that calls them: its width, and the notes.
    std::map<double, std::pair<double, std::vector<Parts>>> footnotes_;
};

void Pages::add_section(const Section& section, std::size_t index, bool is_last) {
    static const ColumnSettings one_column;
    const PathScope scope(context_.faults.path, {Step::Section, index});
    refuse_vertical_text(section.text_direction, section.paragraphs, context_);
    context_.section = &section;
    // Comes before begin_band, since the parity of the page number chooses the frame and the
    // columns.
    if (section.begin_num) number_first_page(*section.begin_num);
    furniture_.begin_section(section, index);
    // Where there are column changes, the loop below applies even the first of them, and
    // column_settings is not read.
    settings_ = section.column_changes.empty() && section.column_settings ? &*section.column_settings : &one_column;
    begin_band(0);

    Flow flow(*this, context_, section.paragraphs);
    auto change = section.column_changes.begin();
    for (paragraph_ = 0; paragraph_ < section.paragraphs.size(); ++paragraph_) {
        const PathScope inner(context_.faults.path, {Step::BodyParagraph, paragraph_});
        const Paragraph& paragraph = section.paragraphs[paragraph_];
        const ColumnSettings* last = nullptr;
        // Of several changes up to this paragraph the last one wins, and one without a paragraph
        // counts as 0. The changes must be in the order of their paragraphs, as an early one
        // behind a later one would wait for it.
        while (change != section.column_changes.end() && change->body_paragraph.value_or(0) <= paragraph_)
            last = &*change++;
        if (last) change_columns(*last, paragraph, flow);
        flow.add(paragraph);
    }
    begin_paragraph();
    if (is_last) add_endnotes(flow);
    put_column(flow.finish());
    // Even a section without content makes one page. Further pages follow while notes have parts
    // left, and each page uses up one part of each note.
    do end_page();
    while (!footnotes_.empty());
}

void Pages::number_first_page(const BeginNum& numbers) {
    Counters& counters = context_.counters;
    if (numbers.page > 0) counters.page = numbers.page;
    // Skips a number if the parity is wrong: 7 becomes 8 for a start on even pages.
    if (numbers.page_starts_on == (counters.page % 2 ? PageStartsOn::Even : PageStartsOn::Odd)) ++counters.page;
    // Each section ends at least one page, so only the first gets past here and sets the note
    // numbers.
    if (count_ > 0) return;
    counters.next_footnote = std::max(numbers.footnote, 1u);
    counters.next_endnote = std::max(numbers.endnote, 1u);
}

/// The lines of a new band count from its top, which is below the longest column of the band before.
void Pages::change_columns(const ColumnSettings& settings, const Paragraph& paragraph, Flow& flow) {
    put_column(flow.finish());
    // Read after put_column, which may just have raised the bottom. On a page that is still empty
    // the band starts at 0, and a page break needs no further page.
    const bool is_first = band_bottom_ == 0;
    const LineSeg first = has_saved_lines(paragraph) ? paragraph.layout_cache->lines[0] : LineSeg{};
    const double top = is_first ? 0 : band_bottom_ + gap_between_bands;
    // With a bottom of 30000 the band would start at 31134. A first line of 1000 at its top then
    // ends at 32134 and no longer fits a body of 32000.
    const bool needs_page =
        !is_first && (paragraph.page_break || top + first.vertpos + first.vertsize > context_.body.height);
    if (needs_page) end_page();
    else end_band();
    // Changes only now, because end_band takes the separator from the old settings. end_page has
    // begun a band with them too, which begin_band replaces.
    settings_ = &settings;
    begin_band(needs_page ? 0 : top);
}

void Pages::add_endnotes(Flow& flow) {
    const NoteLayout& layout = context_.section->endnote_layout;
    if (!context_.endnotes.empty()) flow.append(note_line(layout, area(0).width), 0);
    for (double gap = 0; Parts & note : context_.endnotes) {
        for (Block& part : note) {
            if (&part != note.data()) flow.next_column();
            flow.append(std::move(part), gap);
        }
        gap = layout.between_notes.value;
    }
}

Rect Pages::area(std::size_t ahead) const {
    // Columns past the last one belong to the next page, where the band starts at 0. With two
    // columns and the second at hand, one ahead is the first.
    const double top = column_ + ahead < columns_.size() ? band_top_ : 0;
    const Rect& column = columns_[(column_ + ahead) % columns_.size()];
    return {context_.body.x + column.x, context_.body.y + top, column.width, context_.body.height - top};
}

bool Pages::turn(Block&& column) {
    put_column(std::move(column));
    if (++column_ < columns_.size()) return false;
    end_page();
    return true;
}

void Pages::add_to_last_page(Marks&& marks) {
    std::ranges::move(marks, std::back_inserter(last_page_ ? last_page_->marks : body_.marks));
}

void Pages::hand_over_last_page() {
    if (!last_page_) return;
    context_.budget.release(*last_page_);
    take_page_(*std::exchange(last_page_, {}));
}

void Pages::begin_band(double top) {
    const bool is_even = context_.counters.page % 2 == 0;
    const PageFrame frame(context_.section->page_settings, is_even);
    context_.paper = frame.paper;
    context_.body = frame.body;
    columns_ = columns_of(*settings_, frame.body.width, is_even);
    context_.budget.spend(price::thing * columns_.size());
    column_ = 0;
    band_top_ = top;
}

void Pages::put_column(Block&& column) {
    const Rect& place = columns_[column_];
    // The notes leave the column before the merge and wait for end_page. Bands whose columns share
    // a left edge share one stack of notes.
    for (Parts& note : std::exchange(column.footnotes, {})) {
        auto& [width, notes] = footnotes_[place.x];
        width = place.width;
        notes.push_back(std::move(note));
    }
    // An empty column leaves the bottom alone, so a band of nothing else adds no gap above the
    // next one.
    if (column.height > 0) band_bottom_ = std::max(band_bottom_, band_top_ + column.height);
    body_.merge(std::move(column), {place.x, band_top_});
}

void Pages::end_band() {
    const std::optional<ColumnLine>& line = settings_->col_line;
    if (!line || band_bottom_ <= band_top_) return;
    const Stroke stroke(wire_name(line->line_type), line->width.value, line->color);
    for (std::size_t i = 1; i < std::min(column_ + 1, columns_.size()); ++i) {
        const double x =
            (std::min(columns_[i - 1].right(), columns_[i].right()) + std::max(columns_[i - 1].x, columns_[i].x)) / 2;
        draw_line({x, band_top_}, {x, band_bottom_}, stroke, body_.marks);
        context_.budget.spend(price::thing);
    }
}

/// Each note shows its next part. What is left of it stays for the next page.
void Pages::put_footnotes() {
    const NoteLayout& layout = context_.section->footnote_layout;
    for (auto& [x, column] : footnotes_) {
        auto& [width, notes] = column;
        Block all = note_line(layout, width);
        for (Parts& note : notes) {
            const double top = all.height + (&note == notes.data() ? 0 : layout.between_notes.value);
            all.height = top + note.front().height;
            all.merge(std::move(note.front()), {0, top});
            context_.budget.spend(price::thing + price::step * note.size());
            note.erase(note.begin());
        }
        // Dropping used-up notes keeps front() valid on the next page, and dropping empty columns
        // below lets the loop in add_section end.
        std::erase_if(notes, [](const Parts& note) { return note.empty(); });
        const double top = context_.body.height - all.height;
        body_.merge(std::move(all), {x, top});
    }
    std::erase_if(footnotes_, [](const auto& column) { return column.second.second.empty(); });
}

void Pages::end_page() {
    check_page_count(++count_, context_.faults);
    end_band();
    put_footnotes();
    const PageFrame frame(context_.section->page_settings, context_.counters.page % 2 == 0);
    // Separators and notes are placed from the corner of the body, so the move onto the paper
    // comes after both.
    body_.move(frame.body.corner());
    hand_over_last_page();
    last_page_ = furniture_.furnish(std::exchange(body_, {}), frame, context_);
    // Raised after furnish, which is given the context with the number of this page, and before
    // begin_band, which needs the parity of the next.
    ++context_.counters.page;
    band_bottom_ = 0;
    begin_band(0);
}

bool shows_page_count(const Section& section) {
    bool found = false;
    for_each_paragraph(section, [&](const Paragraph& paragraph) {
        for (const Run& run : paragraph.runs)
            if (const auto* number = get_control<control::InlinePageNumber>(run.content))
                found |= number->kind == InlinePageKind::TotalPages;
    });
    return found;
}

}  // namespace

void check_page_count(std::size_t count, const Faults& faults) {
    if (count > most_pages)
        faults.fail(RenderFault::INVALID_CACHE, "more than " + std::to_string(most_pages) + " pages");
}

std::size_t lay_out_pages(const Document& document, const HwpxStyleStore& store, Fonts& fonts, Gallery& gallery,
                          Faults& faults, Budget& budget, const std::function<void(Page&&)>& take_page) {
    const auto has_lines = [](const Section& section) {
        return std::ranges::any_of(section.paragraphs, has_saved_lines);
    };
    if (std::ranges::none_of(document.sections, has_lines)) faults.fail(RenderFault::NO_RENDERABLE_CACHE);

    Styles styles(store, fonts, gallery, faults, budget);
    const auto lay_out = [&](std::size_t page_count, const std::function<void(Page &&)>& take) {
        Context context{styles, fonts, gallery, faults, budget, page_count};
        Pages pages(context, take);
        for (std::size_t i = 0; i < document.sections.size(); ++i)
            pages.add_section(document.sections[i], i, i + 1 == document.sections.size());
        // The last page has no successor to push it out.
        pages.hand_over_last_page();
        return pages.count();
    };
    // Only laying the pages out tells how many there are.
    const bool counts_first = std::ranges::any_of(document.sections, shows_page_count);
    // The first pass throws its pages away and runs with a total of 0. Its count is the total for
    // the second.
    return lay_out(counts_first ? lay_out(0, [](Page&&) {}) : 0, take_page);
}

}  // namespace quirebox::pdf
