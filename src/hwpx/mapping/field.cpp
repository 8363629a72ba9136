/*
 * Translates between the begin tags of HWPX fields, with their parameters, and the controls of the
 * model. decode_field looks the type up in a table of forms and calls the decoder found there;
 * decoders prefer a parameter of its own and fall back on the command string where one is missing.
 * The encode_field overloads gather the parameters, and make_field adds the fixed attributes from
 * the same table. Bookmarks and memos hold runs, so decode_field gives nothing for them, and
 * decode_memo_parameters reads the data of a memo instead.
 */
#include "hwpx/mapping/field.h"

#include <algorithm>
#include <chrono>
#include <cstdint>
#include <initializer_list>
#include <utility>

#include "foundation/iso_time.h"
#include "foundation/message.h"
#include "foundation/text.h"
#include "hwpx/error.h"
#include "xml/characters.h"

namespace quirebox {
namespace {

// ---- Types

using Decode = Control (*)(const HxFieldBegin& field, const std::string& text);

/// One type of field. Its code is its name in HWP 5.0 files; the four letters as one number are the fieldid.
struct FieldForm {
    std::string_view type, code;
    std::string_view editable, dirty, zorder;
    Decode decode;  ///< null for fields that hold runs
    bool is_computed = false;

    std::uint32_t number() const {
        std::uint32_t letters = 0;
        // Each letter pushes the earlier ones up by 8 bits: "%clk" is 0x25636C6B, or 627272811. An
        // empty code gives 0. The cast keeps a letter above 0x7F from spreading its sign over the
        // bits before it.
        for (const char letter : code) letters = letters << 8 | static_cast<unsigned char>(letter);
        return letters;
    }
};

// Declared ahead because the table of forms needs their addresses.
Control decode_link(const HxFieldBegin&, const std::string&);
Control decode_reference(const HxFieldBegin&, const std::string&);
Control decode_path(const HxFieldBegin&, const std::string&);
Control decode_summary(const HxFieldBegin&, const std::string&);
Control decode_form_field(const HxFieldBegin&, const std::string&);

// clang-format off
constexpr FieldForm forms[] = {
    {"CLICK_HERE",  "%clk", "1", "0", "-1", decode_form_field},
    {"HYPERLINK",   "%hlk", "0", "0", "-1", decode_link},
    {"CROSSREF",    "%xrf", "0", "0", "-1", decode_reference},
    {"PATH",        "%pat", "0", "0", "-1", decode_path, true},
    {"SUMMERY",     "%smr", "1", "0", "-1", decode_summary, true},
    {"BOOKMARK",    "%bmk", "0", "0", "-1", nullptr},
    {"MEMO",        "%%me", "1", "1", "1",  nullptr},
    // Only read:
    {"DATE",        "",     "",  "",  "",   decode_form_field},
    {"TIME",        "",     "",  "",  "",   decode_form_field},
    {"PAGE_NUM",    "",     "",  "",  "",   decode_form_field},
    {"USER_INFO",   "",     "",  "",  "",   decode_form_field},
    {"DOC_SUMMARY", "",     "",  "",  "",   decode_form_field},
};
// clang-format on

const FieldForm* find_form(std::string_view type) {
    // Types are compared exactly, including case.
    const auto* form = std::ranges::find(forms, type, &FieldForm::type);
    return form == std::end(forms) ? nullptr : form;
}

/// What the command of a summary field asks for.
struct SummaryToken {
    std::string_view token;
    FieldType field;
    std::string_view editable;
    bool shows_hint;  ///< while it has no text
};

// Searched by token in reading and by field in writing, so either may stand here once only. The
// editable value replaces the one that the SUMMERY form gives.
constexpr SummaryToken summary_tokens[] = {
    {"$title", FieldType::Title, "0", true},
    {"$author", FieldType::Author, "0", true},
    {"$lastsaveby", FieldType::LastSavedBy, "1", true},
    {"$createtime", FieldType::CreatedTime, "1", false},
    {"$modifiedtime", FieldType::ModifiedTime, "1", false},
};

// ---- Parameters

HxFieldParameter text_parameter(std::string_view name, std::string_view value) {
    // The alternative is picked by its index, so these three functions depend on the order of the
    // types in the variant: text, integer, boolean.
    return HxFieldParameter(std::in_place_index<0>, HxStringParam{std::string(name), {}, std::string(value)});
}
HxFieldParameter number_parameter(std::string_view name, std::uint32_t value) {
    return HxFieldParameter(std::in_place_index<1>, HxIntegerParam{std::string(name), std::to_string(value)});
}
HxFieldParameter flag_parameter(std::string_view name, std::string_view value) {
    return HxFieldParameter(std::in_place_index<2>, HxBooleanParam{std::string(name), std::string(value)});
}

std::string text_of(const HxFieldBegin& field, std::string_view name) {
    // A missing parameter and an empty one look the same here. Where the difference matters,
    // field_parameter is asked directly.
    return field_parameter(field, name).value_or(std::string());
}

std::optional<std::string> unless_empty(std::string text) {
    // The model has no value where the file has an empty one, so that the two do not count as
    // different.
    if (text.empty()) return {};
    return text;
}

std::string filled(std::string_view text, std::initializer_list<std::string> values) {
    return fill_message(text, std::vector(values));
}

// What stands in for an empty text must also stand in for one that would be read as empty, or writing the package a
// second time would change it. A parameter loses its blanks; in the text of a field U+001F is a blank that stays.
bool is_void_parameter(std::string_view text) { return leaves_only(xml_blanks, text); }
bool is_void_text(std::string_view text) { return !text.contains('\x1F') && leaves_only({}, text); }

FieldParts make_field(std::string_view type, std::string text, std::vector<HxFieldParameter> parameters) {
    // The type must be in the table of forms, as the result of the search is used without a test.
    const FieldForm& form = *find_form(type);
    HxFieldBegin begin{
        .type = std::string(form.type),
        .editable = std::string(form.editable),
        .dirty = std::string(form.dirty),
        .zorder = std::string(form.zorder),
        .fieldid = std::to_string(form.number()),
    };
    // Counted here because the list is moved away below. Without parameters the element for them
    // is left out altogether.
    const auto count = static_cast<std::uint32_t>(parameters.size());
    if (count != 0) begin.parameters = HxFieldParameters{count, {}, std::move(parameters)};
    return {std::move(begin), std::move(text), form.is_computed};
}

// ---- Links

/// Files of earlier versions have the address in the command only: "http\://example.org;1;0;0;".
std::string address_in(std::string_view command) {
    std::string address;
    // The first separator without a backslash ends the address: "a\;b;1;0" gives "a;b".
    for (std::size_t i = 0; i < command.size() && command[i] != ';' && command[i] != '|'; ++i) {
        // Only a backslash before one of these four characters is an escape. Others belong to the
        // address, as in a Windows path, and so does one at the very end.
        if (command[i] == '\\' && i + 1 < command.size() && std::string_view(":;?#").contains(command[i + 1])) ++i;
        address += command[i];
    }
    return address;
}

Control decode_link(const HxFieldBegin& field, const std::string& text) {
    const auto path = field_parameter(field, "Path");
    // A Path that is there wins even when it is empty; the command is for files without one.
    return {control::Hyperlink{text, path ? *path : address_in(text_of(field, "Command"))}};
}

// Compares ranges of ASCII, so the result depends on no locale and bytes of UTF-8 sequences are
// not letters.
bool is_letter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }
bool is_digit(char c) { return c >= '0' && c <= '9'; }

/// "www.example.org/page", as people type it. "notes/page", "report.hwp" and "readme.md" are files beside the document.
bool is_web_host(std::string_view address) {
    const std::string host = lower_case(address.substr(0, address.find_first_of("/\\?#")));
    // Without a dot rfind gives npos, and npos + 1 wraps to 0, so `last` is the whole host. The
    // next line recognizes that by the equal sizes and turns the name down.
    const std::string last = host.substr(host.rfind('.') + 1);
    if (last.size() == host.size() || host.starts_with('.') || host.find_first_of(" @") != host.npos) return false;
    constexpr std::string_view domains[] = {"com", "net", "org", "edu", "gov", "info", "biz"};
    constexpr std::string_view files[] = {"gz", "js", "md", "ps", "py"};  // with endings as short as a country's
    // Two letters at the end pass for a country unless they are a known file ending: "page.kr" is
    // a host, "readme.md" is not.
    const bool is_country =
        last.size() == 2 && std::ranges::all_of(last, is_letter) && std::ranges::find(files, last) == std::end(files);
    const auto is_numeric = [](char c) { return is_digit(c) || c == '.'; };
    const bool is_number = std::ranges::count(host, '.') == 3 && std::ranges::all_of(host, is_numeric);
    return host.starts_with("www.") || is_country || is_number || std::ranges::find(domains, last) != std::end(domains);
}

/// A place in the document or a file beside it. What begins at the root may lead to any file, also on other machines.
bool is_relative(std::string_view address) {
    // A colon counts only before the first separator: "notes/a:b" is relative, "a:b/notes" is not.
    const std::string_view first_step = address.substr(0, address.find_first_of("/\\?#"));
    return !address.starts_with('/') && !address.starts_with('\\') && !first_step.contains(':') &&
           !is_web_host(address);
}

/// The address as whoever opens it may understand it: without blanks before it and controls inside. XML cannot hold
/// all of them, and others are passed over.
std::string understood_address(std::string address) {
    // The blanks are removed last, because a control character may stand before them and would
    // hide them. The comparison with ' ' is unsigned, so that UTF-8 bytes above 0x7F are kept.
    address = strip_xml_invalid_chars(address);
    std::erase_if(address, [](unsigned char c) { return c < ' ' || c == 0x7F; });
    return address.erase(0, address.find_first_not_of(' '));
}

/// None for one that is not safe.
std::optional<std::string> checked_address(const std::string& address) {
    const std::string understood = understood_address(address);
    for (const std::string_view scheme : {"http://", "https://", "mailto:"})
        if (equal_but_for_case(understood.substr(0, scheme.size()), scheme)) return address;
    // Without a colon this is the whole address, and the comparison of sizes below then says that
    // no scheme is named.
    const std::string_view begin = std::string_view(understood).substr(0, understood.find(':'));
    const bool names_scheme = begin.size() < understood.size() && !begin.empty() && is_letter(begin[0]) &&
                              std::ranges::all_of(begin, [](char c) {
                                  return is_letter(c) || is_digit(c) || c == '+' || c == '-' || c == '.';
                              });
    // Relative addresses stay as they are; what is_relative turns down, such as a bare host, gets
    // the prefix.
    if (!names_scheme) return is_relative(understood) ? address : "http://" + address;

    std::string_view port = std::string_view(understood).substr(begin.size() + 1);  // "server:8080/page"
    port = port.substr(0, port.find('/'));
    if (port.empty() || port.size() > 5 || !std::ranges::all_of(port, is_digit)) return {};
    return "http://" + address;
}

// ---- Cross-references

/// The number of a type in the command of a reference.
std::uint32_t code_of(const OpenCode<RefType>& type) {
    // An open word returns the number it was read with, so an unknown type survives reading and
    // writing.
    if (type.is_open()) return type.raw;
    // Bookmark has a number out of line; the other types have one less than their value in the
    // enumeration.
    return type.value == RefType::Bookmark ? 6 : static_cast<std::uint32_t>(type.value) - 1;
}
std::uint32_t code_of(const OpenCode<RefContentType>& type) {
    return type.is_open() ? type.raw : static_cast<std::uint32_t>(type.value);
}

template <class Word>
std::optional<OpenCode<Word>> word_with_code(std::optional<std::uint32_t> code) {
    // Inverts code_of by trying the words in turn, so the two cannot drift apart. Unknown has to
    // be the last word of the enumeration, because the loop ends there. Without a code nothing
    // matches.
    for (Word word{}; word != Word::Unknown; word = static_cast<Word>(static_cast<int>(word) + 1))
        if (code == code_of(OpenCode<Word>{word})) return word;
    return {};
}

/// "TARGET_TABLE" or its number.
template <class Word>
OpenCode<Word> read_code(std::string_view text, Word otherwise) {
    // The name is tried before the number, and what is neither becomes the given default.
    if (const auto word = find_spelling<Word>(text)) return *word;
    return word_with_code<Word>(read_number<std::uint32_t>(text)).value_or(otherwise);
}

/// A bookmark has a name, other targets have "#" and a number.
void set_target(std::string_view path, control::CrossRef& reference) {
    const auto object = path.starts_with('#') ? read_number<std::uint64_t>(path.substr(1)) : std::nullopt;
    // The type decides first: "#12" is a name for a bookmark and the object 12 for other types.
    // ref_type must therefore be set before this is called. What has no readable number after "#"
    // is kept raw.
    if (reference.ref_type.value == RefType::Bookmark) reference.target.emplace<RefTarget::Name>(path);
    else if (object) reference.target.emplace<RefTarget::Object>(ObjectId{*object});
    else reference.target.emplace<RefTarget::Raw>(path);
}

/// A parameter of a reference. Files of earlier versions have all of them in the command: "?#12;0;0;1;0;".
std::string reference_part(const HxFieldBegin& field, std::string_view name, int place) {
    // A parameter of its own wins even when it is empty.
    if (auto own = field_parameter(field, name)) return std::move(*own);
    const std::string command = text_of(field, "Command");
    // One part is taken before the loop, so place 0 is the target: in "?#12;0;0;1;0;" place 0 is
    // "?#12" and place 3 is "1".
    std::string_view rest = command, part = take_until(';', rest);
    while (place-- > 0) part = take_until(';', rest);
    return std::string(part);
}

Control decode_reference(const HxFieldBegin& field, const std::string& text) {
    control::CrossRef reference{
        .ref_type = read_code(reference_part(field, "RefType", 1), RefType::Bookmark),
        .content_type = read_code(reference_part(field, "RefContentType", 2), RefContentType::Page),
        .display_text = text,
    };
    const std::string link = reference_part(field, "RefHyperLink", 3);
    // The parameter says "true" and the command says "1", and either may arrive here.
    reference.as_hyperlink = link == "true" || link == "1";
    std::string path = reference_part(field, "RefPath", 0);  // "?#12;"
    // The parameter has "?" and ";" around the target, while a part of the command has lost its
    // ";" in the splitting. Each mark is therefore removed only if it is there.
    if (path.starts_with('?')) path.erase(0, 1);
    if (path.ends_with(';')) path.pop_back();
    // A bookmark may be written with "#" as well, which is no part of its name. The type has been
    // read by now, as this needs.
    if (reference.ref_type.value == RefType::Bookmark && path.starts_with('#')) path.erase(0, 1);
    set_target(path, reference);
    return {std::move(reference)};
}

// ---- Form fields and what the word processor fills in itself

/// A text that the command of a field holds with its length: "Direction:wstring:2:이름".
std::string text_in(std::string_view command, std::string_view name) {
    const std::string begin = std::string(name) + ":wstring:";
    const std::size_t place = command.find(begin);
    if (place == command.npos) return {};
    command.remove_prefix(place + begin.size());
    // The length and not a separator ends the text, because a hint may contain blanks and colons
    // itself. A length that cannot be read counts as 0 and gives an empty text.
    const std::size_t length = read_number<std::size_t>(take_until(':', command)).value_or(0);
    return std::string(first_units(command, length));
}

/// Files of earlier versions have hint and help in the command only.
std::optional<std::string> form_text(const HxFieldBegin& field, std::string_view name) {
    const auto own = field_parameter(field, name);
    // An empty parameter means no text, and the command is then not asked.
    return unless_empty(own ? *own : text_in(text_of(field, "Command"), name));
}

Control decode_form_field(const HxFieldBegin& field, const std::string& text) {
    // A type that FieldType does not spell is treated as a click-here field.
    return {control::Field{
        .field_type = find_spelling<FieldType>(field.type).value_or(FieldType::ClickHere),
        .hint_text = form_text(field, "Direction"),
        .help_text = form_text(field, "HelpState"),
        .name = unless_empty(field.name),
        .display_text = text,
    }};
}

/// In UTF-16 code units, without the characters that XML cannot hold. Each of those is one unit.
std::size_t written_length(std::string_view text) {
    // Escaping is done here for the number it returns; the escaped text itself is thrown away.
    std::string written;
    return utf16_length(text) - escape_xml_text(text, written);
}

FieldParts encode_form_field(const control::Field& field) {
    const std::string hint = field.hint_text.value_or(""), help = field.help_text.value_or("");
    // The lengths are counted on what will be in the file, because text_in cuts by them when the
    // field is read again.
    const auto length = [](std::string_view text) { return std::to_string(written_length(text)); };
    const std::string contents =
        filled("Direction:wstring:{}:{} HelpState:wstring:{}:{}  ", {length(hint), hint, length(help), help});
    // The count leaves out the last of the two closing blanks. For the hint "ab" and no help the
    // contents have 45 units, and the command begins with "Clickhere:set:44:".
    const std::string command = filled("Clickhere:set:{}:{}", {std::to_string(written_length(contents) - 1), contents});

    std::vector parameters{number_parameter("Prop", 9), text_parameter("Command", command),
                           text_parameter("Direction", hint)};
    // The command ends in blanks that belong to it, so their space is marked to be preserved. The
    // index relies on the command being the second parameter above.
    std::get<HxStringParam>(parameters[1]).space = "preserve";
    // Without a help text the parameter is left out, though the command still names it with length
    // 0.
    if (field.help_text) parameters.push_back(text_parameter("HelpState", help));
    return make_field("CLICK_HERE", field.display_text, std::move(parameters));
}

Control decode_summary(const HxFieldBegin& field, const std::string& text) {
    const std::string command = text_of(field, "Command");
    const auto* known = std::ranges::find(summary_tokens, command, &SummaryToken::token);
    // A token that is not in the table is kept word for word, so that it can be written back.
    if (known == std::end(summary_tokens)) return {control::UnknownSummary{command, text}};
    return {control::Field{.field_type = known->field, .name = unless_empty(field.name), .display_text = text}};
}

FieldParts encode_summary_field(std::string_view token, const std::string& text) {
    FieldParts parts =
        make_field("SUMMERY", text,
                   {number_parameter("Prop", 8), text_parameter("Command", token), text_parameter("Property", token)});
    const auto* known = std::ranges::find(summary_tokens, token, &SummaryToken::token);
    // "$title", for example, changes the "1" of the form to "0". An unknown token keeps the "1".
    if (known != std::end(summary_tokens)) parts.begin.editable = known->editable;
    return parts;
}

Control decode_path(const HxFieldBegin& field, const std::string& text) {
    const auto format = field_parameter(field, "Format");
    // Format is preferred, and Command serves when there is no Format. encode_field writes the
    // same word to both.
    return {control::PathField{open_spelling<PathFieldCommand>(format ? *format : text_of(field, "Command")), text}};
}

// ---- Memos

/// Real memos say everything in their command: "MEMO/65535/1/2351435152/31241263/author/\;;" has the shape, the
/// number, and the two halves of the creation time in units of 100 ns since 1601.
struct MemoCommand {
    std::optional<std::uint32_t> shape, number;
    std::uint64_t time = 0;
    // A view into the command that was read, which must live as long as this does.
    std::string_view author;
};

MemoCommand read_command(std::string_view command) {
    std::string_view parts[5];
    // Takes the word MEMO, shape, number and the two halves of the time. What is left of `command`
    // is the author, who may have slashes in the name.
    for (std::string_view& part : parts) part = take_until('/', command);
    if (parts[0] != "MEMO") return {};
    // The four characters of the ending go, so "author/\;;" becomes "author".
    if (command.ends_with("/\\;;")) command.remove_suffix(4);
    // The low half comes first in the command. Both are held in 64 bits, as shifting a 32-bit
    // number by 32 would be undefined.
    const std::uint64_t low = read_number<std::uint32_t>(parts[3]).value_or(0);
    const std::uint64_t high = read_number<std::uint32_t>(parts[4]).value_or(0);
    return {read_number<std::uint32_t>(parts[1]), read_number<std::uint32_t>(parts[2]), high << 32 | low, command};
}

/// Empty for 0 and for times that nobody means.
std::string creation_time(std::uint64_t time) {
    // The limit lies a thousand years after the start of the count in 1601, so times past 2601 are
    // dropped.
    if (time == 0 || from_file_time(time) > from_file_time(0) + std::chrono::years(1000)) return {};
    return iso_time(from_file_time(time));
}

}  // namespace

std::optional<std::string> field_parameter(const HxFieldBegin& field, std::string_view name) {
    if (!field.parameters) return {};
    for (const HxFieldParameter& parameter : field.parameters->list) {
        const auto value = std::visit(
            [name](const auto& of) { return of.name == name ? std::optional(of.text) : std::nullopt; }, parameter);
        // The first parameter with the name wins, whatever its kind. An empty text is still a
        // value, different from none.
        if (value) return value;
    }
    return {};
}

HxFieldBegin field_with_command(std::uint32_t code, std::string_view command) {
    // The code must be the number of one of the forms, since the result of the search is used
    // unchecked.
    const FieldForm& form = *std::ranges::find(forms, code, &FieldForm::number);
    return make_field(form.type, {}, {text_parameter("Command", command)}).begin;
}

control::CrossRef reference_with_codes(std::string_view target, std::uint8_t type, std::uint8_t content, bool is_link) {
    // A code without a word is kept as a raw number beside Unknown, so that nothing of it is lost.
    control::CrossRef reference{
        .ref_type = word_with_code<RefType>(type).value_or(OpenCode<RefType>{RefType::Unknown, type}),
        .content_type = word_with_code<RefContentType>(content).value_or(
            OpenCode<RefContentType>{RefContentType::Unknown, content}),
        .as_hyperlink = is_link,
    };
    // Comes after the type is set, because that decides how the target is read.
    set_target(target, reference);
    return reference;
}

std::string_view first_units(std::string_view text, std::size_t units) {
    std::size_t size = 0;
    // Characters of four UTF-8 bytes count as two units, shorter ones as one. A character is not
    // split: if one unit is left and a pair follows, the whole pair is taken and the result is a
    // unit longer than asked. A size of 0 ends the loop.
    for (std::size_t taken = 0, next; taken < units && (next = character_size(text.substr(size))); size += next)
        taken += next < 4 ? 1 : 2;
    return text.substr(0, size);
}

std::optional<Control> decode_field(const HxFieldBegin& field, const std::string& text) {
    const FieldForm* form = find_form(field.type);
    // Nothing comes back for an unknown type or for a field that holds runs; the caller has to
    // deal with both.
    if (!form || !form->decode) return {};
    return form->decode(field, text);
}

MemoMetadata decode_memo_parameters(const HxFieldBegin& field) {
    MemoMetadata memo{.command = text_of(field, "Command")};
    // The author in the result points into memo.command, so that string must not change before the
    // author is copied below.
    const MemoCommand command = read_command(memo.command);
    // A readable parameter comes first, then the command, then the default that MemoMetadata
    // starts with.
    const auto number = [&](std::string_view name, std::optional<std::uint32_t> otherwise, std::uint32_t usual) {
        const auto own = read_number<std::uint32_t>(text_of(field, name));
        return own ? *own : otherwise.value_or(usual);
    };
    memo.shape_id_ref = number("MemoShapeIDRef", command.shape, memo.shape_id_ref);
    memo.number = number("Number", command.number, memo.number);
    // Built from the number, which must be settled by now: number 3 gives "memo3".
    memo.id = field_parameter(field, "ID").value_or("memo" + std::to_string(memo.number));
    memo.author = field_parameter(field, "Author").value_or(std::string(command.author));
    memo.create_datetime = field_parameter(field, "CreateDateTime").value_or(creation_time(command.time));
    return memo;
}

// Uses the same check as encode_field for hyperlinks, so an address accepted here does not throw
// there.
bool is_safe_address(const std::string& address) { return checked_address(address).has_value(); }

FieldParts encode_field(const control::Hyperlink& link) {
    const std::optional<std::string> checked = checked_address(link.url);
    // A refused address stops the writing with an error; the link is not silently left out.
    if (!checked)
        throw invalid_structure(
            "Unsafe URL scheme in hyperlink: '{}'. Only http://, https://, and mailto: are allowed.", {link.url});
    const std::string& address = *checked;
    return make_field("HYPERLINK", link.text,
                      {text_parameter("Path", address),
                       text_parameter("Category", address.starts_with("mailto:") ? "HWPHYPERLINK_TYPE_EMAIL"
                                                                                 : "HWPHYPERLINK_TYPE_URL"),
                       text_parameter("TargetType", "HWPHYPERLINK_TARGET_DOCUMENT_DONTCARE"),
                       text_parameter("DocOpenType", "HWPHYPERLINK_JUMP_NEWTAB")});
}

FieldParts encode_field(const control::CrossRef& reference) {
    const std::string path = wire_text(reference.target);
    // For the target "#12", type and content code 0 and a hyperlink this gives "?#12;0;0;1;0;",
    // the form that reference_part takes apart.
    const std::string command = filled(
        "?{};{};{};{};0;", {path, std::to_string(code_of(reference.ref_type)),
                            std::to_string(code_of(reference.content_type)), reference.as_hyperlink ? "1" : "0"});
    // A reference that shows nothing gets its path as text. What was there is kept before it,
    // since blank text is not the same as none.
    return make_field(
        "CROSSREF", is_void_text(reference.display_text) ? reference.display_text + path : reference.display_text,
        {flag_parameter("Fiexde", "1"), number_parameter("Prop", 0), text_parameter("Command", command),
         text_parameter("RefPath", "?" + path + ";"), text_parameter("RefType", wire_name(reference.ref_type)),
         text_parameter("RefContentType", wire_name(reference.content_type)),
         flag_parameter("RefHyperLink", reference.as_hyperlink ? "true" : "false"),
         text_parameter("RefOpenType", "HWPHYPERLINK_JUMP_CURRENTTAB")});
}

FieldParts encode_field(const control::Field& field) {
    const auto* known = std::ranges::find(summary_tokens, field.field_type, &SummaryToken::field);
    // A field type outside the table of summaries is written as a click-here field.
    const bool is_form_field = known == std::end(summary_tokens);
    FieldParts parts =
        is_form_field ? encode_form_field(field) : encode_summary_field(known->token, field.display_text);
    // The hint fills in for a missing text, except for the two times, whose rows do not allow it.
    if (is_void_text(parts.text) && (is_form_field || known->shows_hint)) parts.text += field.hint_text.value_or("");
    // Set at this point for both kinds, as neither encoder above knows the name.
    parts.begin.name = field.name.value_or("");
    return parts;
}

FieldParts encode_field(const control::UnknownSummary& summary) {
    return encode_summary_field(summary.token, summary.display_text);
}

FieldParts encode_field(const control::DateCodeField& date) {
    return encode_summary_field(date.is_time_mode ? "$createtime" : "$modifiedtime", date.display_text);
}

FieldParts encode_field(const control::PathField& path) {
    const std::string_view command = wire_name(path.command);
    return make_field(
        "PATH", path.display_text,
        {number_parameter("Prop", 8), text_parameter("Command", command), text_parameter("Format", command)});
}

FieldParts encode_field(const control::Bookmark& range) {
    FieldParts parts = make_field("BOOKMARK", {}, {});
    // The name is the only thing that tells one bookmark from another here: the field has no text
    // and no parameters.
    parts.begin.name = range.name;
    return parts;
}

FieldParts encode_field(const control::Memo& memo) {
    const MemoMetadata& data = memo.metadata;
    const std::string shape = std::to_string(data.shape_id_ref), number = std::to_string(data.number);
    std::string command = data.command, time = data.create_datetime;
    // Both halves of the time are 0 in a command made here: shape 5, number 2 and author "A" give
    // "MEMO/5/2/0/0/A/\;;".
    if (is_void_parameter(command)) command = filled("MEMO/{}/{}/0/0/{}/\\;;", {shape, number, data.author});
    // The order of these steps matters. A missing time is looked for in the command, which must be
    // complete by now; only when that has none either is the present time used, cut to whole
    // seconds.
    if (is_void_parameter(time)) time = creation_time(read_command(command).time);
    if (time.empty()) time = iso_time(std::chrono::floor<std::chrono::seconds>(std::chrono::system_clock::now()));
    return make_field("MEMO", {},
                      {number_parameter("Prop", 0), text_parameter("Command", command),
                       text_parameter("ID", is_void_parameter(data.id) ? "memo" + number : data.id),
                       number_parameter("Number", data.number), text_parameter("Author", data.author),
                       text_parameter("MemoShapeIDRef", shape), text_parameter("CreateDateTime", time)});
}

}  // namespace quirebox
