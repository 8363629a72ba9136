/*
 * Runs pictures through the three steps of asset provisioning and checks what becomes of each:
 * stored under a key, or dropped for a stated reason. A plan is collected from the document, the
 * bytes for it are prepared from a folder or a data URI, and both are then applied to the same
 * document. Most tests compare the outcome as one short text. Where it matters which files are
 * touched, an inotify watch set up beforehand tells what was opened or read, so the tests need
 * Linux. The last test checks the sizes that pictures get.
 */
#include "markdown/assets.h"

#include <gtest/gtest.h>
#include <sys/inotify.h>
#include <sys/stat.h>
#include <unistd.h>

#include <set>

#include "core/validation.h"
#include "hwpx/reader/decode.h"
#include "hwpx/writer/encode.h"
#include "hwpx/writer/style_store_builder.h"
#include "markdown/error.h"
#include "scratch_folder.h"

namespace quirebox {
namespace {

namespace fs = std::filesystem;
using namespace std::string_literals;

// The s suffix keeps the zero bytes, at the first of which a plain literal would end. Both sizes
// are 16 bits with the low byte first.
const std::string gif = "GIF89a\x04\0\x02\0"s;  // 4 by 2 pixels
// The same ten bytes as `gif`, under a wrong media type: the key still ends in .gif, since the
// bytes decide and not the label.
const std::string gif_uri = "data:image/png;base64,R0lGODlhBAACAA==";

// The alternative text becomes a caption of one paragraph, and without one there is no caption at
// all.
Run picture(const std::string& target, const std::string& alternative = "") {
    Image image{.path = target};
    if (!alternative.empty()) image.caption = Caption{.paragraphs = {{.runs = {{alternative}}}}};
    return {image};
}

Document with_runs(std::vector<Run> runs) { return {.sections = {{.paragraphs = {{.runs = std::move(runs)}}}}}; }

// The plan has to come from the very document that is provisioned, because the last step compares
// the two picture by picture.
ProvisionedMarkdown provision(const Document& document, const std::optional<fs::path>& folder = {}) {
    const auto plan = collect_asset_plan_entries(document);
    return md_provision_assets(document, plan, md_prepare_assets(plan, folder));
}

std::string outcome_of(const AssetRecord& record) {
    return record.kind == AssetRecord::Embedded ? record.key : std::string(describe::name_of(record.reason));
}

std::string outcome_of(const std::string& target, const std::optional<fs::path>& folder = {}) {
    return outcome_of(provision(with_runs({picture(target)}), folder).assets.at(0));
}

std::pair<int, int> size_in(const Paragraph& paragraph) {
    const Image& image = *std::get<Box<Image>>(paragraph.runs.at(0).content);
    return {image.width.value, image.height.value};
}

/// The names of the files in a folder to which one of `events` happens, as the kernel tells them.
class Watch {
public:
    // Non-blocking, so that names() comes back at once when nothing has happened. A watch on a
    // folder tells of its direct children only, not of files in its subfolders.
    Watch(const fs::path& folder, std::uint32_t events) : descriptor_(inotify_init1(IN_NONBLOCK)) {
        EXPECT_GE(inotify_add_watch(descriptor_, folder.c_str(), events), 0);
    }
    ~Watch() { close(descriptor_); }

    // Takes the events out of the queue, so a second call tells only what happened since the
    // first. With an empty queue read gives -1, and the loop does not run.
    std::multiset<std::string> names() const {
        alignas(inotify_event) char buffer[1 << 16];
        // The kernel merges equal events that follow each other, so one file read in several calls
        // in a row counts once, while going back to it after another file adds its name again.
        std::multiset<std::string> names;
        for (ssize_t place = 0, size = read(descriptor_, buffer, sizeof buffer); place < size;) {
            // Events vary in length: a fixed head, then `len` bytes of padded name. The alignment
            // of the buffer is what allows the cast.
            const auto* event = reinterpret_cast<const inotify_event*>(buffer + place);
            if (!(event->mask & IN_ISDIR)) names.insert(event->name);
            place += static_cast<ssize_t>(sizeof *event + event->len);
        }
        return names;
    }

private:
    int descriptor_;
};

}  // namespace

TEST(Assets, NoFileOutsideTheFolderIsOpened) {
    const ScratchFolder scratch;
    const fs::path base = scratch.add("base/own.gif", gif).parent_path(), secret = scratch.add("secret.gif", gif);
    // "base2" begins with the name of the allowed folder, so comparing the paths as mere text
    // would take it for a part of "base".
    scratch.add("base2/secret.gif", gif);
    fs::create_symlink("../secret.gif", base / "out.gif");
    fs::create_symlink("..", base / "up");
    fs::create_symlink("../missing.gif", base / "gone.gif");
    fs::create_symlink("loop", scratch.path / "loop");
    // This link leaves the folder and comes back to it, so what is looked up through it is missing
    // and not outside.
    fs::create_symlink("../base2/../base", base / "by a folder");
    fs::create_symlink("../none/../base", base / "by none");
    fs::create_symlink(base / "own.gif", base / "in.gif");
    fs::create_symlink("base", scratch.path / "other name");
    const Watch above(scratch.path, IN_OPEN), beside(scratch.path / "base2", IN_OPEN), inside(base, IN_OPEN);

    for (const std::string& target :
         {"../secret.gif"s, secret.native(), "out.gif"s, "up/secret.gif"s, "../base2/secret.gif"s, "none/../out.gif"s,
          "%2e%2E%2Fsecret.gif"s, "../missing.gif"s, "/dev/zero"s, "/proc/self/root" + secret.native()})
        EXPECT_EQ(outcome_of(target, base), "path_escapes") << target;
    // Targets that lead outside and do not exist there get the same outcome as those that do, so
    // it does not tell what lies outside.
    for (const char* target : {"gone.gif", "up/missing.gif", "up/none/a.gif", "up/secret.gif/a", "out.gif/", "up/loop"})
        EXPECT_EQ(outcome_of(target, base), "path_escapes") << target;
    for (const char* target : {"by a folder/none.gif", "by none/none.gif", "none/a.gif", "own.gif/", "own.gif/a"})
        EXPECT_EQ(outcome_of(target, base), "missing_file") << target;
    // These name nothing inside the folder. Percent signs are decoded once, so %252e stays the
    // text %2e; a backslash is no separator; and "up/.." is cancelled as text before the link "up"
    // could be followed.
    for (const char* target : {"%252e%252e/secret.gif", "own.gif%00.png", "..\\secret.gif", "up/../secret.gif"})
        EXPECT_EQ(outcome_of(target, base), "missing_file") << target;
    EXPECT_EQ(outcome_of(secret), "no_base_dir");
    EXPECT_EQ(outcome_of("file://" + secret.native(), base), "remote_url");
    EXPECT_TRUE(above.names().empty() && beside.names().empty() && inside.names().empty());

    // The folder itself is given through a link and with a slash at its end, and still counts as
    // the folder that the targets resolve to.
    for (const std::string& target : {"./own.gif"s, "in.gif"s, "../base/own.gif"s, (base / "own.gif").native()})
        EXPECT_EQ(outcome_of(target, scratch.path / "other name/"), "image1.gif") << target;
    // The check above emptied the queue, so this open belongs to the last loop. It also proves
    // that the watch would have seen earlier ones.
    EXPECT_TRUE(inside.names().contains("own.gif"));
}

TEST(Assets, EachReasonIsToldAndWhatCannotBeUsedIsNotRead) {
    const ScratchFolder folder;
    folder.add("text.png", "words");
    folder.add("sub/그림 100%.png", gif);
    // Begins as a good GIF and is one byte over 50 MiB, so its size is the only reason to drop it.
    fs::resize_file(folder.add("large.gif", gif), (50 << 20) + 1);
    // Opening a pipe for reading waits for a writer, so the test would hang here if the kind of
    // file were not checked before the open.
    mkfifo((folder.path / "pipe").c_str(), 0600);
    fs::create_symlink("loop", folder.path / "loop");
    const Watch opened(folder.path, IN_OPEN), read(folder.path, IN_ACCESS);

    // In the first target the last % has no two hex digits after it and stays as it is. The data
    // URI that succeeds has a space, %42 for "B" and no padding. "R0lGODlhA" fails because a
    // single character left over holds 6 bits, less than a byte.
    const std::pair<std::string, std::string_view> cases[] = {
        {"sub/%EA%B7%B8림%20100%.png", "image1.gif"},
        {"none.png", "missing_file"},
        {"", "missing_file"},
        {std::string(100'000, '/').insert(0, "."), "missing_file"},
        {"pipe", "unreadable"},
        {"sub", "unreadable"},
        {"loop", "unreadable"},
        {"text.png", "unsupported_bytes"},
        {"large.gif", "too_large"},
        {"//host/a.png", "remote_url"},
        {"data:;BASE64,R0lG ODlh%42AACAA", "image1.gif"},
        {"data:;base64,d29yZHM=", "unsupported_bytes"},
        {"data:image/gif,GIF89a", "invalid_data_uri"},
        {"data:;base64,", "invalid_data_uri"},
        {"data:;base64,R0lGODlh=AAA", "invalid_data_uri"},
        {"data:;base64,R0lGODlh----", "invalid_data_uri"},
        {"data:;base64,R0lGODlhA", "invalid_data_uri"},
    };
    for (const auto& [target, outcome] : cases) EXPECT_EQ(outcome_of(target, folder.path), outcome) << target;
    EXPECT_FALSE(opened.names().contains("pipe"));
    EXPECT_EQ(read.names(), std::multiset{"text.png"s});
    EXPECT_EQ(outcome_of("zero", "/dev"), "unreadable");
    EXPECT_EQ(outcome_of("text.png", folder.path / "none"), "no_base_dir");
}

TEST(Assets, AFileIsReadOnceAndTheSameBytesAreStoredOnce) {
    const ScratchFolder folder;
    // The hard link is the same file under a second name, while "copy" is another file with equal
    // bytes: the first must not be read again, the second is read but not stored again.
    fs::create_hard_link(folder.add("a", gif), folder.path / "link");
    folder.add("copy", gif);
    folder.add("other", gif + "!");
    const Watch read(folder.path, IN_ACCESS);
    const auto result = provision(with_runs({picture("a"), picture("other"), picture("./%61"), picture("link"),
                                             picture("copy"), picture(gif_uri)}),
                                  folder.path);
    EXPECT_EQ(read.names(), (std::multiset{"a"s, "other"s, "copy"s}));
    EXPECT_EQ(result.images, (Properties{{"image1.gif", gif}, {"image2.gif", gif + "!"}}));

    const HwpxEncoded package =
        encode_hwpx_package(result.document, style_store_from_registry({}).store, result.images);
    EXPECT_TRUE(package.warnings.empty());
    const Document again = decode_hwpx(package.bytes).document;
    EXPECT_EQ(collect_asset_plan_entries(again).size(), 6);
}

TEST(Assets, AllFilesShareOneBudget) {
    const ScratchFolder folder;
    // The qualified name is needed: within a TEST body a bare Run finds the member function of
    // testing::Test.
    std::vector<quirebox::Run> runs;
    for (const char* name : {"1", "2", "3", "4", "5", "6", "7", "8", "9"}) {
        fs::resize_file(folder.add(name, ""), 50 << 20);
        runs.push_back(picture(name));
    }
    // Eight files of 50 MiB, 400 MiB in all, are read and turned down for their zero bytes. They
    // use up the budget all the same, so the ninth is refused for its size.
    const auto records = provision(with_runs(runs), folder.path).assets;
    EXPECT_EQ(outcome_of(records[7]), "unsupported_bytes");
    EXPECT_EQ(outcome_of(records[8]), "too_large");
}

TEST(Assets, DroppedPicturesLeaveTheirTextAndAreReportedWhereTheyStood) {
    const Table table{.rows = {{.cells = {{.paragraphs = {{.runs = {picture("cell.png")}}}}}}}};
    Document document =
        with_runs({picture("a.png", "one"), {table}, picture(gif_uri, "kept"), picture("x://b", "two")});
    document.sections.push_back(with_runs({{"text"}, picture("c.png")}).sections[0]);
    const auto plan = collect_asset_plan_entries(document);
    const ProvisionedMarkdown result = provision(document);

    std::string records;
    // The letter is picked by the value of `kind`, so "EDR" has to follow the order of the
    // enumerators. Paragraphs are counted through cells and sections: the cell is paragraph 1,
    // after all runs of paragraph 0, and the second section begins at 2.
    for (const AssetRecord& record : result.assets)
        records += "EDR"[record.kind] + std::to_string(record.occurrence.paragraph) + "." +
                   std::to_string(record.occurrence.run) + " ";
    EXPECT_EQ(records, "D0.0 E0.2 R0.3 D1.0 D2.1 ");
    EXPECT_EQ(plain_text(result.document.sections[0].paragraphs), "onetwo");
    EXPECT_EQ(collect_asset_plan_entries(result.document).size(), 1);
    EXPECT_NO_THROW(validate_document(result.document));

    const auto warnings = md_derive_asset_warnings(plan, result.assets);
    ASSERT_EQ(warnings.size(), 4);
    EXPECT_EQ(warnings[1].image, "x://b");
    EXPECT_EQ(reason_text(warnings[1].reason), "remote URL (network access is not allowed)");
    // Outcomes that do not match the plan in number are refused.
    EXPECT_THROW(md_derive_asset_warnings(plan, {}), MdError);
}

TEST(Assets, APlanOfAnotherDocumentIsRefused) {
    const Document twice = with_runs({picture("a"), picture("a")});
    // The plan is that of `twice` in each case. The prepared part lists the contents, then for
    // each entry the index of its content: {0, 0} lets both share one.
    const auto failure_of = [&](const Document& document, PreparedAssets prepared) -> std::string {
        try {
            md_provision_assets(document, collect_asset_plan_entries(twice), std::move(prepared));
            return "no failure";
        } catch (const MdError& error) {
            return error.message;
        }
    };
    EXPECT_EQ(failure_of(twice, {}), "asset plan mismatch at the end: 2 pictures, 2 entries, 0 outcomes");
    EXPECT_EQ(failure_of(with_runs({picture("a"), picture("b")}), {{gif}, {0, 0}}),
              "asset plan mismatch at paragraph 0, run 1: the document has another picture there");
    EXPECT_EQ(failure_of(twice, {{gif, gif + "!"}, {0, 1}}),
              "asset identity conflict at paragraph 0, run 1: a was provided with two different byte sequences");
}

TEST(Assets, TheSizeComesFromTheFileAndFitsTheText) {
    const std::string png = "\x89PNG\r\n\x1A\n\0\0\0\rIHDR"s, bmp = "BM\0\0\0\0\0\0\0\0\x10\0\0\0"s;
    // A segment with the length 11 whose content looks like a frame header of 1 by 1 pixels. A
    // reader that searches for the marker without skipping segments would take that size.
    const std::string thumbnail = "\xFF\xE1\0\x0B\xFF\xC0\0\x11\x08\0\x01\0\x01"s;
    // A pixel is 75 units, so 4 by 2 gives 300 by 150. The negative BMP height counts as 2. The
    // WMF box of 4 by 2 at 2 units an inch gives 14400 by 7200, and the EMF frame of 2540
    // hundredths of a millimetre is one inch, 7200. Without a size the picture gets 7200 each way.
    // A given side of 0 follows from the other by the ratio, and what is wider than 48190 shrinks
    // in proportion.
    const struct {
        std::string bytes;
        std::pair<int, int> size, given = {};
    } cases[] = {
        {gif, {300, 150}},
        {png + "\0\0\x01\0\0\0\0\x02"s, {19200, 150}},
        {"\xFF\xD8" + thumbnail + "\xFF\xC4\0\x02\xFF\xFF\xC2\0\x11\x08\0\x02\0\x04"s, {300, 150}},
        {bmp + "\x28\0\0\0\x04\0\0\0\xFE\xFF\xFF\xFF"s, {300, 150}},
        {bmp + "\x0C\0\0\0\x04\0\x02\0"s, {300, 150}},
        {"\xD7\xCD\xC6\x9A\0\0\x01\0\x01\0\x05\0\x03\0\x02\0"s, {14400, 7200}},
        {"\x01" + std::string(31, '\0') + "\xEC\x09\0\0\xF6\x04\0\0 EMF"s, {7200, 3600}},
        {png, {7200, 7200}},
        {png + "\0\0\x10\0\0\0\x08\0"s, {48190, 24095}},
        {png + "\0\0\0\x01\xFF\xFF\xFF\xFF"s, {1, HwpUnit::max}},
        {gif, {500, 600}, {500, 600}},
        {gif, {500, 250}, {500, 0}},
        {gif, {1200, 600}, {0, 600}},
        {gif, {48190, 500}, {96380, 1000}},
    };
    const ScratchFolder folder;
    for (const auto& [bytes, size, given] : cases) {
        folder.add("a", bytes);
        const Document document = with_runs({{Image{"a", given.first, given.second}}});
        EXPECT_EQ(size_in(provision(document, folder.path).document.sections[0].paragraphs[0]), size);
    }

    // In a cell its width is the limit: of 1120 units the picture gets 100, so 300 by 150 becomes
    // 100 by 50.
    const Table table{.rows = {{.cells = {{.paragraphs = {{.runs = {picture(gif_uri)}}}, .width = 1120}}}}};
    const Document document = provision(with_runs({{table}})).document;
    const Table& filled = *std::get<Box<Table>>(document.sections[0].paragraphs[0].runs[0].content);
    EXPECT_EQ(size_in(filled.rows[0].cells[0].paragraphs[0]), std::pair(100, 50));
}

}  // namespace quirebox
