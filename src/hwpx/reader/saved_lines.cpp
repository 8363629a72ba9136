#include "hwpx/saved_lines.h"

#include "hwpx/reader/paragraph.h"

namespace quirebox {

std::optional<LayoutCache> decode_lines(const HxParagraph& paragraph, TextFlow& flow) {
    if (!paragraph.linesegarray) return {};
    const auto drop = [&](std::string reason) {
        flow.context.warnings.push_back(LayoutCacheDropped{flow.context.path, std::move(reason)});
        return std::nullopt;
    };
    if (!flow.lines_fault.empty()) return drop(std::move(flow.lines_fault));

    const TextPositions positions = text_positions(paragraph, flow.run_of_content, flow.runs);
    LayoutCache cache;
    cache.lines.reserve(paragraph.linesegarray->lineseg.size());
    for (const HxLineSeg& wire : paragraph.linesegarray->lineseg) {
        LineSeg& line = cache.lines.emplace_back();
        copy_line(wire, line);
        if (auto fault = positions.place(line)) return drop(std::move(*fault));
    }
    return cache;
}

}  // namespace quirebox
