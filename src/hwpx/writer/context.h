// What the encoders of one package share, and how they call one another: texts hold objects, objects hold texts.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "core/walk.h"
#include "hwpx/copy_room.h"
#include "hwpx/error.h"
#include "hwpx/schema/controls.h"
#include "hwpx/schema/section_properties.h"
#include "hwpx/schema/shapes.h"
#include "hwpx/schema/table.h"
#include "hwpx/warning.h"

namespace quirebox {

/// Numbers the objects and fields of a package, past the numbers that the document brings.
class ObjectIds {
public:
    explicit ObjectIds(std::uint64_t first = 1) : last_(first - 1) {}
    /// Keeps an id for the object that brings it.
    void reserve(std::uint64_t taken) { taken_.insert(taken); }
    /// The reserved id for the first object that asks for it. A copy of that object gets an id of its own.
    std::uint64_t claim(std::uint64_t own) { return claimed_.insert(own).second ? own : next(); }
    std::uint64_t next() {
        while (taken_.contains(++last_)) {
        }
        return last_;
    }

private:
    std::set<std::uint64_t> taken_, claimed_;
    std::uint64_t last_;
};

/// An entry of the package that a section brings with it: a chart, an OLE object, a master page.
struct PackagePart {
    std::string name;  ///< with its folder; the manifest's id is the file name without its extension
    std::string content;
};

struct EncodeContext {
    ObjectIds ids{};
    std::map<std::string, std::string, std::less<>> picture_ids{};  ///< the manifest's ids by entry names
    bool write_saved_lines = false;
    std::uint64_t next_footnote = 1, next_endnote = 1, next_ole_object = 1;
    std::vector<PackagePart> charts, ole_objects, master_pages;
    std::vector<HwpxWarning> warnings;
    ParagraphPath path;
    /// What the next paragraph begins with, in a run of its own: the settings of a section, the number of a note.
    std::vector<HxRunContent> opening{};
    std::map<std::string, HxFieldEnd, std::less<>> open_ranges{};  ///< ends that bookmarks still need, by name
    /// What the finished parts will cost a reader.
    std::uint64_t bytes_written = 0, nodes_written = 0, left_out = 0;
    std::uint64_t unwritten_marks = 0;  ///< line breaks and the like, since the last paragraph of the body
    CopyRoom copy_room{};

    /// Tells of content that packages have no form for, as often as the reader would.
    void leave_out(std::string content) {
        if (left_out++ < HwpxDecodeWarnings::most) warnings.push_back(ContentLeftOut{path, std::move(content)});
    }
};

// ---- Text

HxParagraph encode_paragraph(const Paragraph& paragraph, std::size_t index, unsigned depth, EncodeContext& context);
/// The paragraphs one level deeper than `depth`.
HxSubList encode_sub_list(const std::vector<Paragraph>& paragraphs, std::string_view vert_align, unsigned depth,
                          EncodeContext& context);
/// Adds one run; several when a memo is attached to text of several looks, none for what packages cannot hold.
void encode_run(const Run& run, unsigned depth, EncodeContext& context, std::vector<HxRun>& runs);

// ---- Objects: the element that each becomes, in a run or in a group

HxTable encode_object(const Table& table, unsigned depth, EncodeContext& context);
HxPic encode_object(const Image& image, unsigned depth, EncodeContext& context);
HxRect encode_object(const control::TextBox& box, unsigned depth, EncodeContext& context);
HxLine encode_object(const control::Line& line, unsigned depth, EncodeContext& context);
HxRect encode_object(const control::Rect& rectangle, unsigned depth, EncodeContext& context);
HxEllipse encode_object(const control::Ellipse& ellipse, unsigned depth, EncodeContext& context);
HxEllipse encode_object(const control::Arc& arc, unsigned depth, EncodeContext& context);
HxPolygon encode_object(const control::Polygon& polygon, unsigned depth, EncodeContext& context);
HxCurve encode_object(const control::Curve& curve, unsigned depth, EncodeContext& context);
HxConnectLine encode_object(const control::ConnectLine& line, unsigned depth, EncodeContext& context);
HxEquation encode_object(const control::Equation& equation, unsigned depth, EncodeContext& context);
HxTextArt encode_object(const control::TextArt& art, unsigned depth, EncodeContext& context);
HxContainer encode_object(const control::Group& group, unsigned depth, EncodeContext& context);
HxRunSwitch encode_object(const control::Chart& chart, unsigned depth, EncodeContext& context);
HxRunSwitch encode_object(const control::EmbeddedChart& chart, unsigned depth, EncodeContext& context);

HxCaption encode_caption(const Caption& caption, HwpUnit object_width, unsigned depth, EncodeContext& context);

}  // namespace quirebox
