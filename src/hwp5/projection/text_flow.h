// A paragraph while it is being read: what its characters, controls and fields add to.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "core/text_positions.h"
#include "hwp5/projection/context.h"

namespace quirebox::hwp5 {

/// A field whose end has not come yet. What stands in it is read like all other text; the end decides what becomes of
/// it.
struct OpenField {
    std::uint32_t id = 0;  ///< 0 when only its text will stay
    std::string command, name;
    CharShapeIndex shape;
    std::size_t first_run = 0, first_piece = 0;  ///< of the field's own begin
};

/// A stretch of the text in the file, for TextPositions.
struct TextPiece {
    std::uint32_t run = TextPositions::no_run;
    std::string text{};  ///< empty for a control
};

struct TextFlow {
    unsigned depth;  ///< grows by one under each memo, which holds the runs that it is attached to
    ProjectionContext& context;
    bool is_body = depth == 0;
    std::vector<Run> runs{};
    CharShapeIndex shape{};  ///< at the place that is being read
    std::vector<TextPiece> pieces{};
    std::vector<OpenField> open_fields{};

    void add(RunContent content);
    void add(Control control);
};

/// Adds the runs of any control but a field.
void project_controls(const Hwp5Control& control, TextFlow& flow);

/// `control` is null when the paragraph has no record for the field; its text then says which it would have been.
void begin_field(const Hwp5Control* control, std::uint32_t id_in_text, TextFlow& flow);
/// Ends the innermost field, if one is open.
void end_field(TextFlow& flow);

/// What the CtrlData of a field or a bookmark calls it; none when that is missing or damaged.
std::optional<std::string> name_of(const Hwp5Control& control);

}  // namespace quirebox::hwp5
