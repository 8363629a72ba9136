// Paragraphs: their characters, the controls between these, and their saved lines.
#include <algorithm>

#include "foundation/text.h"
#include "hwp5/projection/text_flow.h"
#include "hwp5/records/text.h"
#include "hwpx/mapping/saved_lines.h"

namespace quirebox::hwp5 {
namespace {

// ---- The characters below the blank

enum ControlCharacter : char16_t { FieldBegin = 3, FieldEnd = 4, Tab = 9, ParaBreak = 13 };

// Takes int values so that the lists can be written as plain numbers; the unit is widened for the
// comparison.
constexpr bool is_among(char16_t unit, std::initializer_list<int> units) { return std::ranges::count(units, unit) > 0; }

/// It stands for the next CtrlHeader of its paragraph. The ids of the two need not agree, and for memos they do not.
bool has_record(char16_t unit) { return record::is_wide(unit) && !is_among(unit, {4, 5, 6, 7, 8, 9, 19, 20}); }

/// What the model has for one of a single unit.
std::string text_of(char16_t unit) {
    // Neither leaves a mark in the text. The empty result tells read_narrow to record a lone blank
    // in the pieces instead, or nothing when the unit ends the text.
    if (unit == 0 || unit == ParaBreak) return {};
    if (unit == 24) return "-";
    if (unit == 30) return "\u00A0";
    return {static_cast<char>(unit)};
}

/// The entries of a record that is nothing but a list of them.
template <class Entry>
std::vector<Entry> parse_entries(const Hwp5Record* record, ProjectionContext& context) {
    std::vector<Entry> entries;
    // A missing record gives an empty list without a warning. One whose length is no multiple of
    // the entry size is skipped whole rather than read in part: with entries of 8 bytes, 20 bytes
    // would leave 4 over.
    if (record && record->data.size() % Entry::size != 0) {
        context.skip(*record);
    } else if (record) {
        entries.reserve(record->data.size() / Entry::size);
        FieldReader(record->data).list(entries, record->data.size() / Entry::size);
    }
    return entries;
}

// ---- From the text to runs

class TextReader {
public:
    TextReader(const Hwp5Record& paragraph, TextFlow& flow)
        : flow_(flow),
          record_(paragraph.child(RecordKind::ParaText)),
          bytes_(record_ ? record_->data : ""),
          shapes_(parse_entries<record::ParaCharShape>(paragraph.child(RecordKind::ParaCharShape), flow.context)),
          children_(paragraph.children()),
          next_child_(children_.begin()) {}

    // Goes through the text by UTF-16 units and through the child records by order, side by side.
    // Shapes are applied before the first unit, so that an empty text gets one too, and again
    // after each step, because a run takes its shape when it is added.
    void read() {
        follow_shapes();
        for (; place_ < size(); follow_shapes()) {
            const char16_t unit = unit_at(place_);
            if (unit >= u' ') read_characters();
            else if (!record::is_wide(unit)) read_narrow(unit);
            else if (place_ + TextPositions::control_width <= size()) read_wide(unit);
            else break;
        }
        // Compared in bytes: 7 bytes hold 3 units, and 6 is not 7. A wide control cut short leaves
        // place_ behind in the same way. Without a text record both sides are 0, so a null record_
        // is not followed. Headers that no character asked for are projected last, behind the
        // text.
        if (2 * place_ != bytes_.size()) flow_.context.skip(*record_);  // its last character is cut short
        while (!flow_.open_fields.empty()) end_field(flow_);
        while (const auto control = next_control()) project_controls(*control, flow_);
    }

private:
    std::size_t size() const { return bytes_.size() / 2; }
    char16_t unit_at(std::size_t place) const { return *read_little_endian<char16_t>(bytes_, 2 * place); }
    std::uint32_t last_run() const { return static_cast<std::uint32_t>(flow_.runs.size() - 1); }

    void follow_shapes() {
        // Several changes may be due at once, after a control that spans many units; the last of
        // them wins. next_shape_ then names the first change beyond place_, which read_characters
        // relies on.
        for (; next_shape_ < shapes_.size() && shapes_[next_shape_].position <= place_; ++next_shape_)
            flow_.shape = {shapes_[next_shape_].char_shape};
    }

    // Hands out the CtrlHeaders in order, each once, and passes over other children. read_wide and
    // the end of read share this position, so a call for a character without a record would shift
    // the pairing for the rest of the paragraph.
    std::optional<Hwp5Control> next_control() {
        while (next_child_ != children_.end()) {
            const Hwp5Record& child = *next_child_;
            ++next_child_;
            if (child.kind == RecordKind::CtrlHeader) return Hwp5Control(child);
        }
        return {};
    }

    /// Up to the next control character or shape, but never half a surrogate pair.
    void read_characters() {
        const std::size_t change = next_shape_ < shapes_.size() ? shapes_[next_shape_].position : size();
        // A low surrogate (0xDC00 to 0xDFFF) is taken in even at the change. With a pair at places
        // 4 and 5 and a change at 5, the text goes on to 6 and the new shape starts there.
        const auto goes_on = [&](std::size_t place) {
            const char16_t unit = unit_at(place);
            return unit >= u' ' && (place < change || (unit >= 0xDC00 && unit <= 0xDFFF));
        };
        const std::size_t begin = place_++;
        while (place_ < size() && goes_on(place_)) ++place_;
        add_text(utf8_from_utf16le(bytes_.substr(2 * begin, 2 * (place_ - begin))));
    }

    void read_narrow(char16_t unit) {
        ++place_;
        if (std::string text = text_of(unit); !text.empty()) add_text(std::move(text));
        else if (place_ < size()) flow_.pieces.push_back({.text = " "});  // it takes a place all the same
    }

    void read_wide(char16_t unit) {
        const std::string_view details = bytes_.substr(2 * place_ + 2, 12);
        place_ += TextPositions::control_width;
        if (unit == Tab) return add_tab(parse_leniently<record::InlineTab>(details));

        const std::size_t runs_before = flow_.runs.size();
        const std::optional<Hwp5Control> control = has_record(unit) ? next_control() : std::nullopt;
        // A piece with empty text is how remap_line_segs knows a control. It goes in before the
        // projection; if that takes the runs from 3 to 5, the piece then points to run 3, the
        // first one added.
        flow_.pieces.emplace_back();
        if (unit == FieldEnd) return end_field(flow_);
        if (unit == FieldBegin)
            begin_field(control ? &*control : nullptr, *read_little_endian<std::uint32_t>(details, 0), flow_);
        else if (control) project_controls(*control, flow_);
        if (flow_.runs.size() > runs_before) flow_.pieces.back().run = static_cast<std::uint32_t>(runs_before);
    }

    /// The run that text goes into now: the last one, unless something came between or the shape has changed.
    RunContent& text_run() {
        const bool follows_text = !flow_.pieces.empty() && !flow_.pieces.back().text.empty() &&
                                  flow_.pieces.back().run != TextPositions::no_run;
        // The order of the test matters: runs.back() is looked at only after a text piece that has
        // a run, so there is one.
        if (!follows_text || flow_.runs.back().char_shape_id != flow_.shape) flow_.add(std::string());
        return flow_.runs.back().content;
    }

    void add_text(std::string text) {
        RunContent& run = text_run();
        auto* plain = std::get_if<std::string>(&run);
        if (!plain) {
            // A run with tabs holds segments, and text behind a tab needs a new one. add_tab puts
            // in at least one, so back() has something to give.
            auto& segments = std::get<InlineText>(run).segments;
            if (!std::holds_alternative<std::string>(segments.back())) segments.push_back({std::string()});
            plain = &std::get<std::string>(segments.back());
        }
        *plain += text;
        flow_.pieces.push_back({last_run(), std::move(text)});
    }

    void add_tab(const record::InlineTab& record) {
        const InlineTabAttr tab{std::min<std::uint32_t>(record.width, HwpUnit::max), record.leader, record.type};
        if (tab == InlineTabAttr{}) return add_text("\t");
        RunContent& run = text_run();
        // The first tab with settings of its own turns a plain run into segments: "ab" and a tab
        // become the text "ab" followed by the tab. The string is moved out before run is
        // overwritten, as plain points into it.
        if (auto* plain = std::get_if<std::string>(&run)) {
            InlineText text;
            if (!plain->empty()) text.segments.push_back({std::move(*plain)});
            run = {std::move(text)};
        }
        std::get<InlineText>(run).segments.push_back({tab});
        flow_.pieces.push_back({last_run(), "\t"});
    }

    TextFlow& flow_;
    const Hwp5Record* record_;
    std::string_view bytes_;
    std::vector<record::ParaCharShape> shapes_;
    Siblings children_;
    Siblings::Iterator next_child_;
    // The place counts UTF-16 units, not bytes, as the positions of the shapes do.
    std::size_t place_ = 0, next_shape_ = 0;
};

// ---- Saved lines

/// None, with a warning, when they do not fit the text.
std::optional<LayoutCache> remap_line_segs(const Hwp5Record& paragraph, const TextFlow& flow) {
    const auto saved = parse_entries<record::ParaLineSeg>(paragraph.child(RecordKind::ParaLineSeg), flow.context);
    if (saved.empty()) return {};
    TextPositions positions(flow.runs);
    if (saved.size() > 1 || saved[0].textpos != 0) {  // else nothing needs to be counted
        for (const auto& [run, text] : flow.pieces) {
            if (text.empty()) positions.add_control(run);
            else positions.add_text(run, text);
        }
    }
    LayoutCache cache;
    cache.lines.reserve(saved.size());
    for (const record::ParaLineSeg& line : saved) {
        copy_line(line, cache.lines.emplace_back());
        // One line that does not fit discards the whole cache, including the lines already placed.
        if (auto fault = positions.place(cache.lines.back())) {
            flow.context.warnings.add(Hwp5Warning::LayoutCacheDropped, {std::move(*fault)});
            return {};
        }
    }
    return cache;
}

}  // namespace

void TextFlow::add(RunContent content) { runs.emplace_back(std::move(content), shape); }

void TextFlow::add(Control control) { add(Box<Control>(std::move(control))); }

std::optional<Paragraph> project_paragraph(const Hwp5Record& record, unsigned depth, ProjectionContext& context) {
    if (record.kind != RecordKind::ParaHeader) return {};
    const auto header = context.parse<record::ParaHeader>(&record);
    // The fate is set in either case, so that report_unread_text does not count the paragraph
    // again.
    record.fate = header ? Hwp5Record::Read : Hwp5Record::Dropped;
    if (!header) return {};

    TextFlow flow{depth, context};
    TextReader(record, flow).read();
    // A paragraph without text or controls still gets one run, in the shape that reading left in
    // the flow.
    if (flow.runs.empty()) flow.add(std::string());
    Paragraph paragraph{
        .para_shape_id = {header->para_shape},
        .column_break = bit(header->breaks, 3),
        .page_break = bit(header->breaks, 2),
        .style_id = unless_zero<StyleIndex>(header->style),
        .layout_cache = remap_line_segs(record, flow),
    };
    // Moved only now, because remap_line_segs above counts its positions against these runs.
    paragraph.runs = std::move(flow.runs);
    return paragraph;
}

std::vector<Paragraph> project_paragraph_list(Siblings records, unsigned depth, ProjectionContext& context) {
    std::vector<Paragraph> paragraphs;
    for (const Hwp5Record& record : records)
        if (auto paragraph = project_paragraph(record, depth + 1, context)) paragraphs.push_back(std::move(*paragraph));
    return paragraphs;
}

Paragraph empty_paragraph() { return {.runs = {Run{}}}; }

}  // namespace quirebox::hwp5
