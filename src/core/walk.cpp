/*
 * Goes through a document depth first and hands what it meets to a visitor. One template does the
 * walking: paragraphs lead to runs, runs to their content, and tables, captions and controls back
 * to paragraphs. A Reach says which side branches are entered, and the parameter types of the
 * visitor decide at compile time what it is called for. A RunPlace, shared by reference, follows
 * the descent and is put back on the way up, except for its count of tables. The functions at the
 * end pair a Reach with a visitor.
 */
#include "core/walk.h"

#include <initializer_list>
#include <set>
#include <span>
#include <utility>

namespace quirebox {
namespace {

/// What a walk enters besides tables, notes, shapes and what memos are attached to.
struct Reach {
    // Covers the children of a control and the content of one with anchor_runs. The anchor_runs
    // themselves are entered whatever this says.
    bool groups_and_memos;
    // Concerns an Image only: captions of tables and of controls are entered in any case.
    bool picture_captions;
    bool table_caption_first;  ///< before the cells, else after them
    bool master_pages = true;
};

constexpr Reach all_paragraphs{.groups_and_memos = true, .picture_captions = false, .table_caption_first = false};
// The caption goes first here, which shows in the numbers: a table inside the caption of table 0
// becomes 1, and one in its cells 2.
constexpr Reach named_runs{.groups_and_memos = false, .picture_captions = true, .table_caption_first = true};
constexpr Reach everything{.groups_and_memos = true, .picture_captions = true, .table_caption_first = false};
constexpr Reach page_flow{
    .groups_and_memos = true, .picture_captions = true, .table_caption_first = false, .master_pages = false};

// A new kind of control with paragraphs counts as a Shape until it gets a specialization like the
// two below.
template <class Kind>
constexpr Container container_in = Container::Shape;
template <>
constexpr Container container_in<control::Footnote> = Container::Note;
template <>
constexpr Container container_in<control::Endnote> = Container::Note;

/// `Visit` is called for paragraphs, for runs with their places, for tables, pictures and each kind of control: for
/// those of them that it takes.
template <class Visit>
class Walk {
public:
    Walk(Reach reach, RunPlace& place, Visit visit) : reach_(reach), place_(place), visit_(std::move(visit)) {}

    void paragraphs(std::span<Paragraph> list, Container container) {
        const Container outer = std::exchange(place_.container, container);
        // Lists nest, so the holder is kept. If it were not put back, the anchor_runs that follow
        // the content of a memo would be reported with the last paragraph of that content.
        Paragraph* const holder = paragraph_;
        for (std::size_t i = 0; i < list.size(); ++i) {
            paragraph_ = &list[i];
            call(list[i]);
            within({i, "runs"}, [&] { runs(list[i].runs); });
        }
        paragraph_ = holder;
        place_.container = outer;
    }

private:
    // A thing that the visitor does not take is skipped. A generic visitor with one parameter is
    // called for paragraphs too, but not for runs, which come with three arguments.
    template <class... Things>
    void call(Things&... things) {
        if constexpr (std::is_invocable_v<Visit&, Things&...>) visit_(things...);
    }

    template <class Action>
    void within(std::initializer_list<TreeStep> steps, Action action) {
        constexpr bool tells_places = std::is_invocable_v<Visit&, Paragraph&, Run&, const RunPlace&>;
        if constexpr (!tells_places) return action();
        const std::size_t depth = place_.path.size();
        place_.path.insert(place_.path.end(), steps);
        action();
        // Cuts off what this level added, so that siblings start from the same prefix: after
        // paragraphs[3].runs[1] the path is back at paragraphs[3].runs before run 2.
        place_.path.resize(depth);
    }

    void runs(std::vector<Run>& list) {
        for (std::size_t i = 0; i < list.size(); ++i) {
            within({i}, [&] {
                // The run is reported before its content, while next_table is still the number
                // that a table in it will get.
                call(*paragraph_, list[i], std::as_const(place_));
                within({"content"}, [&] { content(list[i].content); });
            });
        }
    }

    void content(RunContent& content) {
        if (auto* table = std::get_if<Box<Table>>(&content)) within({"Table"}, [&] { cells_and_caption(**table); });
        if (auto* image = std::get_if<Box<Image>>(&content)) {
            call(**image);
            if (reach_.picture_captions) within({"Image"}, [&] { caption((*image)->caption); });
        }
        if (auto* held = std::get_if<Box<Control>>(&content)) within({"Control"}, [&] { control(**held); });
    }

    void cells_and_caption(Table& table) {
        call(table);
        // Takes the next number and restores the enclosing one at the end, while next_table only
        // grows. After a nested table 1, the later cells of table 0 are in table 0 again, and its
        // next sibling becomes 2.
        const auto outer = std::exchange(place_.table, place_.next_table++);
        if (reach_.table_caption_first) caption(table.caption);
        for (std::size_t row = 0; row < table.rows.size(); ++row) {
            auto& cells = table.rows[row].cells;
            for (std::size_t cell = 0; cell < cells.size(); ++cell)
                within({"rows", row, "cells", cell, "paragraphs"},
                       [&] { paragraphs(cells[cell].paragraphs, Container::Cell); });
        }
        if (!reach_.table_caption_first) caption(table.caption);
        place_.table = outer;
    }

    void caption(std::optional<Caption>& caption) {
        if (caption) within({"caption", "paragraphs"}, [&] { paragraphs(caption->paragraphs, Container::Caption); });
    }

    void control(Control& control) {
        std::visit([&]<class Kind>(Kind& kind) { within({Kind::heading.name}, [&] { contents_of(kind); }); }, control);
    }

    /// The members tell what a control holds: no kind needs a case of its own.
    template <class Kind>
    void contents_of(Kind& kind) {
        call(kind);
        if constexpr (requires { kind.paragraphs; })
            within({"paragraphs"}, [&] { paragraphs(kind.paragraphs, container_in<Kind>); });
        if constexpr (requires { kind.caption; }) caption(kind.caption);
        // The children are controls themselves, so groups in groups recurse through control().
        // Without the reach the loop ends before its first pass.
        if constexpr (requires { kind.children; })
            for (std::size_t i = 0; reach_.groups_and_memos && i < kind.children.size(); ++i)
                within({"children", i}, [&] { control(kind.children[i]); });
        if constexpr (requires { kind.anchor_runs; }) {
            if (reach_.groups_and_memos) within({"content"}, [&] { paragraphs(kind.content, Container::Note); });
            // These runs belong to the paragraph around the control, so neither paragraph_ nor the
            // container changes for them.
            within({"anchor_runs"}, [&] { runs(kind.anchor_runs); });
        }
    }

    Reach reach_;
    RunPlace& place_;
    Paragraph* paragraph_ = nullptr;  ///< the one whose runs are visited
    Visit visit_;
};

template <class Visit>
void walk_section(Section& section, Reach reach, Visit visit) {
    RunPlace place;
    Walk walk(reach, place, std::move(visit));
    walk.paragraphs(section.paragraphs, Container::Body);
    for (HeaderFooter& header : section.headers) walk.paragraphs(header.paragraphs, Container::Body);
    for (HeaderFooter& footer : section.footers) walk.paragraphs(footer.paragraphs, Container::Body);
    if (!section.master_pages || !reach.master_pages) return;
    for (MasterPage& page : *section.master_pages) walk.paragraphs(page.paragraphs, Container::Body);
}

/// The walks change nothing themselves, so those over constants share their code.
template <class T>
T& writable(const T& value) {
    // Holds only as long as the visitor does not write: the overloads over constants wrap it so
    // that it gets a const reference, and the visitors passed directly just read.
    return const_cast<T&>(value);
}

struct CountObjects {
    ShapeCounters& counts;

    void operator()(Table&) const { ++counts.tables; }
    void operator()(Image&) const { ++counts.images; }
    void operator()(control::TextBox&) const { ++counts.text_boxes; }
    void operator()(control::Line&) const { ++counts.lines; }
    void operator()(control::Rect&) const { ++counts.rectangles; }
    void operator()(control::Polygon&) const { ++counts.polygons; }
};

// An object with an empty inst_id and a saved_id of 7 yields 7; with a saved_id of 0 it yields
// nothing. For a CrossRef its own overload wins and yields the id it points to, so an id can be
// visited more than once.
struct VisitIds {
    const std::function<void(ObjectId)>& visit;

    void operator()(auto& object) const {
        if constexpr (requires { object.inst_id; })
            if (const auto id = own_id(object)) visit(*id);
    }
    void operator()(control::CrossRef& reference) const {
        if (const auto* id = std::get_if<RefTarget::Object>(&reference.target)) visit(*id);
    }
};

// Only inst_id counts here. An object with nothing but a saved_id is noticed once
// name_reference_targets has given it an inst_id.
struct ScanMarkers {
    ReferenceMarkers& markers;

    void operator()(auto& object) const {
        if constexpr (requires { object.inst_id; }) markers.has_reference |= object.inst_id.has_value();
    }
    void operator()(control::Bookmark&) const { markers.has_reference = true; }
    void operator()(control::CrossRef&) const { markers.has_reference = true; }
    void operator()(control::IndexMark&) const { ++markers.index_marks; }
};

using IdSet = std::set<std::uint64_t>;

struct CollectTargets {
    IdSet& targets;

    void operator()(control::CrossRef& reference) const {
        if (const auto* id = std::get_if<RefTarget::Object>(&reference.target)) targets.insert(id->value);
    }
};

// With targets {7}, an object with saved_id 7 and no inst_id gets inst_id 7, and one with saved_id
// 8 stays without. An inst_id that is already there is kept.
struct NameTargets {
    const IdSet& targets;

    void operator()(auto& object) const {
        if constexpr (requires { object.saved_id; })
            if (!object.inst_id && targets.contains(object.saved_id.value)) object.inst_id = {object.saved_id.value};
    }
};

}  // namespace

void for_each_paragraph(Section& section, const std::function<void(Paragraph&)>& visit) {
    walk_section(section, all_paragraphs, [&](Paragraph& paragraph) { visit(paragraph); });
}

void for_each_paragraph(const Section& section, const std::function<void(const Paragraph&)>& visit) {
    for_each_paragraph(writable(section), std::function<void(Paragraph&)>(visit));
}

void for_each_paragraph(Document& document, const std::function<void(Paragraph&)>& visit) {
    for (Section& section : document.sections)
        walk_section(section, everything, [&](Paragraph& paragraph) { visit(paragraph); });
}

void for_each_paragraph(const Document& document, const std::function<void(const Paragraph&)>& visit) {
    for_each_paragraph(writable(document), std::function<void(Paragraph&)>(visit));
}

// On return the path, container and table are as they were, but next_table has moved on, so a
// following call with the same place continues the numbers.
void for_each_run(std::vector<Paragraph>& paragraphs, RunPlace& place, const RunVisitor& visit) {
    Walk(named_runs, place, [&](Paragraph& paragraph, Run& run, const RunPlace& at) {
        visit(paragraph, run, at);
    }).paragraphs(paragraphs, Container::Body);
}

void for_each_run(const std::vector<Paragraph>& paragraphs, RunPlace& place, const ConstRunVisitor& visit) {
    for_each_run(writable(paragraphs), place, RunVisitor(visit));
}

// One place serves all sections, so table numbers run through the document: after two tables in
// section 0, the first in section 1 is number 2. Only the body of a section is walked.
void for_each_run(Document& document, const RunVisitor& visit) {
    RunPlace place;
    for (Section& section : document.sections) {
        for_each_run(section.paragraphs, place, visit);
        ++place.section;
    }
}

void for_each_run(const Document& document, const ConstRunVisitor& visit) {
    for_each_run(writable(document), RunVisitor(visit));
}

void for_each_image(Section& section, const std::function<void(Image&)>& visit) {
    walk_section(section, everything, [&](Image& image) { visit(image); });
}

void for_each_image(Document& document, const std::function<void(Image&)>& visit) {
    for (Section& section : document.sections) for_each_image(section, visit);
}

void for_each_image(const Document& document, const std::function<void(const Image&)>& visit) {
    for_each_image(writable(document), std::function<void(Image&)>(visit));
}

ShapeCounters count_objects(const Section& section) {
    ShapeCounters counts;
    walk_section(writable(section), page_flow, CountObjects{counts});
    return counts;
}

void for_each_object_id(const Document& document, const std::function<void(ObjectId)>& visit) {
    for (const Section& section : document.sections) walk_section(writable(section), everything, VisitIds{visit});
}

// Needs two passes, since a reference may stand before its object or in another section. Without
// references to objects the second is spared.
void name_reference_targets(Document& document) {
    IdSet targets;
    for (Section& section : document.sections) walk_section(section, everything, CollectTargets{targets});
    if (targets.empty()) return;
    for (Section& section : document.sections) walk_section(section, everything, NameTargets{targets});
}

ReferenceMarkers scan_reference_markers(const Paragraph& paragraph) {
    ReferenceMarkers markers;
    RunPlace place;
    Walk(everything, place, ScanMarkers{markers}).paragraphs({&writable(paragraph), 1}, Container::Body);
    return markers;
}

// Writes to the document itself, so whoever still needs the order passes a copy.
void strip_z_orders(Document& document) {
    const auto strip = [](auto& object) {
        if constexpr (requires { object.placement; })
            if (object.placement) object.placement->z_order = 0;
    };
    for (Section& section : document.sections) walk_section(section, everything, strip);
}

}  // namespace quirebox
