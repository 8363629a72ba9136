// Texts of one run each, for as long as nothing decodes and encodes whole ones.
#pragma once

#include "hwpx/reader/context.h"
#include "hwpx/writer/context.h"

namespace quirebox {

// Converts sublists to paragraphs and back, keeping only text and tables and skipping other
// content. Tables go through decode_object and encode_object with depth + 1, so nesting counts
// towards the limit that check_nesting enforces. Both functions are weak, so an ordinary
// definition linked into the same program takes their place without a clash.
[[gnu::weak]] std::vector<Paragraph> decode_sublist(const HxSubList& list, unsigned depth, DecodeContext& context) {
    check_nesting("sublist", depth);
    std::vector<Paragraph> paragraphs;
    for (const HxParagraph& paragraph : list.p) {
        RunContents contents;
        // Only the first run is read; at(0) throws for a paragraph without one.
        for (const HxRunContent& content : paragraph.run.at(0).content) {
            if (auto* text = std::get_if<HxText>(&content))
                contents.emplace_back(std::get<std::string>(text->parts.at(0)));
            if (auto* table = std::get_if<Box<HxTable>>(&content)) decode_object(**table, depth + 1, context, contents);
        }
        // Each piece of content gets its own paragraph, so text and a table in one run become two.
        for (RunContent& content : contents) paragraphs.emplace_back().runs.push_back({.content = std::move(content)});
    }
    return paragraphs;
}

[[gnu::weak]] HxSubList encode_sublist(const std::vector<Paragraph>& paragraphs, std::string_view vert_align,
                                       unsigned depth, EncodeContext& context) {
    check_nesting("sublist", depth);
    HxSubList list{.textDirection = "HORIZONTAL", .lineWrap = "BREAK", .vertAlign = std::string(vert_align)};
    for (const Paragraph& paragraph : paragraphs) {
        HxRun& run = list.p.emplace_back().run.emplace_back();
        const RunContent& content = paragraph.runs.at(0).content;
        if (auto* text = std::get_if<std::string>(&content)) run.content.push_back(HxText{{*text}});
        if (auto* table = std::get_if<Box<Table>>(&content))
            run.content.push_back(Box(encode_object(**table, depth + 1, context)));
    }
    return list;
}

}  // namespace quirebox
