#include "foundation/file.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <climits>

namespace quirebox {
namespace {

using Path = std::filesystem::path;

std::unexpected<FileFault> fault_of(int error) {
    const bool is_missing = error == ENOENT || error == ENOTDIR || error == ENAMETOOLONG;
    return std::unexpected(is_missing ? FileFault::Missing : FileFault::Unreadable);
}

/// The system would take a name to end at its first NUL.
bool can_name_a_file(const Path& path) { return path.native().size() < PATH_MAX && !path.native().contains('\0'); }

bool is_within(const Path& folder, const Path& path) {
    return std::mismatch(folder.begin(), folder.end(), path.begin(), path.end()).first == folder.end();
}

}  // namespace

File::Descriptor::~Descriptor() {
    if (number >= 0) close(number);
}

std::expected<File, FileFault> File::open_at(int folder, const char* name, bool follows_link) {
    // To open a device can set it going, so the kind is asked first; and again, as the name may change hands.
    struct stat status {};
    if (fstatat(folder, name, &status, follows_link ? 0 : AT_SYMLINK_NOFOLLOW) != 0) return fault_of(errno);
    if (!S_ISREG(status.st_mode)) return std::unexpected(FileFault::Unreadable);
    Descriptor file(
        openat(folder, name, O_RDONLY | O_CLOEXEC | O_NONBLOCK | O_NOCTTY | (follows_link ? 0 : O_NOFOLLOW)));
    if (file.number < 0 || fstat(file.number, &status) != 0) return fault_of(errno);
    if (!S_ISREG(status.st_mode)) return std::unexpected(FileFault::Unreadable);
    return File(std::move(file), static_cast<std::uint64_t>(status.st_size), {status.st_dev, status.st_ino});
}

std::expected<File, FileFault> File::open(const Path& path) {
    if (!can_name_a_file(path)) return std::unexpected(FileFault::Missing);
    return open_at(AT_FDCWD, path.c_str(), true);
}

std::expected<File, FileFault> File::open_below(const Path& folder, const Path& path) {
    if (!can_name_a_file(path)) return std::unexpected(FileFault::Missing);
    const Path named = (folder / path).lexically_normal();
    std::error_code error;
    const Path real = std::filesystem::canonical(named, error);
    // The answer does not tell whether a file outside exists.
    if (!is_within(folder, error ? named : real)) return std::unexpected(FileFault::Outside);
    if (error) return fault_of(error.value());

    // The real path had no links. Going step by step, one that has been put there since is refused.
    constexpr int step = O_PATH | O_DIRECTORY | O_NOFOLLOW | O_CLOEXEC;
    const Path inner = real.lexically_relative(folder);
    Descriptor place(::open(folder.c_str(), step));
    for (const Path& name : inner.parent_path())
        if (place.number >= 0) place = Descriptor(openat(place.number, name.c_str(), step));
    if (place.number < 0) return std::unexpected(FileFault::Unreadable);
    return open_at(place.number, inner.filename().c_str(), false);
}

std::optional<std::string> File::read(std::uint64_t offset, std::uint64_t count) const {
    if (offset > size_ || count > size_ - offset) return {};
    std::string bytes(count, '\0');
    for (std::uint64_t done = 0; done < count;) {
        const ssize_t more = pread(descriptor_.number, &bytes[done], count - done, static_cast<off_t>(offset + done));
        if (more > 0) done += static_cast<std::uint64_t>(more);
        else if (more == 0 || errno != EINTR) return {};
    }
    return bytes;
}

}  // namespace quirebox
