// Walks over all paragraphs and runs of a document, however deep they stand.
#pragma once

#include <functional>

#include "core/document.h"
#include "core/tree_path.h"

namespace quirebox {

/// Visits every paragraph of the section: the body, headers, footers, master pages, and what their tables and
/// controls hold. A paragraph comes before what its runs hold, so the visitor may change these.
/// Captions of pictures are not visited.
void for_each_paragraph(Section& section, const std::function<void(Paragraph&)>& visit);
void for_each_paragraph(const Section& section, const std::function<void(const Paragraph&)>& visit);

/// The same for all sections, with the captions of pictures.
void for_each_paragraph(Document& document, const std::function<void(Paragraph&)>& visit);
void for_each_paragraph(const Document& document, const std::function<void(const Paragraph&)>& visit);

/// What holds the paragraph of a run. Body stands for any list that a walk starts with.
enum class Container : std::uint8_t { Body, Cell, Caption, Note, Shape };

/// Where a run stands.
struct RunPlace {
    std::size_t section = 0;
    TreePath path{"paragraphs"};  ///< in the section: "paragraphs[3].runs[1]"
    Container container = Container::Body;
    std::optional<std::size_t> table;  ///< the ordinal of the innermost table around the run
    std::size_t next_table = 0;        ///< the ordinal that the next table gets: the run's own, if it holds one
};

using RunVisitor = std::function<void(Paragraph&, Run&, const RunPlace&)>;
using ConstRunVisitor = std::function<void(const Paragraph&, const Run&, const RunPlace&)>;

/// Visits the runs that users of queries and edits can name: those of the body and of its tables, notes, shapes and
/// captions. Members of groups and the texts of memos are left out, but not the runs that a memo is attached to: they
/// belong to the paragraph. Tables are numbered in the order of the walk.
void for_each_run(Document& document, const RunVisitor& visit);
void for_each_run(const Document& document, const ConstRunVisitor& visit);

/// The same for one list of paragraphs. `place` says where it stands and goes on counting tables.
void for_each_run(std::vector<Paragraph>& paragraphs, RunPlace& place, const RunVisitor& visit);
void for_each_run(const std::vector<Paragraph>& paragraphs, RunPlace& place, const ConstRunVisitor& visit);

/// Visits all images, wherever they stand.
void for_each_image(Section& section, const std::function<void(Image&)>& visit);
void for_each_image(Document& document, const std::function<void(Image&)>& visit);
void for_each_image(const Document& document, const std::function<void(const Image&)>& visit);

/// The objects in the body, headers and footers of a section, also those that stand in others.
struct ShapeCounters {
    std::uint64_t tables = 0, images = 0, text_boxes = 0, lines = 0, rectangles = 0, polygons = 0;
};
ShapeCounters count_objects(const Section& section);

/// The id that an object brings: the one that cross-references name, else that of the file it was read from.
std::optional<ObjectId> own_id(const auto& object) {
    if (object.inst_id) return object.inst_id;
    if constexpr (requires { object.saved_id; })
        if (object.saved_id.value) return ObjectId{object.saved_id.value};
    return {};
}

/// Visits the ids that objects bring and that cross-references name.
void for_each_object_id(const Document& document, const std::function<void(ObjectId)>& visit);

/// Gives objects that a cross-reference names the id that they have in their file. Others go without: an id says
/// nothing more, and a new file gives them new ones.
void name_reference_targets(Document& document);

/// What the rest of a document may rely on in a paragraph and all that stands in it.
struct ReferenceMarkers {
    bool has_reference = false;  ///< a bookmark, a cross-reference, or an object with an id that one can name
    std::size_t index_marks = 0;
};
ReferenceMarkers scan_reference_markers(const Paragraph& paragraph);

/// Sets the z-order of all objects to 0, so that two documents can be compared without it.
void strip_z_orders(Document& document);

}  // namespace quirebox
