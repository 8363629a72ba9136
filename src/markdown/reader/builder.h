// Builds a document from elements and texts in the order in which they are read. Any order makes a valid document with
// all of the texts. All throw MdError when a limit is exceeded.
#pragma once

#include <vector>

#include "core/document.h"
#include "markdown/limits.h"
#include "markdown/reader/elements.h"
#include "markdown/reader/notes.h"

namespace quirebox::md {

class Builder {
public:
    Builder(const PageSettings& page, bool (*admits_link)(const std::string&), Shapes& shapes, Notes& notes,
            Budget& budget);

    /// HTML need not end its elements, so one that stands too deep is passed over.
    void open(Element element, Origin origin);
    /// Ends the last such element, if there is one that no HTML element named `barrier` stands in.
    void close(Origin origin, std::string_view barrier = {});

    /// Blanks begin no paragraph, unless it is code.
    void text(std::string_view text);
    /// A width or height of 0 is not known.
    void picture(std::string target, std::string_view alternative, HwpUnit width = 0, HwpUnit height = 0);
    void note_reference(std::size_t note);
    /// Makes the item that has just begun the text of a note.
    void define_note(std::size_t note);
    /// Makes the item that has just begun a task.
    void check_box(bool is_checked);
    void rule();
    void end_paragraph();

    bool is_in_code_block() const { return scope().look.role == Role::Code; }

    Document finish() &&;

private:
    /// What holds for the text in an element.
    struct Scope {
        ParagraphLook look;  ///< but for its head
        Marks marks = 0;
        std::size_t link = 0;  ///< with the mark Linked, the place of that element
        std::size_t list = 0;  ///< the place of the innermost one
        HwpUnit width;
        bool is_in_note = false;
        bool is_in_grid = false;  ///< and in none of its cells
    };
    struct Open {
        Element element;
        Origin origin;
        Scope scope;
        std::optional<std::size_t> numbering;  ///< of a list, from its first item on
    };
    /// The paragraphs of the body, of a cell, a note or an object.
    struct Flow {
        std::vector<Paragraph> paragraphs;
        bool is_open = false;          ///< the last paragraph goes on
        std::optional<ItemHead> head;  ///< for the next paragraph
        std::uint64_t first_byte = 0;  ///< `bytes_` when it began
    };

    Scope& scope() { return open_.back().scope; }
    const Scope& scope() const { return open_.back().scope; }
    CharShapeIndex char_shape() { return shapes_.char_shape(scope().look.role, scope().marks); }

    // builder.cpp: paragraphs
    std::vector<Run>& runs();
    void put_break(Paragraph& paragraph);
    void add(Run run);
    void add_block(RunContent content);
    void show_head();
    void begin_flow();
    std::vector<Paragraph> end_flow();
    void begin_section(PageSettings page);
    void end_section();
    void end_full_section();
    void pop();

    // elements.cpp: what each element does
    void begin(const element::Marked&);
    void begin(const element::Link&);
    void begin(const element::Block&);
    void begin(const element::List&);
    void begin(const element::Item&);
    void begin(const element::Grid&);
    void begin(const element::Row&);
    void begin(const element::Cell&);
    void begin(const element::NoteText&) {}  // it begins as an item
    void begin(const element::Remarked&);
    void end(const element::Marked&) {}
    void end(const element::Link&) {}
    void end(const element::Block&) { end_paragraph(); }
    void end(const element::List&) { end_paragraph(); }
    void end(const element::Item&) { show_head(); }
    void end(const element::Grid&);
    void end(const element::Row&) {}
    void end(const element::Cell&);
    void end(const element::NoteText&);
    void end(element::Remarked&);
    bool add_to_section(Remark& remark, std::vector<Paragraph>& content);
    void add_content(std::vector<Paragraph> content, bool is_block);
    void add_remarked(element::Remarked& remarked, std::vector<Paragraph> content);

    bool (*admits_link_)(const std::string&);
    Shapes& shapes_;
    Notes& notes_;
    Budget& budget_;
    Document document_;
    std::vector<Open> open_;  ///< the first stands for the document
    std::vector<Flow> flows_;
    std::vector<Table> tables_;
    Break break_;              ///< for the next paragraph of the body
    std::uint64_t bytes_ = 0;  ///< about what a copy of all that was built would cost
};

}  // namespace quirebox::md
