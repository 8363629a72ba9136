/*
 * Turns runs and paragraphs into plain text. The append_text overloads call each other from
 * paragraph down to segment and add to one string, which the public functions create and return.
 */
#include "core/paragraph.h"

namespace quirebox {
namespace {

void append_text(std::string& out, const InlineText& text) {
    for (const InlineSegment& segment : text.segments) {
        // A tab becomes one character; its width, leader and alignment are lost.
        if (const auto* plain = std::get_if<std::string>(&segment)) out += *plain;
        else out += '\t';
    }
}

/// Whether the content is text.
bool append_text(std::string& out, const RunContent& content) {
    // For other content the string stays as it was.
    if (const auto* text = std::get_if<std::string>(&content)) out += *text;
    else if (const auto* segments = std::get_if<InlineText>(&content)) append_text(out, *segments);
    else return false;
    return true;
}

void append_text(std::string& out, const Paragraph& paragraph) {
    // The result is ignored on purpose: content that is not text just adds nothing.
    for_each_content(paragraph.runs, [&](const RunContent& content) { append_text(out, content); });
}

}  // namespace

bool is_text(const RunContent& content) {
    return std::holds_alternative<std::string>(content) || std::holds_alternative<InlineText>(content);
}

std::optional<std::string> as_text(const RunContent& content) {
    std::string text;
    // An empty text run gives an empty string, not none.
    if (!append_text(text, content)) return {};
    return text;
}

std::string plain_text(const InlineText& text) {
    std::string out;
    append_text(out, text);
    return out;
}

std::string plain_text(const Paragraph& paragraph) {
    std::string out;
    append_text(out, paragraph);
    return out;
}

std::string plain_text(const std::vector<Paragraph>& paragraphs) {
    std::string out;
    for (const Paragraph& paragraph : paragraphs) {
        // Comparing addresses finds the first paragraph, so empty ones keep their line: "a", ""
        // and "b" give "a\n\nb".
        if (&paragraph != &paragraphs.front()) out += '\n';
        append_text(out, paragraph);
    }
    return out;
}

// The one place that instantiates these; the header declares them extern.
template class Box<Control>;
template class Box<Image>;
template class Box<Table>;

}  // namespace quirebox
