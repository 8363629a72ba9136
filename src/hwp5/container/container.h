// The streams of a HWP 5.0 file, read within fixed limits.
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace quirebox::hwp5 {

struct Hwp5FileHeader {
    std::uint32_t version = 0;  ///< 5.0.2.5 is 0x05000205
    bool is_compressed = false;
    bool is_for_distribution = false;  ///< its text is locked away in ViewText
};

/// How much all streams of a file may take together.
class Budget {
public:
    /// Throws Hwp5Error when the bytes of this stream are more than is left.
    void charge(std::string_view stream, std::uint64_t size);

private:
    std::uint64_t total_ = 0;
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

/// Throws Hwp5Error.
Hwp5Container open_hwp5_container(std::string_view bytes);

inline constexpr std::string_view damaged_deflate = "corrupt deflate stream";

/// None for damaged data. Throws Hwp5Error when it holds more than any stream may.
std::optional<std::string> inflate_hwp5_stream(std::string_view stored);

}  // namespace quirebox::hwp5
