// Whole packages: read, written and read again.
#include <gtest/gtest.h>

#include <set>

#include "core/style_defaults.h"
#include "hwpx/reader/content.h"
#include "hwpx/reader/decode.h"
#include "hwpx/writer/encode.h"
#include "json/exchange.h"
#include "known_losses.h"
#include "samples.h"
#include "xml/tree.h"
#include "zip/write.h"

namespace quirebox {
namespace {

using Entries = std::vector<std::pair<std::string, std::string>>;

// Runs whole HWPX packages through decode_hwpx and encode_hwpx_package and checks the errors,
// warnings, archive entries and documents that come out. Small packages start as lists of names
// and contents, which a test changes and packed then zips; others are encoded from a document
// built in code. The round trips decode, encode and decode again, then compare picture paths,
// styles or whole documents between the two readings. Preview gathers the text of a decoded
// document so that it can be held against the preview stored in a sample. The tests that need
// samples are skipped when there are none.
constexpr std::string_view namespaces = R"( xmlns:hp="http://www.hancom.co.kr/hwpml/2011/paragraph")";

// Tests reach into this list by position: index 1 is the header, index 2 and back() are the
// section. A new entry or another order here would make them overwrite the wrong part.
Entries small_package() {
    // The blank and the line end around the type are deliberate: the package must still open with
    // them.
    return {{"mimetype", " application/hwp+zip\n"},
            {"Contents/header.xml", "<head/>"},
            {"Contents/section0.xml",
             "<sec" + std::string(namespaces) + "><hp:p><hp:run><hp:t>가</hp:t></hp:run></hp:p></sec>"}};
}

std::string packed(const Entries& entries) {
    std::vector<NewEntry> list;
    for (const auto& [name, content] : entries) list.push_back({name, content});
    return write_archive(list);
}

/// The package with one entry changed; none takes it out.
std::string with_entry(const std::string& name, std::optional<std::string> content) {
    // The old entry is erased and the new one appended, so a changed entry moves to the end of the
    // archive. A name that the small package lacks, such as Contents/section2.xml, is simply
    // added.
    Entries entries = small_package();
    std::erase_if(entries, [&](const auto& entry) { return entry.first == name; });
    if (content) entries.emplace_back(name, *content);
    return packed(entries);
}

TEST(Package, SaysWhatIsWrong) {
    // The messages are only beginnings, because what follows "ZIP error: " or "XML parse error in
    // ...: " is the detail of the particular fault. In the last case sections 0 and 2 exist, and
    // the gap is reported as a missing section1.xml rather than section 2 being ignored.
    const struct {
        std::string package, message;
    } cases[] = {
        {"PK", "ZIP error: "},
        {with_entry("mimetype", {}), "Missing required file in HWPX archive: 'mimetype'"},
        {with_entry("mimetype", "application/zip"),
         "Invalid HWPX mimetype: expected 'application/hwp+zip', got 'application/zip'"},
        {with_entry("mimetype", "\xFF"), "ZIP error: read 'mimetype': stream did not contain valid UTF-8"},
        {with_entry("Contents/header.xml", {}), "Missing required file in HWPX archive: 'Contents/header.xml'"},
        {with_entry("Contents/header.xml", "<head>"), "XML parse error in 'header.xml': "},
        {with_entry("Contents/section0.xml", "<sec><hp:p"), "XML parse error in 'Contents/section0.xml': "},
        {with_entry("Contents/section2.xml", "<sec/>"),
         "Missing required file in HWPX archive: 'Contents/section1.xml'"},
    };
    for (const auto& [package, message] : cases) {
        try {
            decode_hwpx(package);
            // Reached only when decoding succeeds. ADD_FAILURE records the failure without
            // throwing, so the remaining cases still run.
            ADD_FAILURE() << "no error, but expected " << message;
        } catch (const HwpxError& error) {
            EXPECT_TRUE(std::string_view(error.what()).starts_with(message)) << error.what();
        }
    }
    // The counterpart to the cases above: the unchanged package opens with one section, so each
    // error comes from the one entry that was changed.
    EXPECT_EQ(decode_hwpx(packed(small_package())).document.sections.size(), 1u);
}

TEST(Package, TellsWhatItIsAbout) {
    // Each block stands inside the metadata element, and the expected text is a fragment of the
    // metadata as JSON. Blocks that begin with </opf:metadata> close that element and reopen it at
    // their end, which puts their title or creator outside it. An empty title leaves the earlier
    // one in place, while an empty creator clears it to null. Names are matched by case, so
    // "Creator" ends up among the extras.
    static constexpr std::pair<std::string_view, std::string_view> cases[] = {
        {"<opf:title>A &amp;\x01 B</opf:title>", R"("title":"A & B")"},  // other programs write what the text holds
        {"<opf:title>A&#1;\uFFFFB</opf:title>", R"("title":"AB")"},
        {"</opf:metadata><dc:title>A</dc:title><opf:metadata>", R"("title":"A")"},
        {"</opf:metadata><x><meta name='creator'>a</meta></x><opf:metadata>", R"("author":"a")"},
        {"<opf:title>A</opf:title><opf:title/>", R"("title":"A")"},
        {R"(<opf:meta name="creator">a</opf:meta><opf:meta name="creator"/>)", R"("author":null)"},
        {R"(<opf:meta name="keyword" content="text">a; b;;c ;</opf:meta>)", R"("keywords":["a","b","c"])"},
        {R"(<opf:meta name="date">b</opf:meta><opf:meta name="Creator">a</opf:meta>)",
         R"("extras":{"Creator":"a","date":"b"})"},
        {"<opf:title>A</opf:title><dc:title>B</dc:title>", R"("title":null)"},  // not a block of this format
    };
    for (const auto& [block, expected] : cases) {
        const std::string content =
            "<opf:package><opf:metadata>" + std::string(block) + "</opf:metadata></opf:package>";
        // The small package has no content.hpf, so with_entry adds one here instead of replacing
        // it.
        const HwpxDecoded read = decode_hwpx(with_entry("Contents/content.hpf", content));
        const std::string metadata = json_text(to_json(read.document.metadata));
        EXPECT_NE(metadata.find(expected), metadata.npos) << metadata;
    }
}

TEST(Package, FindsPicturesBelowBinDataOnly) {
    // Only BinData/image1.png is in the archive. The id image1 finds it with its extension, even
    // when the manifest lists a path elsewhere. For the other ids, parent steps fall away and the
    // result stays below BinData: "BinData/../../a.png" becomes "BinData/a.png".
    const struct {
        std::string id, listed, path;
    } cases[] = {
        {"image1", "", "BinData/image1.png"},           {"image1", "../../etc/passwd", "BinData/image1.png"},
        {"other", "/etc/passwd", "BinData/other"},      {"other", "BinData/../../a.png", "BinData/a.png"},
        {"../../etc/passwd", "", "BinData/etc/passwd"},
    };
    for (const auto& [id, listed, path] : cases) {
        Entries entries = small_package();
        // This has to come before the entries are added below, while back() is still the section.
        entries.back().second = "<sec><p><run><pic><img binaryItemIDRef='" + id + "'/></pic></run></p></sec>";
        entries.emplace_back("BinData/image1.png", "\x89PNG");
        // An empty listed path means no manifest at all, so the picture has to be found by its id
        // alone.
        if (!listed.empty())
            entries.emplace_back("Contents/content.hpf", "<package><manifest><item id='" + id + "' href='" + listed +
                                                             "'/></manifest></package>");
        const HwpxDecoded read = decode_hwpx(packed(entries));
        EXPECT_EQ(std::get<Box<Image>>(read.document.sections[0].paragraphs[0].runs[0].content)->path, path);
    }
}

TEST(Package, ShowsAPictureThatIsNamedByItsId) {
    const Section section{.paragraphs = {{.runs = {{.content = Box(Image{.path = "BinData/image1"})}}}}};
    // The document says "BinData/image1" and the stored picture is called "image1.png". The writer
    // has to match them without the extension, and reading back then gives the full name.
    const HwpxEncoded written = encode_hwpx_package({.sections = {section}}, {}, {{"image1.png", "1"}});
    EXPECT_TRUE(written.warnings.empty());
    const HwpxDecoded read = decode_hwpx(written.bytes);
    EXPECT_EQ(std::get<Box<Image>>(read.document.sections[0].paragraphs[0].runs[0].content)->path,
              "BinData/image1.png");
}

TEST(Package, OpensWithoutItsFaultyMasterPages) {
    // Three kinds of fault: XML that is not closed, a reference that is not a number, and a table
    // that announces one row but has none.
    for (const char* faulty : {"<m>", "<m><subList><p paraPrIDRef='x'/></subList></m>",
                               "<m><subList><p><run><tbl rowCnt='1'/></run></p></subList></m>"}) {
        Entries entries = small_package();
        // The count of 2 makes the section refer to masterpage0.xml, which is faulty, and
        // masterpage1.xml, which is sound.
        entries.back().second = "<sec><p><run><secPr masterPageCnt='2'/></run></p></sec>";
        entries.emplace_back("Contents/masterpage0.xml", faulty);
        entries.emplace_back("Contents/masterpage1.xml", "<m><subList><p><run><t>sound</t></run></p></subList></m>");
        const HwpxDecoded read = decode_hwpx(packed(entries));
        // An ASSERT, because the next line reads warnings[0] and must not run on an empty list.
        ASSERT_EQ(read.warnings.size(), 1u) << faulty;
        EXPECT_TRUE(std::get<ContentLeftOut>(read.warnings[0]).content.contains("Contents/masterpage0.xml"));
        // The sound page is still at index 1, so the page left out does not shift those after it.
        EXPECT_EQ(plain_text(read.document.sections[0].master_pages.value().at(1).paragraphs), "sound");
    }
}

TEST(Package, NamesThePageNumbersItHasNoPlaceFor) {
    // Puts the first text directly in the section's run and the second in a table cell of the same
    // run, and returns how many warnings decoding gives.
    const auto passed_over = [](const std::string& first, const std::string& second) {
        const std::string cell =
            "<tbl rowCnt='1'><tr><tc><subList><p><run>" + second + "</run></p></subList></tc></tr></tbl>";
        return decode_hwpx(with_entry("Contents/section0.xml", "<sec><p><run>" + first + cell + "</run></p></sec>"))
            .warnings.size();
    };
    const std::string number = "<ctrl><pageNum/></ctrl>";
    // One page number in the section itself has a place. A second one there gives a warning, and
    // so does a single one inside a cell.
    EXPECT_EQ(passed_over(number, ""), 0u);
    EXPECT_EQ(passed_over(number + number, ""), 1u);
    EXPECT_EQ(passed_over("", number), 1u);
}

// Entries with all kinds of names and parts.
HwpxEncoded written_package() {
    // The control character \x01 cannot stand in XML. It is there to be removed and counted, once
    // in each of the two sections.
    Paragraph paragraph{.runs = {{.content = std::string("a\x01")}}};
    for (const char* path : {"BinData/a.png", "BinData/a.jpg"}) {
        Image image{.path = path, .width = {100}, .height = {100}};
        image.format = ImageFormat::Png;
        paragraph.runs.push_back({.content = Box(image)});
    }
    paragraph.runs.push_back({.content = Box<Control>(control::Chart{.width = {100}, .height = {100}})});
    Section section{.paragraphs = {paragraph}};
    section.master_pages = {{.paragraphs = {{.runs = {{.content = std::string("behind")}}}}}};
    HwpxStyleStore styles;
    // Three characters of this name are forbidden in XML: two \a and U+FFFE. Written for seven
    // languages they make the 21 that CountsCharactersThatXmlCannotHold expects.
    styles.fonts = {{0, "\a\aSerif\uFFFE", "HANGUL"}};
    // The same section is passed twice, so its master page and its chart are each written twice
    // under numbered names. The picture stored as "../a.jpg" comes out as BinData/a.jpg.
    return encode_hwpx_package({.sections = {section, section}}, styles, {{"a.png", "1"}, {"../a.jpg", "2"}});
}

TEST(Package, IsLaidOutAsWordProcessorsExpect) {
    const HwpxEncoded encoded = written_package();
    // In a ZIP file's first local header, bytes 26 to 29 hold the lengths of the name and the
    // extra field, here 8 and 0. The name follows, then the content: 4 + 8 + 19 = 31 bytes. So
    // mimetype comes first, uncompressed and without an extra field. The explicit length 4 keeps
    // the zero bytes in the string.
    EXPECT_EQ(encoded.bytes.substr(26, 31), std::string("\x08\0\0\0", 4) + "mimetypeapplication/hwp+zip");

    Archive archive(encoded.bytes);
    const std::vector<std::string> names{
        "mimetype",
        "version.xml",
        "META-INF/container.xml",
        "META-INF/manifest.xml",
        "Contents/content.hpf",
        "settings.xml",
        "Contents/header.xml",
        "Contents/section0.xml",
        "Contents/section1.xml",
        "BinData/a.jpg",
        "BinData/a.png",
        "Contents/masterpage0.xml",
        "Contents/masterpage1.xml",
        "Chart/chart1.xml",
        "Chart/chart2.xml",
    };
    // Compares the order as well as the names.
    EXPECT_EQ(archive.names(), names);

    const XmlDocument content(archive.read("Contents/content.hpf"));
    std::set<std::string> listed, ids;
    // Looks two levels down, at the children of each part of the root, and takes those with an
    // href, whichever part they belong to.
    for (const XmlNode* part = content.root().first_child; part; part = part->next)
        for (const XmlNode* item = part->first_child; item; item = item->next)
            if (const XmlAttribute* entry = item->attribute("href")) {
                listed.emplace(entry->value());
                // emplace reports false for an id that is already in the set, so a repeated id
                // fails here.
                EXPECT_TRUE(ids.emplace(item->attribute("id")->value()).second);
            }
    for (const std::string& name : names) {
        const bool is_content = name.starts_with("Contents/") && name != "Contents/content.hpf";
        // Tests for equality, so it also fails when an entry is listed that should not be, such as
        // mimetype, version.xml or a chart.
        EXPECT_EQ(listed.contains(name), is_content || name.starts_with("BinData/") || name == "settings.xml") << name;
    }
}

TEST(Package, ShowsItsPicturesAgainWhateverTheirNames) {
    // Names chosen to clash once the extension is gone: a.jpg with a.png, and header.png and
    // section0.png with the XML parts of the same stem.
    const std::string pictures[] = {"a.jpg", "a.png", "header.png", "ole1", "section0.png"};
    Entries entries = small_package();
    std::string manifest, runs, borders;
    for (const std::string& name : pictures) {
        const std::string id = "the " + name;
        // Each picture's content is its own name, which keeps the five apart.
        entries.emplace_back("BinData/" + name, name);
        manifest += "<item id=\"" + id + "\" href=\"BinData/" + name + "\"/>";
        runs += "<hp:run><hp:pic><img binaryItemIDRef=\"" + id + "\"/></hp:pic></hp:run>";
        // Every picture is also used as the fill of a border, so that references from the header
        // are covered too. The itemCnt of 5 below is the number of pictures and changes with them.
        borders +=
            "<borderFill id=\"1\"><slash/><backSlash/><leftBorder/><rightBorder/><topBorder/><bottomBorder/>"
            "<fillBrush><imgBrush><img binaryItemIDRef=\"" +
            id + "\"/></imgBrush></fillBrush></borderFill>";
    }
    entries[1].second = "<head><refList><borderFills itemCnt=\"5\">" + borders + "</borderFills></refList></head>";
    entries[2].second = "<sec" + std::string(namespaces) + "><hp:p>" + runs + "</hp:p></sec>";
    entries.emplace_back("Contents/content.hpf", "<package><manifest>" + manifest + "</manifest></package>");

    // The pictures' bytes are asked for here because they are handed to the writer again in the
    // next line.
    const HwpxDecoded read = decode_hwpx(packed(entries), {.images = true});
    const std::string written = encode_hwpx_package(read.document, read.style_store, read.images).bytes;
    Archive archive(written);
    // An image in the document already holds its path, but a border fill holds only a manifest id.
    // The manifest that was written is needed to turn that id into a path.
    const auto ids = read_manifest(XmlDocument(archive.read("Contents/content.hpf")));
    const HwpxDecoded again = decode_hwpx(written);
    for (std::size_t i = 0; i < std::size(pictures); ++i) {
        const auto& image = std::get<Box<Image>>(again.document.sections[0].paragraphs[0].runs[i].content);
        EXPECT_EQ(image->path, "BinData/" + pictures[i]);
        EXPECT_EQ(ids.at(again.style_store.border_fills[i].image_fill->binary_item_id_ref), "BinData/" + pictures[i]);
    }

    // Each picture shows twice, and without them both places are empty.
    EXPECT_EQ(encode_hwpx_package(read.document, read.style_store, {}).warnings.size(), 2 * std::size(pictures));
}

TEST(Package, NumbersNotesFromOne) {
    Section section{.paragraphs = {{.runs = {{.content = Box<Control>(control::Footnote())}}}}};
    section.begin_num = {.footnote = 0};  // goes on from before, where there is nothing
    const std::string written = encode_hwpx_package({.sections = {section}}, {}, {}).bytes;
    const std::string xml = Archive(written).read("Contents/section0.xml");
    EXPECT_NE(xml.find(R"(<hp:footNote number="1")"), xml.npos) << xml;
}

TEST(Package, CountsCharactersThatXmlCannotHold) {
    std::string found;
    for (const HwpxWarning& warning : written_package().warnings) {
        // std::get throws for any other kind of warning, so the test also fails if the package
        // gives one.
        const auto& removed = std::get<XmlForbiddenCharsRemoved>(warning);
        found += removed.part + " " + removed.location + " " + std::to_string(removed.count) + "\n";
    }
    // A font is written for each of seven languages.
    EXPECT_EQ(found,
              "Contents/header.xml hh:font@face 21\n"
              "Contents/section0.xml hp:t 1\n"
              "Contents/section1.xml hp:t 1\n");
}

TEST(Package, KeepsRealDocuments) {
    const std::vector<Sample> documents = samples();
    if (documents.empty()) GTEST_SKIP() << "QUIREBOX_SAMPLES names no folder with documents";
    for (const auto& [name, bytes] : documents) {
        SCOPED_TRACE(name);
        const HwpxDecoded read = decode_hwpx(bytes, {.images = true});
        // Warnings are allowed as long as is_known_loss accepts them; the others fail the test.
        for (const HwpxDecodeWarning& warning : read.warnings) EXPECT_PRED1(is_known_loss, warning);
        const auto write = [](const HwpxDecoded& package) {
            return encode_hwpx_package(package.document, package.style_store, package.images, {.saved_lines = true});
        };
        const HwpxEncoded written = write(read);
        EXPECT_TRUE(written.warnings.empty());

        const HwpxDecoded again = decode_hwpx(written.bytes, {.images = true});
        EXPECT_EQ(first_difference(read.document, again.document), "");
        // The styles that were read are completed with the defaults before the comparison, since
        // the package read again already has them and would otherwise differ.
        HwpxStyleStore styles = read.style_store;
        complete_style_store(styles);
        EXPECT_EQ(first_difference(styles, again.style_store), "");
        EXPECT_EQ(read.images, again.images);
        // Writing what was read back must give the same bytes, so a second round trip changes
        // nothing more.
        EXPECT_EQ(write(again).bytes, written.bytes);
    }
}

/// The text as the word processor previews it, with cells and boxes in angle brackets, but without blanks and line
/// ends.
struct Preview {
    std::string text;

    // Passing *this lets std::visit work on this same object, so the text of nested content lands
    // in one string in reading order. Each kind of run content needs an overload that accepts it,
    // or this does not compile.
    void operator()(const std::vector<Paragraph>& paragraphs) {
        for (const Paragraph& paragraph : paragraphs)
            for (const Run& run : paragraph.runs) std::visit(*this, run.content);
    }
    void operator()(const std::string& words) {
        // The unsigned char matters: bytes of UTF-8 text from 0x80 up would be negative as signed
        // characters and be dropped as blanks.
        std::ranges::copy_if(words, std::back_inserter(text), [](unsigned char c) { return c > ' '; });
    }
    void operator()(const InlineText& words) { (*this)(plain_text(words)); }
    void operator()(const Box<Table>& table) {
        for (const TableRow& row : table->rows)
            for (const TableCell& cell : row.cells) bracket(cell.paragraphs);
    }
    // A group passes on its members, which may be groups themselves. A text box is bracketed like
    // a cell, a memo gives only the runs it is anchored to, and other controls add nothing.
    void operator()(const Box<Control>& control) {
        if (const auto* group = std::get_if<control::Group>(&*control))
            for (const Control& member : group->children) (*this)(Box<Control>(member));
        if (const auto* box = std::get_if<control::TextBox>(&*control)) bracket(box->paragraphs);
        if (const auto* memo = std::get_if<control::Memo>(&*control)) (*this)({{.runs = memo->anchor_runs}});
    }
    void operator()(const Box<Image>&) {}

private:
    // A row with the cells "a" and "b" gives "<a><b>", and a table inside a cell gives nested
    // brackets.
    void bracket(const std::vector<Paragraph>& paragraphs) {
        text += '<';
        (*this)(paragraphs);
        text += '>';
    }
};

TEST(Package, HasTheTextOfTheWordProcessorsPreview) {
    const std::vector<Sample> documents = samples();
    if (documents.empty()) GTEST_SKIP() << "QUIREBOX_SAMPLES names no folder with documents";
    for (const auto& [name, bytes] : documents) {
        // One Preview serves all sections, so their texts run together without a separator.
        Preview read;
        for (const Section& section : decode_hwpx(bytes).document.sections) read(section.paragraphs);
        std::string expected = Archive(bytes).read("Preview/PrvText.txt");
        // Drops the same bytes that Preview leaves out, so that both sides can be compared.
        std::erase_if(expected, [](unsigned char c) { return c <= ' '; });
        // The preview breaks off after a thousand characters, and closes the brackets that are open.
        expected.erase(expected.find_last_not_of('>') + 1);
        // Only as much of the text as the preview has is compared. A preview of "ab<cd>" is cut to
        // "ab<cd" above, which matches a document that goes on with "ab<cdef>".
        EXPECT_EQ(read.text.substr(0, expected.size()), expected) << name;
    }
}

}  // namespace
}  // namespace quirebox
