// What paragraphs hold in their own runs, as reports count it.
#pragma once

#include "core/paragraph.h"

namespace quirebox {

struct ContentCounts {
    std::uint64_t paragraphs = 0, tables = 0, images = 0, charts = 0;

    void add(const Paragraph& paragraph) {
        ++paragraphs;
        for_each_content(paragraph.runs, [this](const RunContent& content) {
            tables += std::holds_alternative<Box<Table>>(content);
            images += std::holds_alternative<Box<Image>>(content);
            charts += get_control<control::Chart>(content) != nullptr;
        });
    }
};

}  // namespace quirebox
