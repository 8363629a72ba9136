// Fits the items of a line into its width and draws them.
#include <algorithm>

#include "pdf/layout/decorations.h"
#include "pdf/layout/line.h"

namespace quirebox::pdf {
namespace {

double width_of(const auto& items, auto... kinds) {
    double width = 0;
    for (const auto& item : items)
        if (sizeof...(kinds) == 0 || ((item.kind == kinds) || ...)) width += item.advance;
    return width;
}

/// Shares out what is left over: among the blanks, or among all gaps.
void spread(auto items, double free, bool over_all_gaps) {
    using Item = decltype(items)::value_type;
    const auto is_blank = [](const Item& item) { return item.kind == Item::Blank; };
    // What a tab or blanks have put in its place stays there.
    const auto last_tab = std::ranges::find(items.rbegin(), items.rend(), Item::Tab, &Item::kind);
    const auto first = std::find_if_not(last_tab.base(), items.end(), is_blank);
    if (items.end() - first < 2) return;
    const std::span gaps(first, items.end() - 1);
    const auto blanks = over_all_gaps ? 0 : std::ranges::count_if(gaps, is_blank);
    for (Item& item : gaps)
        if (blanks == 0 || is_blank(item)) item.advance += free / static_cast<double>(blanks ? blanks : gaps.size());
}

}  // namespace

/// Neither the head nor the blanks at the end.
std::span<Line::Item> Line::fitted_items() {
    std::span<Item> items = std::span(items_).subspan(head_items_);
    while (!items.empty() && items.back().kind == Item::Blank) items = items.first(items.size() - 1);
    return items;
}

/// A substitute font can be wider than the one that was saved for. Tabs give way first, then blanks, then the letters
/// get narrower. Where an edit has put in far more text than that makes room for, all gets smaller, to stay on the
/// page.
void Line::squeeze(std::span<Item> items, double excess) {
    constexpr std::pair<Item::Kind, double> yields[] = {{Item::Tab, 0.8}, {Item::Blank, 0.4}, {Item::Letter, 0.5}};
    for (const auto& [kind, most] : yields) {
        const double width = width_of(items, kind);
        if (width <= 0 || excess <= 0) continue;
        const double share = std::min(excess / width, most);
        excess -= share * width;
        for (Item& item : items) {
            if (item.kind != kind) continue;
            item.advance *= 1 - share;
            // In steps, since each width is a font of its own for Cairo.
            if (kind == Item::Letter) item.em.x *= 1 - std::round(share * 25) / 25;
        }
    }
    const double width = width_of(items, Item::Tab, Item::Blank, Item::Letter);
    if (excess < 1 || width <= 0) return;
    const double scale = std::max(1 - excess / width, 0.01), step = std::exp2(std::floor(std::log2(scale) * 16) / 16);
    for (Item& item : items)
        if (item.kind != Item::Object) item.advance *= scale, item.em = item.em * step;
}

Block Line::set(double room, Alignment alignment, bool is_last) && {
    const std::span<Item> items = fitted_items();
    const double for_items = room - width_of(std::span(items_).first(head_items_));
    const double free = for_items - width_of(items);
    double start = 0;
    if (free < 0) {
        if (width_of(items, Item::Object) < for_items) squeeze(items, -free);
    } else if (alignment == Alignment::Center || alignment == Alignment::Right) {
        start = alignment == Alignment::Center ? free / 2 : free;
    } else if (alignment == Alignment::Justify ? !is_last && !ends_in_break_ : alignment != Alignment::Left) {
        spread(items, free, alignment == Alignment::Distribute);
    }
    Block block;
    draw_decorations(start, room > 0 ? room : width_, block);
    std::size_t held = block.marks.size();
    for (const Block& object : objects_) held += object.marks.size();
    draw_items(start, block);
    context_.budget.hold(block.marks.size() - held, glyphs_.size());
    return block;
}

void Line::draw_items(double x, Block& block) {
    auto glyph = glyphs_.begin();
    auto object = objects_.begin();
    std::string_view characters = characters_;
    for (auto item = items_.begin(); item != items_.end();) {
        if (!item->face) {
            if (item->kind == Item::Object) block.add(std::move(*object++), {x, 0});
            else draw_leader(*item->shape, item->leader, x, x + item->advance, block.marks);
            x += item++->advance;
            continue;
        }
        const Item& first = *item;
        const auto end = std::find_if(item, items_.end(), [&](const Item& other) {
            return other.face != first.face || other.shape != first.shape || other.em.y != first.em.y ||
                   (other.em.x != first.em.x && other.kind != Item::Blank);
        });
        Text text{first.face, first.em, first.shape->text_color};
        text.glyphs.reserve(end - item);
        text.clusters.reserve(end - item);
        std::size_t bytes = 0;
        for (; item != end; x += item++->advance) {
            for (const auto& [id, at] : std::span(std::exchange(glyph, glyph + item->glyphs), item->glyphs))
                text.glyphs.push_back({id, {x + at.x * text.em.x, at.y * text.em.y - item->rise}});
            text.clusters.push_back({static_cast<int>(item->bytes), static_cast<int>(item->glyphs)});
            bytes += item->bytes;
            if (item->kind == Item::Letter) draw_emphasis(*item->shape, x + item->advance / 2, block.marks);
        }
        text.characters = characters.substr(0, bytes);
        characters.remove_prefix(bytes);
        draw_text(std::move(text), *first.shape, block.marks);
    }
}

/// Blanks at the end can hang over the line; their underline does not.
void Line::draw_decorations(double x, double room, Block& block) const {
    for (auto item = items_.begin(); item != items_.end();) {
        const HwpxCharShape* shape = item->shape;
        const double from = x;
        for (; item != items_.end() && item->shape == shape; ++item) x += item->advance;
        if (shape && from < room) decorate(*shape, from, std::min(x, room), context_, block.marks);
    }
}

}  // namespace quirebox::pdf
