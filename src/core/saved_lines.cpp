/*
 * Searches a section depth first for a paragraph that has saved lines, and keeps the path to the
 * current place as it goes. Each step down goes through Search::within, which takes the step off
 * again only when nothing was found below it. After a hit the path is therefore the answer, and
 * after a miss it is as before, ready for the next search. The calls run through paragraph, runs
 * and the visitor for the content of a run, which leads back to paragraphs for nested text.
 */
#include "core/saved_lines.h"

#include <algorithm>

namespace quirebox {
namespace {

// Anything with paragraphs of its own that is not a note counts as a text box in the path.
template <class Kind>
constexpr ParagraphPathSegment::Kind text_of = ParagraphPathSegment::Kind::TextBox;
template <>
constexpr ParagraphPathSegment::Kind text_of<control::Footnote> = ParagraphPathSegment::Kind::Footnote;
template <>
constexpr ParagraphPathSegment::Kind text_of<control::Endnote> = ParagraphPathSegment::Kind::Endnote;

/// Each search stops at the first paragraph found, with the path to it.
struct Search {
    ParagraphPath path;

    bool within(ParagraphPathSegment step, auto search) {
        path.push_back(step);
        // Returns without taking the step off, since the path must still lead to the paragraph
        // when the search ends.
        if (search()) return true;
        path.pop_back();
        return false;
    }

    bool paragraphs(const std::vector<Paragraph>& list,
                    ParagraphPathSegment::Kind step = ParagraphPathSegment::Kind::NestedParagraph) {
        for (std::size_t i = 0; i < list.size(); ++i)
            if (within({step, i}, [&] { return paragraph(list[i]); })) return true;
        return false;
    }

    bool paragraph(const Paragraph& paragraph) {
        // An empty list of lines counts as none. The paragraph's own lines are checked before its
        // content, so an outer paragraph wins over those nested in it.
        return (paragraph.layout_cache && !paragraph.layout_cache->lines.empty()) || runs(paragraph.runs);
    }

    bool runs(const std::vector<Run>& list) {
        // Runs add no step, so a path goes from the paragraph straight to what it holds, as in
        // "para[3].cell[0][1]".
        return std::ranges::any_of(list, [this](const Run& run) { return std::visit(*this, run.content); });
    }

    bool operator()(const std::string&) { return false; }
    bool operator()(const InlineText&) { return false; }
    bool operator()(const Box<Image>& image) { return caption(image->caption); }
    bool operator()(const Box<Control>& control) { return std::visit(*this, *control); }
    bool operator()(const Box<Table>& table) {
        // Both numbers are positions in the stored lists, not grid columns, which can differ where
        // cells are merged.
        for (std::size_t row = 0; row < table->rows.size(); ++row) {
            const auto& cells = table->rows[row].cells;
            for (std::size_t cell = 0; cell < cells.size(); ++cell)
                if (within({ParagraphPathSegment::Kind::TableCell, row, cell},
                           [&] { return paragraphs(cells[cell].paragraphs); }))
                    return true;
        }
        return caption(table->caption);
    }

    /// What else a control holds shows in its members.
    template <class Kind>
    bool operator()(const Kind& kind) {
        if constexpr (requires { kind.paragraphs; })
            if (within({text_of<Kind>}, [&] { return paragraphs(kind.paragraphs); })) return true;
        if constexpr (requires { kind.caption; }) return caption(kind.caption);
        // A memo's own text gets a step. The runs it is anchored to belong to the surrounding text
        // and get none.
        if constexpr (requires { kind.anchor_runs; })
            return within({ParagraphPathSegment::Kind::Memo}, [&] { return paragraphs(kind.content); }) ||
                   runs(kind.anchor_runs);
        if constexpr (requires { kind.children; })
            for (std::size_t i = 0; i < kind.children.size(); ++i)
                if (within({ParagraphPathSegment::Kind::GroupChild, i},
                           [&] { return std::visit(*this, kind.children[i]); }))
                    return true;
        return false;
    }

    bool caption(const std::optional<Caption>& caption) {
        return caption &&
               within({ParagraphPathSegment::Kind::Caption}, [&] { return paragraphs(caption->paragraphs); });
    }

    bool regions(const std::vector<HeaderFooter>& list, ParagraphPathSegment::Kind step) {
        for (std::size_t i = 0; i < list.size(); ++i)
            if (within({step, i}, [&] { return paragraphs(list[i].paragraphs); })) return true;
        return false;
    }
};

}  // namespace

std::optional<ParagraphPath> find_saved_lines(const Section& section, std::size_t index) {
    const ParagraphPath start{{ParagraphPathSegment::Kind::Section, index}};
    // A copy, so that `start` is still the section alone when the master pages are searched.
    Search search{start};
    if (search.paragraphs(section.paragraphs, ParagraphPathSegment::Kind::BodyParagraph) ||
        search.regions(section.headers, ParagraphPathSegment::Kind::Header) ||
        search.regions(section.footers, ParagraphPathSegment::Kind::Footer))
        return std::move(search.path);
    if (!section.master_pages) return {};
    const auto has_lines = [&](const MasterPage& page) { return search.paragraphs(page.paragraphs); };
    // There is no kind of step for a master page, so the path that the search built is not given
    // out.
    if (std::ranges::any_of(*section.master_pages, has_lines)) return start;
    return {};
}

}  // namespace quirebox
