// Fields. What stands in one is read as ordinary runs, so that nothing is lost whatever the field is. At its end the
// control that the model has for it takes them over.
#include <algorithm>
#include <iterator>
#include <span>
#include <utility>

#include "hwpx/mapping/field.h"
#include "hwpx/reader/paragraph.h"

namespace quirebox {
namespace {

bool is_range(const OpenField& field) { return field.begin->type == "BOOKMARK"; }
bool is_memo(const OpenField& field) { return field.begin->type == "MEMO"; }

control::Memo decode_memo(const HxFieldBegin& begin, TextFlow& flow) {
    control::Memo memo{.metadata = decode_memo_parameters(begin)};
    const PathScope scope(flow.context.path, {ParagraphPathSegment::Kind::Memo});
    if (begin.subList) memo.content = decode_sublist(*begin.subList, flow.nesting(), flow.context);
    return memo;
}

/// Keeps track of what stands in a field when its runs change places.
void follow(const OpenField& field, TextFlow& flow, auto new_place) {
    for (std::size_t i = field.first_content; i < flow.run_of_content.size(); ++i) {
        std::uint32_t& run = flow.run_of_content[i];
        if (run != TextPositions::no_run && run >= field.first_run)
            run = static_cast<std::uint32_t>(new_place(run - field.first_run));
    }
}

/// Attaches a memo, whose control stands before the field, to what is in the field.
void gather_anchor(const OpenField& field, TextFlow& flow) {
    const auto anchor = flow.runs.begin() + static_cast<std::ptrdiff_t>(field.first_run);
    auto& memo = std::get<control::Memo>(*std::get<Box<Control>>(std::prev(anchor)->content));
    memo.anchor_runs.assign(std::move_iterator(anchor), std::move_iterator(flow.runs.end()));
    flow.runs.erase(anchor, flow.runs.end());
    follow(field, flow, [&](std::size_t) { return field.first_run - 1; });
}

/// Says that a field is no field any more, though its text stays.
void lose_field(const OpenField& field, TextFlow& flow) {
    flow.context.leave_out(field.begin->type + " field, but not its text");
}

void link_each_text(std::span<Run> runs, const OpenField& field, TextFlow& flow) {
    const std::string url = std::get<control::Hyperlink>(*decode_field(*field.begin, "")).url;
    flow.context.parts.copy_room.spend(runs.size() * url.size());
    flow.context.parts.copy_room.count_objects(runs.size());
    for (Run& run : runs)
        if (is_text(run.content)) run.content = Box<Control>(Control{control::Hyperlink{*as_text(run.content), url}});
}

/// None when there is no text, or one that no hp:t holds.
SourceIndex gather_sources(std::span<const Run> inside, SourceNodes& nodes) {
    SourceIndex first;
    std::vector<const XmlNode*> further;
    for (const Run& run : inside) {
        if (!is_text(run.content)) continue;
        if (run.source.value == SourceIndex::none) return {};
        if (first.value == SourceIndex::none) first = run.source;
        else further.push_back(nodes[run.source.value]);
    }
    if (!further.empty()) nodes.further_texts.emplace(first.value, std::move(further));
    return first;
}

/// Whether a run holds a control whose words are part of the line.
bool shows_text(const Run& run) {
    const auto shows = []<class Kind>(const Kind& kind) {
        using namespace control;
        if constexpr (requires { kind.display_text; }) return true;
        else return is_one_of<Kind, Hyperlink, Memo, InlinePageNumber, Dutmal, Compose>;
    };
    const auto* control = std::get_if<Box<Control>>(&run.content);
    return control && std::visit(shows, **control);
}

/// Lets a control show the text in a field. It stands behind what else is there.
void gather_text(const OpenField& field, TextFlow& flow) {
    const std::span<Run> inside = std::span(flow.runs).subspan(field.first_run);
    const auto text_run = [](const Run& run) { return is_text(run.content); };
    const auto first = std::ranges::find_if(inside, text_run);
    // A control has one look and one place among the words of its line. Only links can be several.
    const auto divides = [&](const Run& run) {
        return text_run(run) ? run.char_shape_id != first->char_shape_id : shows_text(run);
    };
    if (std::any_of(first, inside.end(), divides)) {
        if (field.begin->type != "HYPERLINK") return lose_field(field, flow);
        return link_each_text(inside, field, flow);
    }

    std::string text;
    std::vector<std::size_t> places;
    const auto texts = static_cast<std::size_t>(std::ranges::count_if(inside, text_run));
    std::size_t next = field.first_run;
    for (const Run& run : inside) {
        if (text_run(run)) text += *as_text(run.content);
        places.push_back(text_run(run) ? flow.runs.size() - texts : next++);
    }
    std::optional<Control> control = decode_field(*field.begin, text);
    if (!control) return lose_field(field, flow);
    Run gathered{Box<Control>(std::move(*control)), field.shape};
    if (texts > 0) gathered.char_shape_id = first->char_shape_id;
    if (flow.context.sources) gathered.source = gather_sources(inside, *flow.context.sources);
    flow.runs.erase(std::remove_if(flow.runs.end() - std::ssize(inside), flow.runs.end(), text_run), flow.runs.end());
    flow.runs.push_back(std::move(gathered));
    follow(field, flow, [&](std::size_t run) { return places[run]; });
}

/// Gives up the fields from the given one on, as far as they have no end.
void leave_open(std::size_t from, TextFlow& flow) {
    while (flow.open_fields.size() > from) {
        const OpenField field = flow.open_fields.back();
        flow.open_fields.pop_back();
        if (is_memo(field)) gather_anchor(field, flow);
        else if (!is_range(field)) lose_field(field, flow);
        if (!field.begin->id.empty())
            flow.context.left_open[field.begin->id] = is_range(field) ? std::optional(field.begin->name) : std::nullopt;
    }
}

void end_range(const std::string& name, TextFlow& flow) { flow.add(control::Bookmark{name, BookmarkType::SpanEnd}); }

}  // namespace

unsigned TextFlow::nesting() const {
    return depth + static_cast<unsigned>(std::ranges::count_if(open_fields, is_memo));
}

void begin_field(const HxFieldBegin& begin, TextFlow& flow) {
    if (begin.type == "BOOKMARK") flow.add(control::Bookmark{begin.name, BookmarkType::SpanStart});
    if (begin.type == "MEMO") flow.add(decode_memo(begin, flow));
    flow.open_fields.push_back({&begin, flow.shape, flow.runs.size(), flow.run_of_content.size()});
    // What follows stands beside a field that would leave no room for more in it.
    const bool too_deep = is_memo(flow.open_fields.back()) && flow.nesting() >= max_nesting;
    if (too_deep || flow.open_fields.size() > max_nesting) leave_open(flow.open_fields.size() - 1, flow);
}

void end_field(const HxFieldEnd& end, TextFlow& flow) {
    auto& fields = flow.open_fields;
    const auto has_id = [&](const OpenField& field) { return field.begin->id == end.beginIDRef; };
    auto found = std::find_if(fields.rbegin(), fields.rend(), has_id);
    if (found == fields.rend()) {
        const auto earlier = flow.context.left_open.extract(end.beginIDRef);
        if (!earlier.empty()) {
            if (earlier.mapped()) end_range(*earlier.mapped(), flow);
            return;
        }
        found = fields.rbegin();  // not all programs number their ends
    }
    if (found == fields.rend()) return;

    const OpenField field = *found;
    const auto place = static_cast<std::size_t>(found.base() - fields.begin()) - 1;
    if (is_range(field)) {
        fields.erase(fields.begin() + static_cast<std::ptrdiff_t>(place));
        return end_range(field.begin->name, flow);
    }
    leave_open(place + 1, flow);
    fields.pop_back();
    if (is_memo(field)) gather_anchor(field, flow);
    else gather_text(field, flow);
}

void leave_fields_open(TextFlow& flow) { leave_open(0, flow); }

}  // namespace quirebox
