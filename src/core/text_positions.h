// Where the saved lines of a paragraph start: files count places in its text, the model has runs.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/paragraph.h"

namespace quirebox {

/// The text of one paragraph as files count it, in UTF-16 code units: a tab and whatever is no text take 8. Built
/// piece by piece from its begin, each with the run of the model that has it now.
class TextPositions {
public:
    static constexpr std::uint32_t control_width = 8;
    /// In place of a run for what the model has nowhere. A line that starts there starts with the next run.
    static constexpr std::uint32_t no_run = UINT32_MAX;

    explicit TextPositions(const std::vector<Run>& runs) : runs_(runs) {}

    /// Characters that the run holds or, as a control, shows. They must outlive this object. A tab that a file has
    /// as a plain character takes one place.
    void add_text(std::uint32_t run, std::string_view text, std::uint32_t tab_width = control_width);
    /// The control that the run was made from.
    void add_control(std::uint32_t run);
    /// A control within the text of the run.
    void add_mark(std::uint32_t run) { add(run, {}, control_width); }

    /// Turns the textpos of a saved line from the file's into the model's, and finds the line's start. Says what is
    /// wrong when no line can start there.
    std::optional<std::string> place(LineSeg& line) const;

    /// The file's textpos of a line that starts here.
    std::uint32_t find(const LineStart& start) const;

private:
    struct Piece {
        std::uint32_t begin = 0;
        std::uint32_t text_before = 0;  ///< in the model
        LineStart start{};
        std::string_view text{};
        std::uint32_t tab_width = control_width;
    };

    void add(std::uint32_t run, std::string_view text, std::uint32_t width);
    bool is_counted(std::uint32_t run) const;

    const std::vector<Run>& runs_;
    std::vector<Piece> pieces_;
    std::uint32_t end_ = 0, text_end_ = 0, next_run_ = 0;
};

}  // namespace quirebox
