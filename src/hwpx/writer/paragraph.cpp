// Paragraphs: their runs, what these hold, and their saved lines.
#include <algorithm>
#include <iterator>
#include <utility>

#include "foundation/text.h"
#include "hwpx/mapping/field.h"
#include "hwpx/mapping/saved_lines.h"
#include "hwpx/writer/control.h"
#include "hwpx/writer/part.h"

namespace quirebox {
namespace {

// The check has to come before the cast, which would silently cut a number above 32 bits to
// another, existing-looking one.
std::uint32_t reference(std::string_view attribute, const auto& index) {
    check_reference(attribute, index.value);
    return static_cast<std::uint32_t>(index.value);
}

// Flattens the segments into one list of parts in their order. Tabs that carry their own width and
// leader are written from these; plain strings go through encode_text.
HxText encode_segments(const InlineText& text, EncodeContext& context) {
    HxText wire;
    for (const InlineSegment& segment : text.segments) {
        if (const auto* tab = std::get_if<InlineTabAttr>(&segment)) {
            wire.parts.emplace_back(HxTab{tab->width.value, tab->leader, tab->tab_type});
            continue;
        }
        HxText plain = encode_text(std::get<std::string>(segment), context);
        std::ranges::move(plain.parts, std::back_inserter(wire.parts));
    }
    return wire;
}

// ---- Runs

/// The controls before and behind what is in a field.
std::pair<Box<HxCtrl>, Box<HxCtrl>> encode_ends(HxFieldBegin begin, ObjectIds& ids) {
    // The end repeats the id and `fieldid` of the begin, which is how the two are matched. It has
    // to be made before `begin` is moved away.
    begin.id = std::to_string(ids.next());
    const HxFieldEnd end{begin.id, begin.fieldid};
    return {HxCtrl{.fieldBegin = Box(std::move(begin))}, HxCtrl{.fieldEnd = Box(end)}};
}

// Visits the content of one run and appends what it becomes to `runs`, in the look `shape`. Most
// content gives one run; a memo may give several, and content that is left out gives none but a
// warning.
struct RunEncoder {
    std::uint32_t shape;
    unsigned depth;
    EncodeContext& context;
    std::vector<HxRun>& runs;

    void operator()(const std::string& text) const { put(encode_text(text, context)); }
    void operator()(const InlineText& text) const { put(encode_segments(text, context)); }
    void operator()(const Box<Table>& table) const { put(Box(encode_object(*table, depth, context))); }
    void operator()(const Box<Image>& image) const { put(Box(encode_object(*image, depth, context))); }
    // A control is a variant itself, so the same encoder visits it once more and lands in one of
    // the overloads below.
    void operator()(const Box<Control>& control) const { std::visit(*this, *control); }

    template <class Kind>
    void operator()(const Kind& control) const {
        // The branches are tried in this order: object, characters, hp:ctrl, field. A kind without
        // any of the first three encoders is taken for a field, so a new kind needs an overload of
        // its own or one of encode_field.
        if constexpr (requires { encode_object(control, depth, context); }) {
            put(Box(encode_object(control, depth, context)));
        } else if constexpr (requires { encode_characters(control); }) {
            put(Box(encode_characters(control)));
        } else if constexpr (requires { encode_control(control, depth, context); }) {
            if (auto wire = encode_control(control, depth, context)) put(Box(std::move(*wire)));
            else context.leave_out("a number of unknown kind");
        } else {
            FieldParts field = encode_field(control);
            auto [begin, end] = encode_ends(std::move(field.begin), context.ids);
            put(std::move(begin), encode_text(field.text, context), std::move(end));
            if (field.is_computed) runs.back().content.emplace_back(HxText{});
        }
    }

    void operator()(const control::Bookmark& bookmark) const {
        if (bookmark.bookmark_type == BookmarkType::Point)
            return put(Box(HxCtrl{.bookmark = Box(HxBookmark{bookmark.name})}));
        if (bookmark.bookmark_type == BookmarkType::SpanStart) {
            // Begin and end are made together so that they share an id, but the end waits in the
            // context under the bookmark's name. It can therefore close in a later run or
            // paragraph. A second start of the same name replaces the waiting end.
            auto [begin, end] = encode_ends(encode_field(bookmark).begin, context.ids);
            context.open_ranges[bookmark.name] = **end->fieldEnd;
            return put(std::move(begin));
        }
        // `extract` also removes the entry, so a repeated end finds nothing and is left out with a
        // warning.
        const auto end = context.open_ranges.extract(bookmark.name);
        if (!end.empty()) put(Box(HxCtrl{.fieldEnd = Box(end.mapped())}));
        else context.leave_out("the end of bookmark range \"" + bookmark.name + "\" without its begin");
    }

    void operator()(const control::Memo& memo) const {
        // The memo's own text travels inside the begin of the field; the text it is attached to
        // follows between begin and end.
        HxFieldBegin field = encode_field(memo).begin;
        {
            const PathScope scope(context.path, {ParagraphPathSegment::Kind::Memo});
            field.subList = encode_sub_list(memo.content, "TOP", depth, context);
        }
        auto [begin, end] = encode_ends(std::move(field), context.ids);
        put(std::move(begin));
        std::vector<HxRun> anchor;
        // Collected apart, since these runs are still to be joined to the memo's. The greater
        // depth makes memos nested in anchors count towards the nesting limit.
        for (const Run& run : memo.anchor_runs) encode_run(run, depth + 1, context, anchor);
        if (anchor.empty()) anchor.push_back({shape, {HxText{}}});
        // The end has the memo's look. With look 3 and anchor runs of looks 3 and 5, the result is
        // a run 3 with begin and text, a run 5, and a run 3 with the end.
        anchor.push_back({shape, {std::move(end)}});
        for (HxRun& run : anchor) join(std::move(run));
    }

    void operator()(const control::Unknown& control) const { context.leave_out("control \"" + control.tag + "\""); }

private:
    // The contents go into one run in the order of the arguments, as the comma fold runs from left
    // to right; field begin, text and end depend on that.
    template <class... Content>
    void put(Content... content) const {
        HxRun& run = runs.emplace_back();
        run.charPrIDRef = shape;
        (run.content.emplace_back(std::move(content)), ...);
    }

    /// Text under a memo stays in the memo's own run while it looks the same.
    void join(HxRun run) const {
        // There is a last run to compare with, because the memo has put its begin before it joins
        // anything.
        if (runs.back().charPrIDRef != run.charPrIDRef) return runs.push_back(std::move(run));
        std::ranges::move(run.content, std::back_inserter(runs.back().content));
    }
};

/// `run_of` names the run of the model that each of the written ones is from.
TextPositions text_positions(const Paragraph& paragraph, const HxParagraph& wire,
                             const std::vector<std::uint32_t>& run_of) {
    // Repeats the run's number for each of its contents. Runs with 2, 1 and 3 contents from
    // no_run, 0 and 1 give no_run twice, 0 once and 1 three times.
    std::vector<std::uint32_t> run_of_content;
    for (std::size_t i = 0; i < wire.run.size(); ++i)
        run_of_content.insert(run_of_content.end(), wire.run[i].content.size(), run_of[i]);
    return text_positions(wire, run_of_content, paragraph.runs);
}

/// The saved lines, or none with a warning.
std::optional<HxLineSegArray> encode_lines(const Paragraph& paragraph, const HxParagraph& wire,
                                           const std::vector<std::uint32_t>& run_of, EncodeContext& context) {
    // The caller has made sure that there is a layout cache.
    const std::vector<LineSeg>& saved = paragraph.layout_cache->lines;
    // Most paragraphs have one line, which starts where they do: nothing needs to be counted.
    const bool one_start = saved.size() == 1 && saved[0].start == LineStart{};
    const TextPositions positions = one_start ? TextPositions(paragraph.runs) : text_positions(paragraph, wire, run_of);

    HxLineSegArray lines;
    lines.lineseg.reserve(saved.size());
    for (const LineSeg& line : saved) {
        // One line without a start drops the whole array, including lines already copied, as a
        // part of the lines would not describe the paragraph.
        if (!line.start) {
            context.warnings.push_back(LayoutCacheDropped{context.path, "nothing says where its lines start"});
            return {};
        }
        copy_line(line, lines.lineseg.emplace_back());
        lines.lineseg.back().textpos = positions.find(*line.start);
    }
    return lines;
}

}  // namespace

void encode_run(const Run& run, unsigned depth, EncodeContext& context, std::vector<HxRun>& runs) {
    const std::uint32_t shape = reference("charPrIDRef", run.char_shape_id);
    context.copy_room.count_objects(!is_text(run.content));
    const auto* text = std::get_if<std::string>(&run.content);
    // A counted run whose text reads as a 32-bit number becomes an automatic number, so "3" is
    // written as one. Text such as "iii" does not parse and stays plain text.
    if (const auto number = run.counted && text ? read_number<std::uint32_t>(*text) : std::nullopt)
        runs.push_back({shape, {Box(encode_number(wire_name(*run.counted), *number))}});
    else std::visit(RunEncoder{shape, depth, context, runs}, run.content);
}

HxParagraph encode_paragraph(const Paragraph& paragraph, std::size_t index, unsigned depth, EncodeContext& context) {
    // A missing style falls back to the default index. One that is too large is capped here, while
    // shape references go through check_reference.
    const std::uint64_t style = paragraph.style_id.value_or(StyleIndex{}).value;
    HxParagraph wire{
        .id = std::to_string(index),
        .paraPrIDRef = reference("paraPrIDRef", paragraph.para_shape_id),
        .styleIDRef = static_cast<std::uint32_t>(std::min<std::uint64_t>(style, UINT32_MAX)),
        .pageBreak = paragraph.page_break,
        .columnBreak = paragraph.column_break,
    };
    wire.run.reserve(paragraph.runs.size() + 1);
    // The opening takes the look of the first run, so that a note's number looks like its text.
    const std::uint32_t first_shape =
        paragraph.runs.empty() ? 0 : reference("charPrIDRef", paragraph.runs[0].char_shape_id);
    // The exchange leaves `opening` empty before any run is encoded; paragraphs nested in this one
    // would otherwise write it again.
    if (!context.opening.empty()) wire.run.push_back({first_shape, std::exchange(context.opening, {})});
    std::vector run_of(wire.run.size(), TextPositions::no_run);
    run_of.reserve(wire.run.capacity());
    // The index of the first run that comes from the model: 1 behind an opening, else 0.
    const std::size_t first = wire.run.size();

    for (std::uint32_t i = 0; i < paragraph.runs.size(); ++i) {
        encode_run(paragraph.runs[i], depth, context, wire.run);
        // encode_run may append none, one or several, and the new places are filled with `i`. One
        // run for text and three for a memo behind it give 0, 1, 1, 1.
        run_of.resize(wire.run.size(), i);
    }
    if (wire.run.size() == first) wire.run.push_back({first_shape});  // no paragraph is without a run
    // Goes behind the contents of the model's first run, not into the opening, whose last content
    // the note encoder takes off again.
    if (paragraph.heading_level) wire.run[first].content.emplace_back(HxTitleMark{});
    run_of.resize(wire.run.size());
    // Comes last because positions are counted over the finished contents, with the opening and
    // the title mark among them.
    if (context.write_saved_lines && paragraph.layout_cache)
        wire.linesegarray = encode_lines(paragraph, wire, run_of, context);
    return wire;
}

HxSubList encode_sub_list(const std::vector<Paragraph>& paragraphs, std::string_view vert_align, unsigned depth,
                          EncodeContext& context) {
    // Throws for lists nested too deep before going further down; the paragraphs get `depth + 1`,
    // so tables and notes in them count on from here.
    check_nesting("sublist", depth);
    HxSubList list{.textDirection = "HORIZONTAL", .lineWrap = "BREAK", .vertAlign = std::string(vert_align)};
    list.p.reserve(paragraphs.size());
    for (std::size_t i = 0; i < paragraphs.size(); ++i) {
        // The index serves the path that warnings carry and the paragraph's id, which thus starts
        // at 0 in each list.
        const PathScope scope(context.path, {ParagraphPathSegment::Kind::NestedParagraph, i});
        list.p.push_back(encode_paragraph(paragraphs[i], i, depth + 1, context));
    }
    return list;
}

}  // namespace quirebox
