/*
 * Puts a control, an image or a caption back among the paragraphs read from its element. For a
 * control that is no note, the Filler visitor first moves into it what it can hold, then answers
 * with an Outcome: the control takes the place of the paragraphs, goes before them or is dropped.
 * The visitor may empty the list but leaves a paragraph in it, because the insertion that follows
 * copies shapes from the first one. Images and captions instead look for an object that already
 * fills a paragraph, and complete it.
 */
#include "markdown/reader/restore.h"

#include <algorithm>
#include <utility>

#include "foundation/text.h"

namespace quirebox::md {
namespace {

using Paragraphs = std::vector<Paragraph>;

// Null unless the object is the paragraph's one run, so any text beside it prevents a match.
template <class Object>
Object* sole(Paragraph& paragraph) {
    auto* box = paragraph.runs.size() == 1 ? std::get_if<Box<Object>>(&paragraph.runs[0].content) : nullptr;
    return box ? &**box : nullptr;
}

bool is_all_text(const Paragraphs& content) {
    return content.size() == 1 && std::ranges::all_of(content[0].runs, is_text, &Run::content);
}

/// A paragraph of nothing but the object, with the shapes that the content begins with.
Paragraph paragraph_of(RunContent object, const Paragraph& like) {
    // Reads the first run of `like`, which must therefore have one.
    Paragraph paragraph{.para_shape_id = like.para_shape_id};
    paragraph.runs.push_back({std::move(object), like.runs[0].char_shape_id});
    return paragraph;
}

void put_before(RunContent object, Paragraphs& content) {
    Paragraph paragraph = paragraph_of(std::move(object), content[0]);
    // A lone paragraph of empty text is dropped, or it would stay as an empty line behind the
    // object. Its shapes have been copied by then.
    if (is_all_text(content) && plain_text(content).empty()) content.clear();
    content.insert(content.begin(), std::move(paragraph));
}

void replace(RunContent object, Paragraphs& content) {
    content[0] = paragraph_of(std::move(object), content[0]);
    content.resize(1);
}

template <class Kind>
concept ShowsWhatItsRemarkSays = std::same_as<Kind, control::Dutmal> || std::same_as<Kind, control::Chart>;

// With DoesNotFit the control is given up and the paragraphs remain.
enum class Outcome : std::uint8_t { ReplacesContent, StandsBefore, DoesNotFit };

/// Gives a control what it holds.
struct Filler {
    Paragraphs& content;

    Outcome replaces_text() const { return is_all_text(content) ? Outcome::ReplacesContent : Outcome::DoesNotFit; }

    Outcome operator()(control::Hyperlink&) const { return Outcome::DoesNotFit; }  // addresses are checked in Markdown

    /// It shows as one pair of dollars. Anything else is somebody's text.
    Outcome operator()(control::Equation&) const {
        const std::string text = plain_text(content);
        const std::string_view shown = trimmed(text);
        // "$x$" fits, as the next dollar after the first is at 2, the last place. "$x$ or $y$"
        // does not, nor does a single "$", for which no second is found.
        const bool fits = shown.empty() || (shown[0] == '$' && shown.find('$', 1) == shown.size() - 1);
        return fits ? replaces_text() : Outcome::StandsBefore;
    }

    Outcome operator()(control::Group& group) const {
        const auto is_drawing = [](const auto& kind) {
            return requires { kind.placement; };
        };
        // Made before the children leave, since they may be all there is.
        Paragraph first = paragraph_of(std::string(), content[0]);
        std::erase_if(content, [&](Paragraph& paragraph) {
            Control* child = sole<Control>(paragraph);
            if (!child || !std::visit(is_drawing, *child)) return false;
            group.children.push_back(std::move(*child));
            return true;
        });
        // Keeps a paragraph for put_before to copy shapes from; being empty text, it is then
        // cleared there, and the group stands alone.
        if (content.empty()) content.push_back(std::move(first));
        return Outcome::StandsBefore;
    }

    template <class Kind>
    Outcome operator()(Kind& kind) const {
        if constexpr (ShowsWhatItsRemarkSays<Kind>) return replaces_text();
        // The text is set even if the content turns out not to be all text; the control is then
        // dropped with it.
        if (auto* text = shown_text(kind)) {
            *text = plain_text(content);
            return replaces_text();
        }
        auto* paragraphs = held_paragraphs(kind);
        if (!paragraphs) return Outcome::StandsBefore;
        // The holder keeps the first shapes, as the paragraphs themselves move into the control.
        Paragraph holder = paragraph_of(std::string(), content[0]);
        *paragraphs = std::exchange(content, {std::move(holder)});
        return Outcome::ReplacesContent;
    }
};

std::optional<Caption>* caption_of(Paragraph& paragraph) {
    if (Table* table = sole<Table>(paragraph)) return &table->caption;
    Control* control = sole<Control>(paragraph);
    const auto member = [](auto& kind) -> std::optional<Caption>* {
        if constexpr (requires { kind.caption; }) return &kind.caption;
        return nullptr;
    };
    return control ? std::visit(member, *control) : nullptr;
}

}  // namespace

void restore(Control control, Paragraphs& content) {
    // A note only takes over a footnote that fills the first paragraph. Otherwise it is dropped.
    if (std::visit([]<class Kind>(const Kind&) { return IsNote<Kind>; }, control)) {
        Control* reference = sole<Control>(content[0]);
        if (reference && std::holds_alternative<control::Footnote>(*reference)) *reference = std::move(control);
        return;
    }
    // Must run before the control is moved into its box below, because the visitor fills this very
    // one.
    const Outcome outcome = std::visit(Filler{content}, control);
    if (outcome == Outcome::StandsBefore) put_before(Box(std::move(control)), content);
    else if (outcome == Outcome::ReplacesContent) replace(Box(std::move(control)), content);
}

void restore(Image image, Paragraphs& content) {
    Image* shown = sole<Image>(content[0]);
    if (!shown) return put_before(Box(std::move(image)), content);
    // Only the size comes from the remark; the rest of the image is as it was read.
    shown->width = image.width;
    shown->height = image.height;
}

void restore(Caption caption, Paragraphs& content) {
    // A top caption precedes its object, so the object is last; for the other sides it is first.
    // With Top, {a, b, table} becomes a table whose caption holds a and b.
    const auto object = caption.side == CaptionSide::Top ? content.end() - 1 : content.begin();
    std::optional<Caption>* place = caption_of(*object);
    if (!place || *place || content.size() < 2) return;
    // `place` points into the object and is used after this move, so moving a paragraph must leave
    // its object at the same address.
    Paragraph holder = std::move(*object);
    content.erase(object);
    caption.paragraphs = std::exchange(content, {});
    *place = std::move(caption);
    content.push_back(std::move(holder));
}

}  // namespace quirebox::md
