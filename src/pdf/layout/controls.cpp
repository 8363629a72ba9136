/*
 * Turns what is not plain text in a paragraph into pieces of a line. `add_content` first tries to
 * lay the content out as an object; if that gives none and it is a control, `ControlSetter` writes
 * text into the line, changes the shared counters or leaves footnotes and hidings in the block for
 * its page. Endnotes gather in the context instead. Controls have to come in document order, since
 * numbers are taken from the counters as they pass.
 */
#include "pdf/layout/controls.h"

#include <algorithm>

#include "foundation/text.h"
#include "pdf/layout/flow.h"
#include "pdf/layout/numbers.h"
#include "pdf/layout/object.h"

namespace quirebox::pdf {
namespace {

struct ControlSetter {
    CharShapeIndex shape;
    Line& line;
    Block& block;
    Context& context;

    void operator()(const control::Footnote& note) const {
        // The counter goes up before the note's text is laid out, so a footnote inside it gets the
        // next number.
        block.footnotes.push_back(add_note(note.paragraphs, Step::Footnote, context.counters.next_footnote++));
    }
    void operator()(const control::Endnote& note) const {
        Parts parts = add_note(note.paragraphs, Step::Endnote, context.counters.next_endnote++);
        context.endnotes.push_back(std::move(parts));
    }
    void operator()(const control::InlinePageNumber& number) const {
        const bool is_count = number.kind == InlinePageKind::TotalPages;
        line.add_text(std::to_string(is_count ? context.page_count : context.counters.page), shape);
    }
    void operator()(const control::NewNumber& restart) const {
        // The number is set as it is, without a step: the next note to come takes exactly this
        // one.
        if (restart.kind == NewNumberKind::Page) context.counters.page = restart.number;
        if (restart.kind == NewNumberKind::Footnote) context.counters.next_footnote = restart.number;
        if (restart.kind == NewNumberKind::Endnote) context.counters.next_endnote = restart.number;
    }
    // Only a pointer is kept, so the document model must outlive the block.
    void operator()(const control::PageHiding& hiding) const { block.hidings.push_back(&hiding); }

    void operator()(const control::Dutmal& ruby) const {
        // A ratio of 0 means half size; others are held within 10 to 100 percent, so 5 gives 0.1.
        const double scale = ruby.sz_ratio ? std::clamp(ruby.sz_ratio, 10u, 100u) / 100.0 : 0.5;
        // Lets the small text touch the main one. Above, its baseline is raised by the main ascent
        // plus its own scaled descent; below, it sinks by the main descent plus its own scaled
        // ascent.
        const double rise =
            ruby.position == DutmalPosition::Bottom ? ascent - 1 - ascent * scale : ascent + (1 - ascent) * scale;
        const double side = ruby.align == DutmalAlign::Center ? 0.5 : ruby.align == DutmalAlign::Right;
        Line texts[] = {text_line(ruby.main_text, {}), text_line(ruby.sub_text, {scale, rise})};
        overlay(texts, std::max(texts[0].width(), texts[1].width()), side, {});
    }

    void operator()(const control::Compose& compose) const {
        const HwpxCharShape& look = context.styles.char_shape(shape);
        const double height = look.height.value;
        const Rect cell{0, -ascent * height, height, height};
        const bool is_framed = compose.circle_type.starts_with("SHAPE_");
        Block frame;
        if (is_framed) {
            Path path = excerpt(compose.circle_type).contains("CIRCLE") ? ellipse(cell) : rectangle(cell);
            frame.marks.push_back({Figure{std::move(path), {}, Pen{look.text_color, height / 25}}});
        }
        // Only framed characters shrink, by tenths: -3 gives 0.7, -8 is held at 0.4, and values
        // above 0 stay at 1.
        const double scale = is_framed ? std::clamp(1 + compose.char_sz / 10.0, 0.4, 1.0) : 1;
        // The rise keeps the middle of the smaller characters at the height where that of
        // full-size ones would be.
        const Script script{scale, (1 - scale) * (ascent - 0.5)};
        std::vector<Line> layers;
        const std::string text = excerpt(compose.compose_text);
        for (std::string_view rest = text; !rest.empty();) {
            // SPREAD sets the whole text as one layer, side by side; otherwise each character is a
            // layer of its own, and all are centered over each other.
            const std::size_t size = compose.compose_type == "SPREAD" ? rest.size() : character_size(rest);
            layers.push_back(text_line(rest.substr(0, size), script));
            // At least one byte goes each time, or a size of 0 would keep the loop running
            // forever.
            rest.remove_prefix(std::max<std::size_t>(size, 1));
        }
        overlay(layers, height, 0.5, std::move(frame));
    }

    // Catches the kinds without an overload above, which `std::visit` needs in order to compile;
    // they add nothing to the line.
    void operator()(const auto&) const {}

private:
    /// Calls the note in the line, and lays out its text.
    Parts add_note(const std::vector<Paragraph>& paragraphs, Step step, std::uint32_t number) const {
        std::string mark = std::to_string(number) + ")";
        line.add_text(mark, shape, {0.75, 0.25});
        // The model has no blank that stands alone behind the number.
        if (!paragraphs.empty() && !look_at_text(paragraphs[0], context.budget).starts_with(' ')) mark += ' ';
        // While this scope lives, faults in the note's text carry the note's step in their path.
        const PathScope scope(context.faults.path, {step});
        return lay_out_list(paragraphs, context.body.width, context, mark);
    }

    Line text_line(std::string_view text, Script script) const {
        context.budget.spend(price::thing);
        Line result(context);
        result.add_text(text, shape, script);
        return result;
    }

    /// Puts texts over each other as one object. `side` is 0 for the left and 1 for the right.
    void overlay(std::span<Line> texts, double width, double side, Block&& ground) const {
        for (Line& text : texts) {
            // With a width of 40, a text 10 wide starts at 0, 15 or 30 for a side of 0, 0.5 or 1.
            // A text wider than the room starts at 0.
            const double free = std::max(width - text.width(), 0.0);
            ground.add(std::move(text).set(width, Alignment::Left, true), {free * side, 0});
        }
        line.add_object(std::move(ground), width);
    }
};

}  // namespace

std::optional<std::string_view> shown_text(const RunContent& content) {
    const auto* control = std::get_if<Box<Control>>(&content);
    if (!control) return {};
    const auto text_of = []<class Kind>(const Kind& kind) -> std::optional<std::string_view> {
        if constexpr (std::same_as<Kind, control::Hyperlink>) return kind.text;
        else if constexpr (requires { kind.display_text; }) return kind.display_text;
        else return {};
    };
    return std::visit(text_of, **control);
}

void add_content(const RunContent& content, CharShapeIndex shape, Line& line, Block& block, Context& context) {
    if (const std::unique_ptr<Object> object = Object::lay_out(content, context)) {
        Block whole = object->take_all();
        // Objects are laid out from their top at y = 0; this lifts them so that the share `ascent`
        // of their height stands above the baseline.
        whole.move({0, -ascent * whole.height});
        line.add_object(std::move(whole), object->width());
    } else if (const auto* control = std::get_if<Box<Control>>(&content)) {
        std::visit(ControlSetter{shape, line, block, context}, **control);
    }
}

}  // namespace quirebox::pdf
