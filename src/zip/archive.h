// A package as named entries: opened without inflating any, read one by one under limits.
#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "zip/format.h"
#include "zip/limits.h"

namespace quirebox {

/// Throws ZipError from all that reads.
class Archive {
public:
    /// The bytes are viewed, not copied: they must outlive the archive.
    explicit Archive(std::string_view bytes, const ZipLimits& limits = {});

    /// In the archive's order. All are UTF-8, and no two are the same.
    const std::vector<std::string>& names() const { return names_; }
    bool holds(std::string_view name) const { return places_.contains(name); }

    /// The entry's content. Counts towards the limit of all that is read, each time.
    std::string read(std::string_view name);

private:
    friend std::string replace_entries(const Archive& archive, const std::map<std::string, std::string>& contents);

    std::string_view bytes_;
    ZipLimits limits_;
    std::uint64_t total_read_ = 0;
    std::vector<ZipEntry> entries_;
    std::vector<std::string> names_;
    std::map<std::string, std::size_t, std::less<>> places_;
};

}  // namespace quirebox
