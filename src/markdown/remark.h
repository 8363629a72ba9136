// What Markdown cannot say about a document, as JSON in an HTML comment. A remark stands first in a span or a div and
// says what that element is. The texts stand in the element, where people see them and may change them:
//
//     <span><!--hwpx {"Control":{"Field":{"field_type":"ClickHere","name":"writer","display_text":""}}}-->Kim</span>
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <variant>

#include "core/section.h"

namespace quirebox::md {

struct Break {
    RECORD(Break, "");
    FIELD(bool, page, defaulted, "") = false;
    FIELD(bool, column, defaulted, "") = false;
};

struct Remark : std::variant<Control, Image, Caption, HeaderFooter, HeaderFooter, MasterPage, PageSettings, Break> {
    UNION(Remark, "",
          {
              {"Control", "Around what it shows; a note or a memo around the reference to its text."},
              {"Image", "Around the picture."},
              {"Caption", "Around its text and its object."},
              {"Header", "Around its text."},
              {"Footer", "Around its text."},
              {"MasterPage", "Around its text."},
              {"Section", "Around nothing: a section begins."},
              {"Break", "Around nothing: the next paragraph of the body begins a page or a column."},
          });
    enum Form : std::size_t { OfControl, OfImage, OfCaption, OfHeader, OfFooter, OfMasterPage, OfSection, OfBreak };
};

/// The comment, on one line and without the texts. No sign in it means anything to Markdown or HTML.
std::string write_remark(Remark remark);

/// `comment` is what stands between "<!--" and "-->"; none if that is no remark. The remark has no texts and refers to
/// no styles, whatever the comment says. Throws MdError.
std::optional<Remark> read_remark(std::string_view comment);

// The members tell what an object holds: no kind needs a case of its own.

/// The one text that a control shows in its line, or null.
template <class Kind>
auto* shown_text(Kind& kind) {
    if constexpr (requires { kind.display_text; }) return &kind.display_text;
    else if constexpr (requires { kind.compose_text; }) return &kind.compose_text;
    else if constexpr (requires { kind.text; }) return &kind.text;
    else return static_cast<std::string*>(nullptr);
}

/// The paragraphs of an object, or null.
template <class Kind>
auto* held_paragraphs(Kind& kind) {
    if constexpr (requires { kind.paragraphs; }) return &kind.paragraphs;
    else if constexpr (requires { kind.anchor_runs; }) return &kind.content;
    else return static_cast<std::vector<Paragraph>*>(nullptr);
}

/// Those whose text stands apart, at the end.
template <class Kind>
concept IsNote =
    std::same_as<Kind, control::Footnote> || std::same_as<Kind, control::Endnote> || std::same_as<Kind, control::Memo>;

}  // namespace quirebox::md
