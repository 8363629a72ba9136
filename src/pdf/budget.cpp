#include "pdf/budget.h"

#include <algorithm>

namespace quirebox::pdf {
namespace {

/// The least is what 10,000 full pages of text need, and a third more. The bytes of a page that was scanned in
/// black and white pay for its pixels.
constexpr Work least_limit = 18e9, greatest_limit = 40 * least_limit, for_byte_of_file = 18'000;
constexpr Work kept_from_extras = least_limit / 5;

constexpr Work for_new_byte = 10;  // of memory

/// With the room to grow that their lists have.
double bytes_of(std::size_t marks, std::size_t glyphs) { return 800.0 * marks + 64.0 * glyphs; }

/// A shadow is held with its text.
std::size_t count_glyphs(const Marks& marks) {
    std::size_t count = 0;
    for (const Mark& mark : marks)
        if (const auto* text = std::get_if<Text>(&mark.content); text && text->ink != Text::Ink::Shadow)
            count += text->glyphs.size();
    return count;
}

}  // namespace

Budget::Budget(std::size_t file_size, const Faults& faults)
    : limit_(std::clamp(for_byte_of_file * file_size, least_limit, greatest_limit)), faults_(faults) {}

bool Budget::afford(Work work) {
    if (!(spent_ + work <= limit_ - kept_from_extras)) return false;
    spent_ += work;
    return true;
}

void Budget::hold(std::size_t new_marks, std::size_t their_glyphs) {
    // Each table and box around them will move them again.
    spend(new_marks * (price::thing + price::point * faults_.path.size()));
    held_ += bytes_of(new_marks, their_glyphs);
    if (held_ > most_held_) spend(for_new_byte * (held_ - std::exchange(most_held_, held_)));
}

void Budget::hold_copy(const Marks& marks) {
    const std::size_t glyphs = count_glyphs(marks);
    hold(marks.size(), glyphs);
    spend(price::step * glyphs);
    for (const Mark& mark : marks)
        if (const auto* figure = std::get_if<Figure>(&mark.content)) spend(price::point * figure->path.points.size());
}

void Budget::release(const Page& page) {
    constexpr double reused = 2e6;  // the lists of a larger page get new memory each time
    const double bytes = bytes_of(page.marks.size(), count_glyphs(page.marks));
    held_ = std::max(held_ - bytes, 0.0);
    spend(for_new_byte * std::max(bytes - reused, 0.0));
}

}  // namespace quirebox::pdf
