// What the decoders of one section share, and how they call one another: texts hold objects, objects hold texts.
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "core/document.h"
#include "hwpx/copy_room.h"
#include "hwpx/error.h"
#include "hwpx/mapping/stand_ins.h"
#include "hwpx/schema/controls.h"
#include "hwpx/schema/section_properties.h"
#include "hwpx/schema/shapes.h"
#include "hwpx/schema/table.h"
#include "hwpx/warning.h"

namespace quirebox {

/// What sections refer to in the rest of the package.
struct ReferredParts {
    std::map<std::string, std::string, std::less<>> charts;    ///< chart parts by entry name
    std::map<std::string, std::string, std::less<>> pictures;  ///< entry names by the manifest's ids
    CopyRoom copy_room;
};

/// Where the paragraphs and runs of one part were read: the nodes that their SourceIndex names.
struct SourceNodes : std::vector<const XmlNode*> {
    /// The source of a field is its first hp:t. For those that have more: the others, by the index of the first.
    std::map<std::uint32_t, std::vector<const XmlNode*>> further_texts;
};

struct DecodeContext {
    ReferredParts& parts;
    HwpxDecodeWarnings& warnings;
    SourceNodes* sources = nullptr;  ///< null when nobody will ask
    ParagraphPath path{};
    /// Fields that go on behind their paragraph, by their ids: the names of those that are bookmarks.
    std::map<std::string, std::optional<std::string>, std::less<>> left_open{};
    const HxText* note_blank = nullptr;  ///< that behind the number of the note being read

    /// Tells of visible content that the document model has no place for.
    void leave_out(std::string_view content) { warnings.add(ContentLeftOut{path, std::string(content)}); }

    SourceIndex source_index(SourceNode source) {
        if (!sources || !source.node) return {};
        sources->push_back(source.node);
        return {static_cast<std::uint32_t>(sources->size() - 1)};
    }
};

// ---- Text

Paragraph decode_paragraph(const HxParagraph& paragraph, unsigned depth, DecodeContext& context);
/// The paragraphs one level deeper than `depth`.
std::vector<Paragraph> decode_sublist(const HxSubList& list, unsigned depth, DecodeContext& context);

// ---- Objects: each appends what it becomes, which may be nothing or several runs' worth

/// How much larger than it was drawn something shows. Members of a group are given that of the group.
struct ObjectScale;

void decode_object(const HxTable&, unsigned depth, DecodeContext&, RunContents&);
void decode_object(const HxPic&, unsigned depth, DecodeContext&, RunContents&, const ObjectScale* = nullptr);
void decode_object(const HxRect&, unsigned depth, DecodeContext&, RunContents&, const ObjectScale* = nullptr);
void decode_object(const HxLine&, unsigned depth, DecodeContext&, RunContents&, const ObjectScale* = nullptr);
void decode_object(const HxEllipse&, unsigned depth, DecodeContext&, RunContents&, const ObjectScale* = nullptr);
void decode_object(const HxPolygon&, unsigned depth, DecodeContext&, RunContents&, const ObjectScale* = nullptr);
void decode_object(const HxCurve&, unsigned depth, DecodeContext&, RunContents&, const ObjectScale* = nullptr);
void decode_object(const HxConnectLine&, unsigned depth, DecodeContext&, RunContents&, const ObjectScale* = nullptr);
void decode_object(const HxEquation&, unsigned depth, DecodeContext&, RunContents&, const ObjectScale* = nullptr);
void decode_object(const HxTextArt&, unsigned depth, DecodeContext&, RunContents&, const ObjectScale* = nullptr);
void decode_object(const HxContainer&, unsigned depth, DecodeContext&, RunContents&, const ObjectScale* = nullptr);
void decode_object(const HxRunSwitch&, unsigned depth, DecodeContext&, RunContents&, const ObjectScale* = nullptr);

Caption decode_caption(const HxCaption& caption, unsigned depth, DecodeContext& context);

}  // namespace quirebox
