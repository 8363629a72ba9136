// Fields. Their commands are the same as in packages, so what they mean is said in hwpx/mapping/field.h.
#include "hwpx/mapping/field.h"

#include <algorithm>
#include <iterator>
#include <span>

#include "foundation/text.h"
#include "hwp5/projection/text_flow.h"
#include "hwp5/records/text.h"
#include "hwpx/error.h"

namespace quirebox::hwp5 {
namespace {

// These kinds have branches of their own below. The others stand only in the table: their commands
// are checked by length alone, and decode_field makes their controls.
constexpr std::uint32_t bookmark = id_of("%bmk"), click_here = id_of("%clk"), date_code = id_of("%dte"),
                        hyperlink = id_of("%hlk"), memo = id_of("%%me"), cross_ref = id_of("%xrf");

// ---- The kinds of fields, and what is said when one cannot be kept

struct FieldKind {
    std::uint32_t id;
    std::string_view subject, lacks;
    std::string_view control{}, damage{};  ///< of a warning of its own about a damaged record
    std::size_t most_units = any_units;    ///< in the command
};

// clang-format off
constexpr FieldKind kinds[] = {
    {memo,          "field.memo",          "memo placeholder unavailable for inline anchor"},
    {bookmark,      "field.bookmark_span", "bookmark span name unavailable"},
    {hyperlink,     "field.hyperlink",     "hyperlink url unavailable"},
    {click_here,    "field.clickhere",     "click-here press-field metadata unavailable",
                    "clickhere",           "malformed %clk CtrlHeader payload ({}); dropping press-field metadata", 32768},
    {date_code,     "field.date_code",     "date-code field metadata unavailable",
                    "date_code_field",     "malformed %dte CtrlHeader payload; dropping date-code field", 1024},
    {id_of("%pat"), "field.path",          "path field metadata unavailable",
                    "path_field",          "malformed %pat CtrlHeader payload; dropping path field", 256},
    {id_of("%smr"), "field.summary",       "summary auto-field metadata unavailable",
                    "summary_field",       "malformed %smr CtrlHeader payload; dropping auto-field", 1024},
    {cross_ref,     "field.crossref",      "cross-reference payload unavailable for inline anchor",
                    "crossref",            "malformed %xrf CtrlHeader payload; dropping cross-reference", 1024},
};
// clang-format on

const FieldKind* find_kind(std::uint32_t id) {
    const auto* kind = std::ranges::find(kinds, id, &FieldKind::id);
    return kind == std::end(kinds) ? nullptr : kind;
}

void keep_only_text(const FieldKind& kind, std::string_view why, ProjectionContext& context) {
    context.fall_back(kind.subject, "{}; preserving only visible text", why);
}

// ---- Commands

/// "?target;1;2;3;4;": the kind of the target, what is shown of it, whether that is a link, and how the link opens.
std::optional<control::CrossRef> read_reference(std::string_view command) {
    // take_until cuts what it returns off the command, with the separator. Of "?a;1;2;3;4;" the
    // loop finds "1;2;3;4;" and leaves nothing.
    const std::string_view target = take_until(';', command);
    if (!target.starts_with('?') || !command.ends_with(';')) return {};
    std::array<std::uint8_t, 4> codes;
    for (std::uint8_t& code : codes) {
        const auto number = read_number<std::uint8_t>(take_until(';', command));
        if (!number) return {};
        code = *number;
    }
    // A fifth part is refused: "?a;1;2;3;4;5;" still has "5;" left here.
    if (!command.empty()) return {};
    // The fourth code has to be a number, but its value goes no further.
    return reference_with_codes(target.substr(1), codes[0], codes[1], codes[2] != 0);
}

/// Takes "name:wstring:2:ab" off a command, if it begins so.
bool take_counted_text(std::string_view name, std::string_view& command) {
    if (take_until(':', command) != name || take_until(':', command) != "wstring") return false;
    const auto units = read_number<std::size_t>(take_until(':', command));
    // The count is in UTF-16 units, not bytes, so first_units has to find how much to remove.
    // After "Direction:wstring:2:" the rest "ab HelpState:" loses "ab" and begins with the space
    // that is_click_here expects.
    if (!units || *units > utf16_length(command)) return false;
    command.remove_prefix(first_units(command, *units).size());
    return true;
}

// Each call goes on where the one before stopped, so the parts must come in this order. The number
// after "set" has to be readable but is compared with nothing, and what follows the help text is
// not looked at.
bool is_click_here(std::string_view command) {
    return take_until(':', command) == "Clickhere" && take_until(':', command) == "set" &&
           read_number<std::uint64_t>(take_until(':', command)) && take_counted_text("Direction", command) &&
           take_counted_text(" HelpState", command);
}

// The slash of the prefix is one of the six.
bool is_memo(std::string_view command) { return command.starts_with("MEMO/") && std::ranges::count(command, '/') >= 6; }

/// The command, or what is wrong with the record.
std::expected<std::string, std::string_view> read_command(const FieldKind& kind, std::string_view data) {
    auto header = parse_record<record::FieldHeader>(data);
    if (!header)
        return std::unexpected(data.size() < 15 ? "payload shorter than fixed 19-byte minimum"
                                                : "declared command length overruns payload");
    const std::string& command = header->command;
    if (utf16_length(command) > kind.most_units) return std::unexpected("command length exceeds allocation cap");
    if (kind.id == click_here && !is_click_here(command))
        return std::unexpected("command does not match Clickhere:set grammar");
    // The reason is empty because no warning shows it: a memo has none of its own, and that for
    // cross-references has no place for a reason.
    if ((kind.id == cross_ref && !read_reference(command)) || (kind.id == memo && !is_memo(command)))
        return std::unexpected("");
    return std::move(header->command);
}

// ---- Begins

std::string name_of_click_here(const Hwp5Control& control, ProjectionContext& context) {
    // A field without a name is still kept, so this warns and gives an empty one. The warning
    // tells a CtrlData record that gave no name from one that is absent.
    if (auto name = name_of(control)) return std::move(*name);
    context.fall_back(
        "field.clickhere",
        control.record.child(RecordKind::CtrlData)
            ? "malformed %clk name sub-record (0x57); keeping the press-field with name=None"
            : "%clk press-field missing its trailing 0x57 name sub-record; keeping the field with name=None");
    return {};
}

/// Fills in what the record says, or tells that it is of no use.
bool read_field(const FieldKind& kind, const Hwp5Control& control, OpenField& field, ProjectionContext& context) {
    auto command = read_command(kind, control.data);
    if (!command) {
        // This comes on top of the fallback that begin_field reports for every false. Kinds with
        // no control in the table get just that one.
        if (!kind.control.empty()) context.drop(kind.control, kind.damage, command.error());
        return false;
    }
    field.command = std::move(*command);
    if (kind.id == click_here) field.name = name_of_click_here(control, context);
    // The name comes from the CtrlData record, not from the command. Without it the two ends of a
    // span could not be matched, so the field is refused.
    if (kind.id == bookmark) field.name = name_of(control).value_or("");
    return kind.id != bookmark || !field.name.empty();
}

control::Memo project_memo(const OpenField& field, TextFlow& flow) {
    control::Memo result{.metadata = decode_memo_parameters(field_with_command(memo, field.command))};
    // extract takes the entry out of the map, so its text goes to one memo. If neither map has it,
    // the memo is kept with its metadata and no content.
    auto text = flow.context.current.memo_texts.extract(result.metadata.number);
    if (text.empty()) text = flow.context.last_memo_texts.extract(result.metadata.number);
    if (text.empty()) flow.context.drop("memo", "no content cluster for memo_id={}", result.metadata.number);
    else result.content = project_paragraph_list(text.mapped(), flow.depth, flow.context);
    return result;
}

// ---- Ends

/// From its begin on, all of a field belongs to one run now.
void gather_pieces(const OpenField& field, TextFlow& flow) {
    // Pieces name their run by index. When runs 3 to 5 become run 3, a piece that still said 5
    // would mean a later run or none.
    for (TextPiece& piece : std::span(flow.pieces).subspan(field.first_piece))
        piece.run = static_cast<std::uint32_t>(field.first_run);
}

/// Attaches a memo, whose control is the first run of its field, to the others.
void gather_anchor(const OpenField& field, TextFlow& flow) {
    // first_run was noted before the memo was added, so it is the memo itself, and the runs to
    // attach start one behind it.
    const auto anchor = flow.runs.begin() + static_cast<std::ptrdiff_t>(field.first_run) + 1;
    auto& attached = std::get<control::Memo>(*std::get<Box<Control>>(std::prev(anchor)->content));
    attached.anchor_runs.assign(std::move_iterator(anchor), std::move_iterator(flow.runs.end()));
    // Moving leaves the emptied runs in place, so they have to be erased as well. The memo is then
    // the last run.
    flow.runs.erase(anchor, flow.runs.end());
    gather_pieces(field, flow);
    // Takes back what begin_field added for the inside of the memo.
    --flow.depth;
}

void warn_of_tabs(const RunContent& content, ProjectionContext& context) {
    const auto* text = std::get_if<InlineText>(&content);
    if (!text) return;
    for (const InlineSegment& segment : text->segments)
        if (const auto* tab = std::get_if<InlineTabAttr>(&segment))
            context.fall_back("inline_tab.attributes",
                              "inline <hp:tab> attributes dropped (no run carrier): width={} leader={} tab_type={}",
                              tab->width.value, tab->leader, tab->tab_type);
}

Control control_of(const OpenField& field, const std::string& text) {
    if (field.id == date_code) return control::DateCodeField{field.command.starts_with('T'), text};
    if (field.id == cross_ref) {
        // read_command lets through only what read_reference accepts, so there is a value here.
        control::CrossRef reference = read_reference(field.command).value();
        reference.display_text = text;
        return {std::move(reference)};
    }
    HxFieldBegin begin = field_with_command(field.id, field.command);
    begin.name = field.name;
    // A kind added to the table without a branch above must be known to decode_field, or value()
    // throws.
    return decode_field(begin, text).value();
}

/// Lets a control show the text in a field, if there is nothing but text.
void gather_text(const OpenField& field, TextFlow& flow) {
    const std::span<const Run> inside = std::span(flow.runs).subspan(field.first_run);
    // An inner field ends first and may be a control by now: of a hyperlink around a date code,
    // the date code is kept and the hyperlink leaves only its runs. An empty field passes this
    // test.
    if (!std::ranges::all_of(inside, [](const Run& run) { return is_text(run.content) && !run.counted; }))
        return keep_only_text(*find_kind(field.id), "the field holds an object or another field", flow.context);
    // An empty link or reference is left out without a warning. Other kinds go on with an empty
    // text.
    if (inside.empty() && (field.id == hyperlink || field.id == cross_ref)) return;

    std::string text;
    for (const Run& run : inside) {
        text += *as_text(run.content);
        warn_of_tabs(run.content, flow.context);
    }
    // Must be read before the resize, which destroys the runs that `inside` looks at.
    const CharShapeIndex shape = inside.empty() ? field.shape : inside[0].char_shape_id;
    flow.runs.resize(field.first_run);
    flow.add(control_of(field, text));
    flow.runs.back().char_shape_id = shape;
    gather_pieces(field, flow);
}

}  // namespace

std::optional<std::string> name_of(const Hwp5Control& control) {
    const Hwp5Record* data = control.record.child(RecordKind::CtrlData);
    auto parsed = parse_record<record::ControlName>(data ? data->data : "");
    if (!parsed) return {};
    return std::move(parsed->name);
}

void begin_field(const Hwp5Control* control, std::uint32_t id_in_text, TextFlow& flow) {
    // The indexes are noted before anything is added. The caller must have added a piece already,
    // as the last one counts as the first of the field; with none the subtraction would wrap
    // around.
    OpenField field{.shape = flow.shape, .first_run = flow.runs.size(), .first_piece = flow.pieces.size() - 1};
    // A memo may have a control with the id %unk, and then the id in the text decides. Otherwise
    // that of the control goes first.
    const bool is_memo = control && control->id == id_of("%unk") && id_in_text == memo;
    const FieldKind* kind = find_kind(control && !is_memo ? control->id : id_in_text);
    if (!kind) {
        if (control) project_controls(*control, flow);
    } else if (flow.open_fields.size() >= max_nesting || (kind->id == memo && flow.depth >= max_nesting)) {
        keep_only_text(*kind, filled("field nesting exceeds depth cap {}", max_nesting), flow.context);
    } else if (!control || !read_field(*kind, *control, field, flow.context)) {
        keep_only_text(*kind, kind->lacks, flow.context);
    } else {
        field.id = kind->id;
    }

    if (field.id == bookmark) flow.add(control::Bookmark{field.name, BookmarkType::SpanStart});
    if (field.id == memo) {
        // The memo has to be the first run of its field, where gather_anchor looks for it. Its own
        // paragraphs are projected at the old depth; what it is anchored to counts as one deeper.
        flow.add(project_memo(field, flow));
        ++flow.depth;
    }
    // Pushed even when the field is not kept, then with id 0. Each end takes one entry off, and
    // without this one it would close the field around it.
    flow.open_fields.push_back(std::move(field));
}

void end_field(TextFlow& flow) {
    if (flow.open_fields.empty()) return;  // it has ended with the paragraph in which it began
    // The field begun last ends first. Those still open began at the same run or earlier, so their
    // first_run stays valid when this one shortens the runs.
    const OpenField field = std::move(flow.open_fields.back());
    flow.open_fields.pop_back();
    if (field.id == bookmark) flow.add(control::Bookmark{field.name, BookmarkType::SpanEnd});
    else if (field.id == memo) gather_anchor(field, flow);
    else if (field.id != 0) gather_text(field, flow);
}

}  // namespace quirebox::hwp5
