// The streams of a HWP 5.0 file, read within fixed limits.
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "hwp5/budget.h"

namespace quirebox::hwp5 {

struct Hwp5FileHeader {
    std::uint32_t version = 0;  ///< 5.0.2.5 is 0x05000205
    bool is_compressed = false;
    bool is_for_distribution = false;  ///< its text is locked away in ViewText
};

struct Hwp5Container {
    Hwp5FileHeader file_header;
    std::string doc_info;               ///< inflated
    std::vector<std::string> sections;  ///< inflated
    std::optional<std::string> summary_information;
    std::map<std::string, std::string> bin_data;  ///< by name, as stored
    std::vector<std::string> unread_text;         ///< the paths of streams with text that is not among the sections
    Budget budget;
};

inline constexpr std::string_view doc_info_path = "/DocInfo";
std::string section_path(std::size_t index);

/// Throws Hwp5Error.
Hwp5Container open_hwp5_container(std::string_view bytes);

inline constexpr std::string_view damaged_deflate = "corrupt deflate stream";

/// None for damaged data. Throws Hwp5Error when it holds more than any stream may.
std::optional<std::string> inflate_hwp5_stream(std::string_view stored);

}  // namespace quirebox::hwp5
