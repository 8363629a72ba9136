#include "markdown/reader/source.h"

#include <algorithm>
#include <map>
#include <utility>

#include "foundation/append.h"
#include "foundation/text.h"
#include "markdown/reader/effort.h"
#include "markdown/reader/events.h"
#include "markdown/reader/syntax.h"
#include "markdown/signs.h"

namespace quirebox::md {
namespace {

constexpr std::string_view reference_sign = "&noteRef", definition_sign = "&noteDef";
/// A letter to the parser. Unicode keeps it for what programs do within themselves.
constexpr std::string_view stand_in_letter = "\uFDD0";

/// One beyond ASCII.
bool starts_with_wide_letter(std::string_view text) {
    return sign_at(text, 0) & 0x80 && first_character(text) == Neighbour::Letter;
}

/// Of a line that looks like the definition of a note, the label.
std::string_view label_before_colon(std::string_view line) {
    const std::size_t indent = count_leading(line, " ");
    const std::string_view label = note_label(line.substr(indent));
    return indent < 4 && sign_at(line, indent + label.size() + 3) == ':' ? label : std::string_view();
}

/// A text of the same size in which notes are items, so that their indented paragraphs are no code.
std::string with_notes_as_items(std::string_view text) {
    std::string copy(text);
    for (std::string_view rest = text; !rest.empty();) {
        const std::string_view line = take_until('\n', rest);
        if (!label_before_colon(line).empty()) copy.replace(line.begin() - text.begin(), 5, "-   a");
    }
    return copy;
}

/// For each byte of a text, whether it stays as it is: code, HTML, and the "<" of a link's address. The parser itself
/// knows that best.
std::vector<bool> find_verbatim(std::string text) {
    struct Finder : Listener {
        std::string_view all;
        std::vector<bool> bytes;

        void text(MD_TEXTTYPE type, std::string_view part) override {
            const std::size_t place = place_in(all, part);
            if (place == all.npos) return;
            if (type == MD_TEXT_CODE || type == MD_TEXT_HTML)
                std::fill_n(bytes.begin() + static_cast<std::ptrdiff_t>(place), part.size(), true);
            else  // the parser tells no text of an address
                for (std::size_t sign = place - (place > 0); sign < place + part.size(); ++sign)
                    if (all[sign] == '<') bytes[sign] = false;
        }
    } finder;
    finder.bytes.resize(text.size());
    for (std::size_t place = 0; (place = text.find('<', place)) != text.npos; ++place)
        finder.bytes[place] = ends_before_address(std::string_view(text).substr(0, place));
    text = with_less_effort(std::move(text));
    finder.all = text;
    Budget budget;
    parse_markdown(text, finder, budget.copied_bytes);
    return std::move(finder.bytes);
}

class Mender {
public:
    /// Without `verbatim`, nothing is taken for code.
    Mender(std::string_view text, std::vector<bool> verbatim) : text_(text), verbatim_(std::move(verbatim)) {}

    Source mend() && {
        for (std::string_view rest = text_; !rest.empty();) find_definition(take_until('\n', rest));
        for (std::string_view rest = text_; !rest.empty();) {
            const std::string_view line = take_until('\n', rest);
            mend_line(line, rest);
            if (line.data() != delimiter_row_.data()) spoil_delimiter_row(line);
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

    /// Puts something before a sign, unless that is code.
    void put_before(std::string_view sign, std::string_view piece) {
        if (!is_verbatim(sign.substr(0, 1))) replace(sign.substr(0, 0), piece);
    }

    // ---- Notes

    /// Of a line that defines a note, the label.
    std::string_view defined_label(std::string_view line) const {
        const std::string_view label = label_before_colon(line);
        return label.empty() || is_verbatim(label) ? std::string_view() : label;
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
        if (text.data() < pair_end_) return 1;
        const std::string_view pair = text.substr(0, dollar_pair_size(text));
        if (pair.empty() || is_verbatim(pair.substr(0, 1)) || is_verbatim(pair.substr(pair.size() - 1)))
            return count_leading(text, "$");
        pair_end_ = pair.data() + pair.size();
        if (!is_latex(pair, sign_at(text, pair.size()))) return 1;
        escape_signs(pair);
        return pair.size();
    }

    void escape_signs(std::string_view latex) {
        for (std::size_t i = 0; (i = latex.find_first_of("\\*_~[<&", i)) != latex.npos; ++i) {
            const char next = sign_at(latex, i + 1);
            if (latex[i] == '\\' && (is_letter(next) || (next == '|' && is_in_table()))) continue;
            replace(latex.substr(i, 0), "\\");
        }
    }

    // ---- Korean prose

    /// One alone stands for a range, "1~2, 3~4", and strikes nothing.
    std::size_t mend_tildes(std::string_view text) {
        const std::size_t count = count_leading(text, "~");
        if (count == 1) put_before(text, "\\");
        return count;
    }

    /// Stars between punctuation and a letter mark nothing, but Korean has no blank before its particles: "**(가)**나".
    std::size_t mend_stars(std::string_view before, std::string_view text) {
        const std::size_t count = count_leading(text, "*");
        const char last = sign_at(before, before.size() - 1);
        if (count > 3 && (is_digit(last) || last == '-')) {  // they hide digits: "010-****-1234"
            for (std::size_t i = 0; i < count; ++i) put_before(text.substr(i), "\\");
        } else if (text.data() == bold_end_) {
            if (starts_with_wide_letter(text.substr(count)) && last_character(before) == Neighbour::Punctuation)
                put_before(text, stand_in_letter);
        } else if (count > 1 && !is_verbatim(text.substr(0, 1))) {
            begin_bold(before, text.substr(count));
        }
        return count;
    }

    /// Only bold text that also ends in punctuation gets help at its start: "김**(30세), 이**(25세)" hides names.
    void begin_bold(std::string_view before, std::string_view text) {
        const std::size_t end = text.find("**");
        if (end == text.npos || is_blank_sign(text[0]) || is_blank_sign(text[end - 1])) return;
        bold_end_ = text.data() + end + (text[end - 1] == '\\');
        if (starts_with_wide_letter(from_last_character(before)) && first_character(text) == Neighbour::Punctuation &&
            last_character(text.substr(0, end)) == Neighbour::Punctuation)
            replace(text.substr(0, 0), stand_in_letter);
    }

    /// "[담당]: 홍길동" would define a link, and vanish. `text` begins with the bracket.
    std::size_t mend_label(std::string_view before, std::string_view text) {
        if (!text.starts_with("]:")) return 1;
        std::string_view value = text_.substr(place_of(text) + 2);  // it may stand in the next line
        value.remove_prefix(count_leading(value, blank_signs));
        const bool is_prose = starts_with_wide_letter(from_last_character(before)) || starts_with_wide_letter(value);
        if (is_prose && !starts_with_address(value)) put_before(text.substr(1), "\\");
        return 2;
    }

    /// The parser takes "<10:00>" for an address, and drops its brackets. A true one knows no escapes.
    std::size_t mend_angle(std::string_view text) {
        if (is_letter(sign_at(text, 1)) || !is_like_scheme(text.substr(1)))
            return std::max<std::size_t>(autolink_size(text), 1);
        put_before(text, "\\");
        return 1;
    }

    // ---- Tables. The parser drops cells without a word, so it must find no table and no row that was not seen here.

    bool is_in_table() const { return !delimiter_row_.empty(); }

    /// `below` begins with the row of dashes.
    void begin_table(std::string_view header, std::string_view below) {
        delimiter_row_ = take_until('\n', below);
        columns_ = count_cells(header);
        for (std::string_view row; !ends_table(row = take_until('\n', below), delimiter_row_);)
            columns_ = std::max(columns_, count_cells(row));
    }

    /// Any other row of dashes is text.
    void spoil_delimiter_row(std::string_view line) {
        if (is_delimiter_row(line) && !is_verbatim(line))
            replace(line.substr(line.find_last_of("-:|") + 1, 0), stand_in_letter);
    }

    /// It needs a column for each cell.
    void mend_delimiter_row(std::string_view row) {
        std::size_t columns = 0;
        for (std::size_t place = 0, dashes; (place = row.find('-', place)) != row.npos; place += dashes, ++columns) {
            dashes = count_leading(row.substr(place), "-");
            if (dashes < 3) replace(row.substr(place, dashes), "---");
        }
        const std::string_view end = row.substr(row.find_last_of("-:") + 1, 0);
        for (; columns < columns_; ++columns) replace(end, "|---");
        if (columns > UINT16_MAX) check_limit(columns, max_columns, "columns in a table");  // its count would overflow
    }

    /// The parser passes over a cell without so much as a blank, and those behind it move to the left.
    std::size_t mend_bar(std::string_view text) {
        if (is_in_table() && text.starts_with("||")) put_before(text.substr(1), " ");
        return 1;
    }

    // ---- Lines

    /// In the quotes that the line `like` stands in.
    void put_empty_line_before(std::string_view line, std::string_view like) {
        replace(line.substr(0, 0), like.substr(0, count_leading(like, "> \t")), "\n");
    }

    void mend_line(std::string_view line, std::string_view below) {
        const bool follows_text = std::exchange(is_behind_text_, count_leading(line, "> \t\r") < line.size());
        if (!is_behind_text_) is_in_equation_ = false;
        if (line.data() == delimiter_row_.data()) return mend_delimiter_row(line);
        if (is_in_table() && ends_table(line, delimiter_row_)) {
            if (count_leading(line, blank_signs) < line.size()) put_empty_line_before(line, delimiter_row_);
            delimiter_row_ = {};
        }
        if (trimmed(line) == "$$" && !is_verbatim(line)) is_in_equation_ = !is_in_equation_;
        if (is_in_equation_ && !is_verbatim(line)) return escape_signs(line);

        if (!defined_label(line).empty()) line = mend_definition(line);
        const std::string_view next = below.substr(0, below.find('\n'));
        if (!is_in_table() && is_behind_text_ && is_delimiter_row(next) && !is_verbatim(next)) {
            begin_table(line, below);
            if (follows_text && sign_at(text_, place_of(line) - 1) == '\n') put_empty_line_before(line, next);
        }
        if (const std::string_view content = content_of(line); starts_with_date(content))
            put_before(content.substr(content.find('.')), "\\");
        for (std::size_t place = 0; place < line.size();) place += mend_sign(line, place);
    }

    /// Returns how much of the line it has dealt with, as do those that it calls.
    std::size_t mend_sign(std::string_view line, std::size_t place) {
        switch (line[place]) {
            case '\\': return 2;
            case '<': return mend_angle(line.substr(place));
            case '[': return mend_reference(line.substr(place));
            case ']': return mend_label(line.substr(0, place), line.substr(place));
            case '$': return mend_equation(line.substr(place));
            case '~': return mend_tildes(line.substr(place));
            case '*': return mend_stars(line.substr(0, place), line.substr(place));
            case '|': return mend_bar(line.substr(place));
            default: return 1;
        }
    }

    std::string_view text_;
    std::vector<bool> verbatim_;
    Source source_;
    std::size_t copied_ = 0;                    ///< how much of the text the source has
    std::map<std::string, std::size_t> notes_;  ///< the first definition of each label
    std::size_t next_definition_ = 0;
    std::string_view delimiter_row_;       ///< of the table; empty outside one
    std::size_t columns_ = 0;              ///< of the widest row of the table
    const char* bold_end_ = nullptr;       ///< the stars that end the last bold text
    const char* pair_end_ = text_.data();  ///< behind the last pair of dollars, whose second begins no other
    bool is_behind_text_ = false, is_in_equation_ = false;
};

}  // namespace

Source mend_source(std::string_view text) {
    // Most texts need nothing, and are spared being parsed twice.
    if (!Mender(text, {}).mend().text) return {};
    return Mender(text, find_verbatim(with_notes_as_items(text))).mend();
}

std::string without_stand_ins(std::string_view text) {
    std::string rest;
    for (std::size_t place; (place = text.find(stand_in_letter)) != text.npos;) {
        rest += text.substr(0, place);
        text.remove_prefix(place + stand_in_letter.size());
    }
    return rest += text;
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
