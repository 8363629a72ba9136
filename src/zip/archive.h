// A package as named entries: opened without inflating any, read one by one under limits.
#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

struct zip;

namespace quirebox {

/// How much is read before an archive counts as hostile.
struct ZipLimits {
    std::size_t entries = 10'000;
    std::uint64_t entry_bytes = 52'428'800;   ///< of one entry, inflated
    std::uint64_t total_bytes = 524'288'000;  ///< of all entries read, inflated
};

/// Throws ZipError from all that reads.
class Archive {
public:
    /// The bytes are viewed, not copied: they must outlive the archive.
    explicit Archive(std::string_view bytes, const ZipLimits& limits = {});

    /// In the archive's order. No two are the same.
    const std::vector<std::string>& names() const { return names_; }
    bool holds(std::string_view name) const { return places_.contains(name); }

    /// The entry's content. Counts towards the limit of all that is read, each time.
    std::string read(std::string_view name);

private:
    friend std::string replace_entries(const Archive& archive, const std::map<std::string, std::string>& contents);

    ZipLimits limits_;
    std::uint64_t total_read_ = 0;
    std::unique_ptr<zip, void (*)(zip*)> handle_;
    std::vector<std::string> names_;
    std::map<std::string, std::size_t, std::less<>> places_;
};

}  // namespace quirebox
