// A paragraph while it is being read: what the decoders of its texts, controls and fields add to.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "core/text_positions.h"
#include "hwpx/reader/context.h"

namespace quirebox {

/// A field whose end has not come yet. What stands in it is read like all other text; the end decides what becomes of
/// it.
struct OpenField {
    const HxFieldBegin* begin;
    CharShapeIndex shape;
    std::size_t first_run, first_content;  ///< of what is in the field
};

struct TextFlow {
    unsigned depth;
    DecodeContext& context;
    std::vector<Run> runs{};
    CharShapeIndex shape{};  ///< of the run in the file that is being read
    bool is_heading = false;
    std::vector<OpenField> open_fields{};
    std::vector<std::uint32_t> run_of_content{};  ///< for TextPositions
    std::string lines_fault{};                    ///< why the saved lines say nothing about the text, if they don't

    /// The depth of what is read next. An open memo adds a level: the runs that it is attached to will stand in it.
    unsigned nesting() const;
    void add(RunContent content, SourceIndex source = {});
    void add(Control control);
    void distrust_lines(std::string reason);
};

void decode_control(const HxCtrl& control, TextFlow& flow);
control::Dutmal decode_dutmal(const HxDutmal& dutmal);
control::Compose decode_compose(const HxCompose& compose);

void begin_field(const HxFieldBegin& begin, TextFlow& flow);
void end_field(const HxFieldEnd& end, TextFlow& flow);
/// For the fields that do not end in their paragraph.
void leave_fields_open(TextFlow& flow);

/// The saved lines, or none with a warning when they do not fit the text.
std::optional<LayoutCache> decode_lines(const HxParagraph& paragraph, TextFlow& flow);

}  // namespace quirebox
