/*
 * Turns the line segments saved with a paragraph into a layout cache, provided that each of them
 * can be placed in the text that was decoded. It has to run once the flow is complete, because the
 * runs, and any fault noted while they were read, decide whether the lines can be used.
 */
#include "hwpx/mapping/saved_lines.h"

#include "hwpx/reader/paragraph.h"

namespace quirebox {

std::optional<LayoutCache> decode_lines(const HxParagraph& paragraph, TextFlow& flow) {
    if (!paragraph.linesegarray) return {};
    const auto drop = [&](std::string reason) {
        flow.context.warnings.add(LayoutCacheDropped{flow.context.path, std::move(reason)});
        return std::nullopt;
    };
    if (!flow.lines_fault.empty()) return drop(std::move(flow.lines_fault));

    const std::vector<HxLineSeg>& lines = paragraph.linesegarray->lineseg;
    // Most paragraphs have one line, which starts where they do: nothing needs to be counted.
    const bool one_start = lines.size() == 1 && lines[0].textpos == 0;
    const TextPositions positions =
        one_start ? TextPositions(flow.runs) : text_positions(paragraph, flow.run_of_content, flow.runs);
    LayoutCache cache;
    cache.lines.reserve(lines.size());
    for (const HxLineSeg& wire : lines) {
        LineSeg& line = cache.lines.emplace_back();
        copy_line(wire, line);
        // One line that cannot be placed discards the whole cache, with the lines already copied.
        if (auto fault = positions.place(line)) return drop(std::move(*fault));
    }
    return cache;
}

}  // namespace quirebox
