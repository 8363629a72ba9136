#include "markdown/reader/source.h"

#include <algorithm>
#include <functional>
#include <map>
#include <utility>

#include "foundation/append.h"
#include "foundation/text.h"
#include "markdown/reader/events.h"
#include "markdown/signs.h"

namespace quirebox::md {
namespace {

constexpr std::string_view reference_sign = "&noteRef", definition_sign = "&noteDef";

/// For each byte of a text, whether it is code or HTML. The parser itself knows that best.
std::vector<bool> find_verbatim(std::string_view text) {
    struct Finder : Listener {
        std::string_view all;
        std::vector<bool> bytes;

        void text(MD_TEXTTYPE type, std::string_view part) override {
            const bool is_part = !std::less()(part.begin(), all.begin()) && std::less()(part.begin(), all.end());
            if (is_part && (type == MD_TEXT_CODE || type == MD_TEXT_HTML))
                std::fill_n(bytes.begin() + (part.begin() - all.begin()), part.size(), true);
        }
    } finder;
    finder.all = text;
    finder.bytes.resize(text.size());
    Budget budget;
    parse_markdown(text, finder, budget.copied_bytes);
    return std::move(finder.bytes);
}

/// The label of the "[^label]" that the text begins with; empty without one.
std::string_view note_label(std::string_view text) {
    constexpr std::size_t longest = 256;
    if (!text.starts_with("[^")) return {};
    text = text.substr(2, longest);
    const std::size_t end = text.find_first_of("[] \t\r\n");
    return sign_at(text, end) == ']' ? text.substr(0, end) : std::string_view();
}

/// "|:-|-:|", perhaps in a quote or a list.
bool is_delimiter_row(std::string_view line) {
    line.remove_prefix(count_leading(line, "> \t"));
    return count_leading(line, "|:- \t\r") == line.size() && line.contains('|') && line.contains('-') &&
           !line.starts_with("- ");
}

/// The size of the equation that the text begins with, dollars included; 0 for none. "$5 and $10" is none, and nor is
/// what has no sign of LaTeX in it or runs into another cell.
std::size_t equation_size(std::string_view text) {
    const std::size_t dollars = text.starts_with("$$") ? 2 : 1;
    std::size_t end = dollars;
    while (end < text.size() && text[end] != '$') end += text[end] == '\\' ? 2 : 1;
    if (end >= text.size()) return 0;
    const std::string_view latex = text.substr(dollars, end - dollars);
    if (latex.find_first_of("\\^_{") == latex.npos) return 0;
    if (dollars == 2) return sign_at(text, end + 1) == '$' ? end + 2 : 0;
    if (is_blank_sign(latex.front()) || is_blank_sign(latex.back()) || is_digit(sign_at(text, end + 1))) return 0;
    return latex.contains(" | ") ? 0 : end + 1;
}

class Mender {
public:
    /// Without `verbatim`, nothing is taken for code.
    Mender(std::string_view text, std::vector<bool> verbatim) : text_(text), verbatim_(std::move(verbatim)) {}

    Source mend() && {
        for (std::string_view rest = text_; !rest.empty();) find_definition(take_until('\n', rest));
        for (std::string_view rest = text_; !rest.empty();) {
            const std::string_view line = take_until('\n', rest);
            mend_line(line, rest.substr(0, rest.find('\n')));
        }
        if (source_.text) *source_.text += text_.substr(copied_);
        return std::move(source_);
    }

private:
    std::size_t place_of(std::string_view part) const { return static_cast<std::size_t>(part.data() - text_.data()); }

    bool is_verbatim(std::string_view part) const {
        if (verbatim_.empty()) return false;
        const auto first = verbatim_.begin() + static_cast<std::ptrdiff_t>(place_of(part));
        return std::find(first, first + std::ssize(part), true) != first + std::ssize(part);
    }

    /// Parts are replaced from the first to the last.
    void replace(std::string_view part, const auto&... pieces) {
        if (!source_.text) source_.text.emplace();
        append(*source_.text, text_.substr(copied_, place_of(part) - copied_), pieces...);
        copied_ = place_of(part) + part.size();
    }

    // ---- Notes

    /// Of a line that defines a note, the label.
    std::string_view defined_label(std::string_view line) const {
        const std::size_t indent = count_leading(line, " ");
        const std::string_view label = note_label(line.substr(indent));
        const bool is_definition = !label.empty() && indent < 4 && sign_at(line, indent + label.size() + 3) == ':';
        return is_definition && !is_verbatim(label) ? label : std::string_view();
    }

    void find_definition(std::string_view line) {
        const std::string_view label = defined_label(line);
        if (label.empty()) return;
        notes_.emplace(lower_case(label), source_.labels.size());
        source_.labels.push_back(label);
    }

    /// The further lines of a note are indented by four, as are those of this item. Returns the rest of the line.
    std::string_view mend_definition(std::string_view line) {
        const std::size_t colon = line.find("]:") + 2, size = colon + count_leading(line.substr(colon), " \t");
        replace(line.substr(0, size), "-   ", definition_sign, next_definition_++, ";\n\n    ");
        return line.substr(size);
    }

    /// Returns how much of the text it has dealt with.
    std::size_t mend_reference(std::string_view text) {
        const std::string_view label = note_label(text);
        if (label.empty() || is_verbatim(label)) return 1;
        const std::string_view reference = text.substr(0, label.size() + 3);
        const auto note = notes_.find(lower_case(label));
        if (note != notes_.end()) replace(reference, reference_sign, note->second, ";");
        else if (sign_at(text, reference.size()) == ':') replace(text.substr(0, 1), "\\[");  // else it would vanish
        return reference.size();
    }

    // ---- Equations

    std::size_t mend_equation(std::string_view text) {
        const std::string_view equation = text.substr(0, equation_size(text));
        if (equation.empty() || is_verbatim(equation.substr(0, 1)) || is_verbatim(equation.substr(equation.size() - 1)))
            return count_leading(text, "$");
        escape_signs(equation);
        return equation.size();
    }

    void escape_signs(std::string_view latex) {
        for (std::size_t i = 0; (i = latex.find_first_of("\\*_~[<&", i)) != latex.npos; ++i) {
            const char next = sign_at(latex, i + 1);
            if (latex[i] == '\\' && (is_letter(next) || (next == '|' && is_in_table_))) continue;
            replace(latex.substr(i, 0), "\\");
        }
    }

    // ---- Lines

    void mend_line(std::string_view line, std::string_view next) {
        const bool follows_text = std::exchange(is_behind_text_, count_leading(line, "> \t\r") < line.size());
        if (!is_behind_text_) is_in_table_ = is_in_equation_ = false;
        if (std::exchange(is_delimiter_row_, false)) return widen_dashes(line);
        if (trimmed(line) == "$$" && !is_verbatim(line)) is_in_equation_ = !is_in_equation_;
        if (is_in_equation_ && !is_verbatim(line)) return escape_signs(line);

        if (!defined_label(line).empty()) line = mend_definition(line);
        if (!is_in_table_ && line.contains('|') && is_delimiter_row(next) && !is_verbatim(next)) {
            is_in_table_ = is_delimiter_row_ = true;
            if (follows_text && sign_at(text_, place_of(line) - 1) == '\n')
                replace(line.substr(0, 0), next.substr(0, count_leading(next, "> \t")), "\n");
        }
        if (line.contains("[^") || line.contains('$')) mend_text(line);
    }

    void widen_dashes(std::string_view row) {
        for (std::size_t place = 0, dashes; (place = row.find('-', place)) != row.npos; place += dashes) {
            dashes = count_leading(row.substr(place), "-");
            if (dashes < 3) replace(row.substr(place, dashes), "---");
        }
    }

    void mend_text(std::string_view text) {
        for (std::size_t place = 0; (place = text.find_first_of("\\[$", place)) != text.npos;) {
            const std::string_view rest = text.substr(place);
            place += rest[0] == '[' ? mend_reference(rest) : rest[0] == '$' ? mend_equation(rest) : 2;
        }
    }

    std::string_view text_;
    std::vector<bool> verbatim_;
    Source source_;
    std::size_t copied_ = 0;                    ///< how much of the text the source has
    std::map<std::string, std::size_t> notes_;  ///< the first definition of each label
    std::size_t next_definition_ = 0;
    bool is_behind_text_ = false, is_in_table_ = false, is_delimiter_row_ = false, is_in_equation_ = false;
};

}  // namespace

Source mend_source(std::string_view text) {
    // Most texts need nothing, and are spared being parsed twice.
    if (!Mender(text, {}).mend().text) return {};
    return Mender(text, find_verbatim(text)).mend();
}

std::optional<NoteSign> read_note_sign(std::string_view entity, const Source& source) {
    const bool is_definition = entity.starts_with(definition_sign);
    if (!is_definition && !entity.starts_with(reference_sign)) return {};
    entity.remove_prefix((is_definition ? definition_sign : reference_sign).size());
    const auto note = read_number<std::size_t>(take_until(';', entity));
    if (!note || *note >= source.labels.size()) return {};
    return NoteSign{*note, is_definition};
}

}  // namespace quirebox::md
