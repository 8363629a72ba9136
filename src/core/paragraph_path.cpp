/*
 * Turns a path into text by looking up each step's name and number of indexes in one table and
 * joining the steps with dots.
 */
#include "core/paragraph_path.h"

#include <string_view>

namespace quirebox {
namespace {

/// A step's name and how many indexes follow it.
struct StepForm {
    std::string_view name;
    int indexes;
};

StepForm form_of(ParagraphPathSegment::Kind kind) {
    // The value of the kind is the index, so the rows must keep the order of
    // ParagraphPathSegment::Kind.
    static constexpr StepForm forms[] = {
        {"section", 1},  {"para", 1},    {"header", 1},  {"footer", 1}, {"run", 1},   {"cell", 2},  {"caption", 0},
        {"footnote", 0}, {"endnote", 0}, {"textbox", 0}, {"memo", 0},   {"group", 1}, {"npara", 1},
    };
    return forms[static_cast<std::size_t>(kind)];
}

}  // namespace

std::string path_text(const ParagraphPath& path) {
    std::string text;
    for (const ParagraphPathSegment& step : path) {
        const auto [name, indexes] = form_of(step.kind);
        if (!text.empty()) text += '.';
        text += name;
        // A cell in row 0 at place 1 gives "cell[0][1]", while a caption gives its name alone.
        if (indexes > 0) text += '[' + std::to_string(step.index) + ']';
        if (indexes > 1) text += '[' + std::to_string(step.cell) + ']';
    }
    return text;
}

}  // namespace quirebox
