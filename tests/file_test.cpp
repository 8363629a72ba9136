/*
 * Checks that an opened file reads whole ranges or nothing, keeps to the size it had when opened,
 * and that only regular files open, with one identity under all their names.
 */
#include "foundation/file.h"

#include <gtest/gtest.h>
#include <sys/stat.h>

#include "scratch_folder.h"

namespace quirebox {

TEST(File, GivesAllOfARangeOrNothing) {
    const ScratchFolder folder;
    const auto path = folder.add("a", "0123456789");
    const File file = File::open(path).value();
    EXPECT_EQ(file.read_all(), "0123456789");
    EXPECT_EQ(file.read(7, 3), "789");
    EXPECT_EQ(file.read(7, 4), std::nullopt);
    // Offset plus length would overflow 64 bits here and must not pass as a small end.
    EXPECT_EQ(file.read(7, UINT64_MAX), std::nullopt);
    EXPECT_EQ(file.read(11, 0), std::nullopt);

    // Still ten bytes, now of the new content; with fewer than ten left, nothing is given.
    folder.add("a", "it has grown since");
    EXPECT_EQ(file.read_all(), "it has gro");
    folder.add("a", "shrunk");
    EXPECT_EQ(file.read_all(), std::nullopt);
}

TEST(File, IsRegularAndTheSameUnderAllItsNames) {
    const ScratchFolder folder;
    const auto first = folder.add("a", "x"), other = folder.add("b", "x");
    std::filesystem::create_symlink("a", folder.path / "link");
    EXPECT_EQ(File::open(folder.path / "link").value().identity(), File::open(first).value().identity());
    EXPECT_NE(File::open(other).value().identity(), File::open(first).value().identity());

    mkfifo((folder.path / "pipe").c_str(), 0600);
    // Joining an absolute path replaces the folder, so /dev/zero is the device itself.
    for (const char* name : {"pipe", "/dev/zero", "."})
        EXPECT_EQ(File::open(folder.path / name).error(), FileFault::Unreadable) << name;
    EXPECT_EQ(File::open(folder.path / "c").error(), FileFault::Missing);
    // A C string would end at the zero byte and name the existing file a.
    EXPECT_EQ(File::open(first.native() + '\0' + ".ttf").error(), FileFault::Missing);
}

}  // namespace quirebox
