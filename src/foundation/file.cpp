#include "foundation/file.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <climits>
#include <deque>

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

/// Where the links of an absolute path lead, whether or not anything is there: no answer may tell what exists outside.
std::expected<Path, FileFault> resolve_below(const Path& folder, const Path& path) {
    std::deque<Path> names(path.begin(), path.end());
    Path real;
    std::size_t missing = 0;  // of the last names of `real`
    int links_left = 40;      // as the system has it
    FileFault circle = FileFault::Unreadable;
    while (!names.empty()) {
        const Path name = std::move(names.front());
        names.pop_front();
        if (name.empty() || name == ".") continue;
        if (name == "..") {
            real = real.parent_path();
            missing -= missing > 0;
            continue;
        }
        real /= name;
        std::error_code error;
        const Path target = missing > 0 ? Path() : std::filesystem::read_symlink(real, error);
        if (target.empty()) {
            missing += error != std::errc::invalid_argument;  // which is said of all that is no link
            continue;
        }
        if (!is_within(folder, real)) circle = FileFault::Outside;
        if (links_left-- == 0) return std::unexpected(circle);
        real = real.parent_path();
        names.insert(names.begin(), target.begin(), target.end());
    }
    if (!is_within(folder, real)) return std::unexpected(FileFault::Outside);
    return real;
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
    const auto real = resolve_below(folder, named);
    if (!real) return std::unexpected(real.error());

    // The real path had no links. Going step by step, one that has been put there since is refused.
    constexpr int step = O_PATH | O_DIRECTORY | O_NOFOLLOW | O_CLOEXEC;
    Path inner = real->lexically_relative(folder);
    if (!named.has_filename()) inner /= ".";
    Descriptor place(::open(folder.c_str(), step));
    for (const Path& name : inner.parent_path())
        if (place.number >= 0) place = Descriptor(openat(place.number, name.c_str(), step));
    if (place.number < 0) return fault_of(errno);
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
