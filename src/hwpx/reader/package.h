// An opened HWPX package, read entry by entry.
#pragma once

#include <functional>
#include <optional>
#include <set>
#include <string>
#include <string_view>

#include "xml/tree.h"
#include "zip/archive.h"

namespace quirebox {

/// Elements and texts, of all parts. Documents have some 60 bytes for each, and 500 MB at most. One of 7 bytes can
/// become a thousand in memory.
inline constexpr std::uint64_t max_package_nodes = 10'000'000;

/// All throw HwpxError.
class HwpxPackage {
public:
    /// The bytes must outlive the package. Its "mimetype" has to name this format.
    explicit HwpxPackage(std::string_view bytes);

    const Archive& archive() const { return archive_; }
    /// How many entries look like sections. They are numbered from 0.
    std::size_t section_entry_count() const;

    std::string read(std::string_view entry);
    /// `root_type` is what error texts call the root element.
    XmlDocument read_xml(std::string_view entry, std::string_view root_type = "an element");
    /// For a part that errors do not name by its entry: throws XmlError, unless the part is encrypted.
    XmlDocument parse(std::string_view entry, std::string_view root_type);

private:
    bool is_encrypted(std::string_view entry);

    Archive archive_;
    std::optional<std::set<std::string, std::less<>>> encrypted_;  ///< read when the first part has failed
    std::uint64_t nodes_read_ = 0;                                 ///< elements and texts, of all parts
};

}  // namespace quirebox
