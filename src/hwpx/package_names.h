// How the entries of a package are named.
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>

namespace quirebox {

inline constexpr std::string_view header_entry = "Contents/header.xml";
inline constexpr std::string_view content_entry = "Contents/content.hpf";
inline constexpr std::string_view binary_folder = "BinData/";

std::string section_entry(std::size_t number);

/// The number in "Contents/masterpage3.xml"; nothing for other entries.
std::optional<std::uint64_t> master_page_number(std::string_view entry);

bool is_chart_part(std::string_view entry);

/// The name of a picture below BinData, without steps that lead out of it: "../img//a.png" is "img/a.png".
std::string clean_bindata_path(std::string_view name);

/// The same for a path in the package, which may leave BinData out.
std::string picture_name(std::string_view path);

/// Whether this entry of a package is a picture.
bool is_picture(std::string_view entry);

/// The manifest's ids of all pictures of a package by their clean names: "a" for a.png. Where another part or picture
/// has that id, the whole name is one.
std::map<std::string, std::string, std::less<>> picture_ids(const std::set<std::string>& names);

}  // namespace quirebox
