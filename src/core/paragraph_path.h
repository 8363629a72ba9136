// Where in a document something stands, from the section down: "section[0].para[3].cell[0][1].npara[0]".
#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <vector>

namespace quirebox {

struct ParagraphPathSegment {
    enum class Kind : std::uint8_t {
        Section,
        BodyParagraph,
        Header,
        Footer,
        Run,
        TableCell,
        Caption,
        Footnote,
        Endnote,
        TextBox,
        Memo,
        GroupChild,
        NestedParagraph,
    };

    Kind kind{};
    std::size_t index = 0;  ///< the row, for a table cell
    std::size_t cell = 0;   ///< within its row
    bool operator==(const ParagraphPathSegment&) const = default;
};

using ParagraphPath = std::vector<ParagraphPathSegment>;

std::string path_text(const ParagraphPath& path);

/// Puts a step on the path for as long as it lives.
class PathScope {
public:
    PathScope(ParagraphPath& path, ParagraphPathSegment step) : path_(path) { path_.push_back(step); }
    ~PathScope() { path_.pop_back(); }
    PathScope(const PathScope&) = delete;

private:
    ParagraphPath& path_;
};

}  // namespace quirebox
