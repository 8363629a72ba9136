// How much an archive may hold before it counts as hostile. What would not be read is not written either.
#pragma once

#include <cstddef>
#include <cstdint>
#include <string_view>

namespace quirebox {

struct ZipLimits {
    std::size_t entries = 10'000;
    std::size_t name_bytes = 1024;
    std::uint64_t entry_bytes = 52'428'800;   ///< of one entry, inflated
    std::uint64_t total_bytes = 524'288'000;  ///< of all entries read, inflated

    // Each throws ZipError beyond its limit.
    void check_count(std::uint64_t count) const;
    /// Also when the name is not UTF-8, or has control characters in it.
    void check_name(std::string_view name) const;
    void check_size(std::string_view name, std::uint64_t size) const;
    void check_total(std::uint64_t size) const;
};

}  // namespace quirebox
