#include "hwpx/package_names.h"

#include <algorithm>
#include <charconv>

namespace quirebox {

std::string section_entry(std::size_t number) { return "Contents/section" + std::to_string(number) + ".xml"; }

std::optional<std::uint64_t> master_page_number(std::string_view entry) {
    static constexpr std::string_view start = "Contents/masterpage", end = ".xml";
    if (!entry.starts_with(start) || !entry.ends_with(end) || entry.size() <= start.size() + end.size()) return {};
    const char* digits = entry.data() + start.size();
    const char* stop = entry.data() + entry.size() - end.size();
    std::uint64_t number = 0;
    const auto [read, error] = std::from_chars(digits, stop, number);
    if (error != std::errc() || read != stop) return {};
    return number;
}

std::string clean_picture_name(std::string_view name) {
    std::string clean;
    while (!name.empty()) {
        const std::string_view step = name.substr(0, name.find('/'));
        name.remove_prefix(std::min(step.size() + 1, name.size()));
        if (step.empty() || step == "..") continue;
        if (!clean.empty()) clean += '/';
        clean += step;
    }
    return clean;
}

}  // namespace quirebox
