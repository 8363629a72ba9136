/*
 * Builds and recognises the names of package entries, and gives pictures the ids by which a
 * manifest calls them. Paths of pictures are first brought to one clean form below BinData, and
 * both the test for pictures and the choice of ids rest on that form. The functions keep no state;
 * an id is unique only within one call of picture_ids.
 */
#include "hwpx/package_names.h"

#include <algorithm>
#include <charconv>

#include "foundation/text.h"

namespace quirebox {
namespace {

/// "header", "section0" and so on.
bool is_id_of_other_part(std::string_view id) {
    static constexpr std::string_view kinds[] = {"header", "section", "settings", "masterpage"};
    // Cuts the digits off the end before comparing: "section0" becomes "section", and "header"
    // stays whole. An id of digits alone becomes empty, because npos + 1 is 0, and matches no
    // kind.
    return std::ranges::count(kinds, id.substr(0, id.find_last_not_of("0123456789") + 1)) != 0;
}

}  // namespace

std::string section_entry(std::size_t number) { return "Contents/section" + std::to_string(number) + ".xml"; }

std::optional<std::uint64_t> master_page_number(std::string_view entry) {
    static constexpr std::string_view start = "Contents/masterpage", end = ".xml";
    // The size test turns away "Contents/masterpage.xml", which has no room for a digit.
    if (!entry.starts_with(start) || !entry.ends_with(end) || entry.size() <= start.size() + end.size()) return {};
    const char* digits = entry.data() + start.size();
    const char* stop = entry.data() + entry.size() - end.size();
    std::uint64_t number = 0;
    const auto [read, error] = std::from_chars(digits, stop, number);
    // from_chars is content with digits at the start, so "3a" is caught only by looking where it
    // stopped. A number too large for 64 bits comes back as an error.
    if (error != std::errc() || read != stop) return {};
    return number;
}

bool is_chart_part(std::string_view entry) { return entry.starts_with("Chart/") && entry.ends_with(".xml"); }

std::string clean_bindata_path(std::string_view name) {
    std::string clean;
    while (!name.empty()) {
        const std::string_view step = take_until('/', name);
        // A ".." is dropped without taking back the step before it: "a/../b.png" becomes
        // "a/b.png".
        if (step.empty() || step == "..") continue;
        if (!clean.empty()) clean += '/';
        clean += step;
    }
    return clean;
}

std::string picture_name(std::string_view path) {
    if (path.starts_with(binary_folder)) path.remove_prefix(binary_folder.size());
    return clean_bindata_path(path);
}

// The folder's own entry "BinData/" has an empty name and is no picture.
bool is_picture(std::string_view entry) { return entry.starts_with(binary_folder) && !picture_name(entry).empty(); }

std::map<std::string, std::string, std::less<>> picture_ids(const std::set<std::string>& names) {
    std::map<std::string, std::string, std::less<>> ids;
    std::set<std::string> taken;
    for (const std::string& name : names) {
        // Tries the shortest id first. The set is sorted, so of a.jpg and a.png the first gets "a"
        // and the second "a.png". A picture header.png gets "header.png", since "header" belongs
        // to another part.
        for (const std::string& id : {name.substr(0, name.rfind('.')), name, std::string(binary_folder) + name}) {
            if (is_id_of_other_part(id) || !taken.insert(id).second) continue;
            ids.emplace(name, id);
            break;
        }
    }
    return ids;
}

}  // namespace quirebox
