// Regular files, opened so that no name leads to a pipe or a device, and read no further than is asked.
#pragma once

#include <compare>
#include <cstdint>
#include <expected>
#include <filesystem>
#include <optional>
#include <string>
#include <utility>

namespace quirebox {

/// Callers go on without a file that they cannot have, so these are values and not exceptions.
enum class FileFault : std::uint8_t {
    Missing,
    Unreadable,  ///< also all that is no regular file
    Outside,     ///< of the folder that it had to be in
};

/// The same for all names of one file.
struct FileIdentity {
    std::uint64_t device = 0, inode = 0;
    auto operator<=>(const FileIdentity&) const = default;
};

class File {
public:
    static std::expected<File, FileFault> open(const std::filesystem::path& path);

    /// Opens nothing outside `folder`, a canonical path, wherever `path` and its links lead, also while others change
    /// them. A relative path starts at the folder; ".." takes back the name before it, as in a URL. What
    /// leads out is Outside, whether or not it exists.
    static std::expected<File, FileFault> open_below(const std::filesystem::path& folder,
                                                     const std::filesystem::path& path);

    /// At the time of opening. Nothing behind it is read, so a look at it bounds what reading costs.
    std::uint64_t size() const { return size_; }
    FileIdentity identity() const { return identity_; }

    /// None unless all of these bytes can be read.
    std::optional<std::string> read(std::uint64_t offset, std::uint64_t count) const;
    std::optional<std::string> read_all() const { return read(0, size_); }

private:
    struct Descriptor {
        explicit Descriptor(int number) : number(number) {}
        Descriptor(Descriptor&& other) noexcept : number(std::exchange(other.number, -1)) {}
        Descriptor& operator=(Descriptor other) noexcept {
            std::swap(number, other.number);
            return *this;
        }
        ~Descriptor();

        int number;
    };

    File(Descriptor descriptor, std::uint64_t size, FileIdentity identity)
        : descriptor_(std::move(descriptor)), size_(size), identity_(identity) {}
    static std::expected<File, FileFault> open_at(int folder, const char* name, bool follows_link);

    Descriptor descriptor_;
    std::uint64_t size_;
    FileIdentity identity_;
};

}  // namespace quirebox
