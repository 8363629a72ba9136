// HWP 5.0 files as a whole: the container, its limits, the summary, and what damage does.
#include <gtest/gtest.h>

#include <random>

#include "convert/error.h"
#include "convert/hwp5_to_hwpx.h"
#include "hwp5/container/container.h"
#include "hwp5/container/summary.h"
#include "hwp5/decode.h"
#include "hwp5/projection/assets.h"
#include "hwp5_files.h"
#include "hwpx/reader/decode.h"
#include "ops/convert_hwp5.h"
#include "ops/fill.h"
#include "samples.h"
#include "zip/inflate.h"

namespace quirebox::hwp5 {
namespace {

/// "CODE: message" of the failure.
std::string failure_of(const std::string& file) try {
    // The flow reaches the next line only if nothing was thrown, so "converted" stands for
    // success. Only a PipelineError is turned into text; an exception of another type leaves this
    // function and fails the test that called it.
    convert_hwp5_to_hwpx(file, true);
    return "converted";
} catch (const PipelineError& error) {
    return std::string(code_text(error.code)) + ": " + error.message;
}

std::string with(Streams streams) { return hwp5_file({}, {}, std::move(streams)); }

// Overwrites four bytes and keeps the length, so every other offset in the file still holds. The
// file is taken by value, which lets one sound original serve for many damaged copies.
std::string with_word(std::string file, std::size_t place, std::uint32_t word) {
    return file.replace(place, 4, bytes_of(word));
}

TEST(Hwp5File, IsRefusedWithItsReason) {
    // Entry 1 is the storage BodyText, and 2 its section in the sectors from 2 on. The last sector is the table.
    const std::string sound = hwp5_file(paragraph(std::u16string(3000, u'a')));
    // The header takes 512 bytes and a directory entry 128, with the directory starting in sector
    // 0, so entry 2 is at 512 + 256 = 768. Within an entry, 72 is the right sibling and 120 the
    // stream size. The table holds four bytes per sector, the number of the sector that follows,
    // so writing 2 at 4 * 3 leads sector 3 back to sector 2.
    const std::size_t section = 512 + 2 * 128, sector_table = sound.size() - 512;
    const std::string compressed = file_header(1);
    // The number becomes four hexadecimal digits in the stream name, so 0xAB is looked up as
    // BIN00AB.png.
    const Records png = one(RecordKind::BinData, record::BinData{0x11, 0xAB, "png"});
    // The undamaged file must convert first, or the failures below could come from the builder and
    // not from the damage.
    ASSERT_EQ(failure_of(sound), "converted");

    // Each reason is a part of the message that only its own damage should bring about. In the
    // record cases the top 12 bits of a header word are the size: 0x00100000 announces one byte
    // that is not there, and 0xFFF announces a further word with the real size, here 0x4000001 =
    // 67108865, one more than the cap.
    const std::pair<std::string, std::string_view> cases[] = {
        {"PK\3", "OLE2/CFB error: open: input does not begin like a compound file"},
        {"PK\5\6", "OLE2/CFB error: input has a ZIP signature (PK..)"},
        {"SCDS", "secured-document signature (SCDS..)"},
        {"HWP Document File V3.00", "open: input is HWP 3.0 or older"},
        {sound.substr(0, 100), "open: the file ends within its header"},
        {sound.substr(0, 2000), "lies behind the end of the file"},
        {with_word(sound, sector_table + 4 * 3, 2), "read '/BodyText/Section0': sector 2 is used twice"},
        {with_word(sound, sector_table + 4 * 1, 0), "open: sector 0 is used twice"},
        {with_word(sound, section + 72, 1), "open: directory entry 1 is used twice"},
        {with_word(sound, section + 72, 99), "open: directory entry 99 does not exist"},
        {with_word(sound, section + 120, 0x7FFFFFFF), "the stream ends after 6144 of 2147483647 bytes"},
        {compound_file({{"FileHeader", file_header()}}), "Missing required HWP5 stream: '/DocInfo'"},
        {with({{"FileHeader", file_header().substr(1)}}),
         "Not a valid HWP5 file: FileHeader stream too short: 255 bytes"},
        {with({{"FileHeader", "x" + file_header()}}), "missing or invalid HWP5 signature"},
        {with({{"FileHeader", file_header(0, 0x04FFFFFE)}}), "Unsupported HWP5 version: 4.255.255.254"},
        {with({{"FileHeader", file_header(3)}}), "HWP5 document is password-protected"},
        {with({{"FileHeader", compressed}, {"DocInfo", "\xFF\xFF"}}), "offset 0: decompression failed: "},
        {with({{"FileHeader", compressed}, {"DocInfo", deflated(std::string(1'000'000, '\0'))}}),
         "stream '/DocInfo' decompression ratio "},
        {with({{"DocInfo", "abc"}}), "offset 0: failed to read record header word: failed to fill whole buffer"},
        {with({{"DocInfo", bytes_of(0xFFF00000)}}), "offset 4: failed to read extended size"},
        {with({{"DocInfo", bytes_of(0xFFF00000, 0x4000001)}}), "record size 67108865 exceeds cap of 67108864 bytes"},
        {with({{"BodyText/Section1", bytes_of(0x00100000)}}), "failed to read record data (1 bytes)"},
        {hwp5_file({}, png, {{"BinData/BIN00AB.png", "\xFF\xFF"}}), "BinData 'BIN00AB.png' decompression failed"},
    };
    for (const auto& [file, reason] : cases) {
        const std::string failure = failure_of(file);
        // The code is checked along with the reason, since all of these must fail while reading
        // and not while converting.
        EXPECT_TRUE(failure.starts_with("HWP5_DECODE_FAILED: ") && failure.contains(reason)) << failure << "\n"
                                                                                             << reason;
    }
}

TEST(Hwp5File, DoesNotFailForAnEmptyOrFlatObject) {
    // All three points have y = 0, so the polygon has no height, and scaling by its extent must
    // cope with a zero.
    const record::ShapeComponentPolygon in_a_line{3, {{0, 0}, {5, 0}, {9, 0}}};
    for (const Records& control : {
             control_header("fn  ", 0, text_list({})),
             control_header("en  ", 0, text_list(raw(RecordKind::ParaHeader, ""))),
             drawing("$pol", one(RecordKind::ShapeComponentPolygon, in_a_line)),
             drawing("$tat", one(RecordKind::ShapeComponentTextArt, record::ShapeTextArt{"a"}), {}),
         })
        EXPECT_NO_THROW(convert_hwp5_to_hwpx(hwp5_file(paragraph(anchor, control)), false));
}

TEST(Hwp5File, FailsWhenTheWriterRefuses) {
    // The file itself reads well; it is the address of the link that is turned down on writing.
    // That is why the code is HWP5_CONVERT_FAILED here and HWP5_DECODE_FAILED in the cases above.
    EXPECT_TRUE(failure_of(hwp5_file(paragraph(in_field("%hlk", u"a"), field("%hlk", "javascript\\:x;1;"))))
                    .starts_with("HWP5_CONVERT_FAILED: HWPX encoding failed: "));
}

TEST(Hwp5File, GivesAFormThatCanBeFilled) {
    // The number behind wstring is the length of the text that follows it: 4 for "hint", 0 for the
    // empty help. The name that filling looks for comes from named, not from this command.
    const Records name =
        field("%clk", "Clickhere:set:9:Direction:wstring:4:hint HelpState:wstring:0:  ", named("name"));
    // The field lies in a table cell, so filling has to find it below the top level of the
    // section.
    const std::string form = hwp5_file(paragraph(anchor, table(cell({}, paragraph(in_field("%clk", u"old"), name)))));
    const std::string package = ops::convert_hwp5(ops::Bytes(form), true).file;
    EXPECT_EQ(json_text(ops::fill(ops::Bytes(package), {{"name", "new"}}).report),
              R"({"filled":[{"name":"name","section":0,"previous":"old"}],"warnings":[]})");
}

// Each variant departs from what the builder writes by default, and must still give the same text.
TEST(Hwp5File, IsReadAsOtherProgramsWriteIt) {
    const std::string section = paragraph(u"text").stream(), sound = hwp5_file(paragraph(u"text"));
    // Cutting 300 bytes leaves 212 of the last 512-byte sector. The word at 124 is the upper half
    // of the 64-bit stream size, which has to be ignored in files with 512-byte sectors. A header
    // has room for 109 table sectors of 128 entries each, about 7 MB of content, so the 16 MB
    // stream needs at least 245 and forces the reader to follow the list beyond the header.
    const std::pair<const char*, std::string> cases[] = {
        {"short last sector", sound.substr(0, sound.size() - 300)},
        {"rubbish behind a size", with_word(sound, 512 + 2 * 128 + 124, 0xDEADBEEF)},
        {"bytes behind deflate",
         with({{"FileHeader", file_header(1)}, {"BodyText/Section0", deflated(section) + "12345678"}})},
        {"zlib", with({{"FileHeader", file_header(1)}, {"BodyText/Section0", deflated(section, true)}})},
        {"more table than the header lists", hwp5_file(paragraph(u"text"), {}, {{"A", std::string(16'000'000, 'a')}})},
    };
    for (const auto& [name, file] : cases)
        EXPECT_EQ(plain_text(decode_hwp5_document(file).document.sections.at(0).paragraphs), "text") << name;
}

TEST(Hwp5File, TellsOfTextThatItDoesNotRead) {
    // Collects the paths of skipped streams only, so that other warnings do not disturb the
    // comparison. Section1 is absent, and that gap is what leaves Section2 unread.
    const auto skipped = [](std::uint32_t flags) {
        std::vector<std::string> paths;
        const std::string file =
            with({{"FileHeader", file_header(flags)}, {"BodyText/Section2", ""}, {"ViewText/Section0", "locked"}});
        for (const Hwp5Warning& warning : decode_hwp5_document(file).warnings)
            if (warning.kind == Hwp5Warning::SkippedStream) paths.push_back(warning.values[0]);
        return paths;
    };
    EXPECT_EQ(skipped(0), (std::vector<std::string>{"/BodyText/Section2"}));
    // The same file with flag 4 set also has its ViewText stream reported; without the flag that
    // stream goes unmentioned.
    EXPECT_EQ(skipped(4), (std::vector<std::string>{"/BodyText/Section2", "/ViewText/Section0"}));

    Streams many;
    // Indexing alone creates an empty stream. The loop includes 256 and so makes 257 sections, one
    // more than are read; the one left over must be named in a warning.
    for (int i = 0; i <= 256; ++i) many["BodyText/Section" + std::to_string(i)];
    const Hwp5Decoded decoded = decode_hwp5_document(with(many));
    EXPECT_EQ(decoded.document.sections.size(), 256U);
    EXPECT_EQ(decoded.warnings.at(0).values[0], "/BodyText/Section256");
    // A file without any section stream still converts, whereas a missing DocInfo is refused in
    // the first test.
    EXPECT_EQ(failure_of(compound_file({{"FileHeader", file_header()}, {"DocInfo", ""}})), "converted");
}

TEST(Hwp5File, InflatesAndChargesUpToItsLimits) {
    const std::string content(1'000'000, 'a'), packed = deflated(content);
    // The limit is inclusive: exactly 1,000,000 bytes pass, and a limit one byte lower gives
    // TooLarge. A plain comparison keeps a failure from printing both long strings.
    EXPECT_TRUE(inflate_up_to(content.size(), packed, DeflateWrapper::None) == content);
    EXPECT_EQ(inflate_up_to(content.size() - 1, packed, DeflateWrapper::None).error(), InflateFault::TooLarge);

    // Pictures may inflate to any multiple of their size, but not beyond the budget, which grows with the file.
    const auto outcome = [&](std::uint64_t file_size) -> std::string {
        Hwp5Container container{.bin_data = {{"BIN0001.bmp", packed}, {"BIN0002.bmp", packed}},
                                .budget = Budget(file_size)};
        // Uses up all but 3,000,000 bytes of 640 MiB beforehand, so that two small pictures are
        // enough to reach the limit. The file size given to the budget then decides the outcome.
        container.budget.charge("others", (640 << 20) - 3 * content.size());
        try {
            // Constructing the object is the whole step, as the pictures are inflated and charged
            // in the constructor. With the smaller file size the first picture still fits and the
            // second is the one named in the error.
            Assets({{0x11, 1, "bmp"}, {0x11, 2, "bmp"}}, container);
            return "inflated";
        } catch (const Hwp5Error& error) {
            return error.message;
        }
    };
    EXPECT_EQ(outcome(1'000'000),
              "OLE2/CFB error: with '/BinData/BIN0002.bmp' the content exceeds what a package can hold");
    EXPECT_EQ(outcome(10'000'000), "inflated");
}

std::string repeated(std::string_view bytes, std::size_t count) {
    std::string all;
    while (count--) all += bytes;
    return all;
}

TEST(Hwp5File, IsRefusedBeforeItBecomesMoreThanAPackageCanHold) {
    using enum RecordKind;
    // Records without data are a header word of four bytes each, so a small stream can ask for a
    // very large number of objects in memory.
    const auto many = [](RecordKind kind, std::size_t count) { return repeated(raw(kind, "").stream(), count); };
    const auto section = [](const std::string& stream) { return with({{"BodyText/Section0", stream}}); };
    Streams sections;
    // One section of 140,000 records fits, but the second does not. The error therefore names
    // Section1, which shows that the sections draw on one shared budget.
    for (int i = 0; i < 3; ++i) sections[filled("BodyText/Section{}", i)] = many(ShapeComponent, 140'000);
    Records charts;
    // All 300 drawings refer to the same stored object. At over 500,000 bytes per chart that comes
    // to some 150 million bytes if every use counts, though the file holds the chart once.
    for (int i = 0; i < 300; ++i)
        charts = std::move(charts) + drawing("$ole", one(ShapeComponentOle, record::ShapeComponentOle{.bin_item = 1}));
    // An embedded object has four bytes in front of its compound file, and "size" fills their
    // place.
    const std::string object = "size" + compound_file({{"OOXMLChartContents", chart_xml + std::string(500'000, ' ')}});

    const std::pair<std::string, std::string_view> cases[] = {
        {hwp5_file(paragraph(std::u16string(2'000'000, u'\n'))), "/BodyText/Section0"},
        {section(many(ParaHeader, 1'000'000)), "/BodyText/Section0"},
        {section(many(CtrlHeader, 400'000)), "/BodyText/Section0"},
        {section(many(ListHeader, 400'000)), "/BodyText/Section0"},
        {with(sections), "/BodyText/Section1"},
        {with({{"DocInfo", many(BorderFill, 200'000)}}), "/DocInfo"},
        {hwp5_file({}, raw(TabDef, bytes_of(0, 800'000) + std::string(8 * 800'000, '\0'))), "/DocInfo"},
        {hwp5_file(paragraph(u"", charts), one(BinData, record::BinData{2, 1, "OLE"}),
                   {{"BinData/BIN0001.OLE", object}}),
         "/BinData/BIN0001.OLE"},
    };
    for (const auto& [file, stream] : cases)
        EXPECT_EQ(failure_of(file),
                  filled("HWP5_DECODE_FAILED: OLE2/CFB error: with '{}' the content exceeds what a package can hold",
                         stream));
    // These 400,000 records were refused above in a file of about 1.6 MB. A budget made for 10 MB
    // accepts them, so the limit depends on the file size and not on a fixed number of records.
    EXPECT_NO_THROW(Budget(10'000'000).read_records("that of a large file", many(ListHeader, 400'000)));
}

TEST(Hwp5File, TellsOfNoMoreLossesThanAReaderWould) {
    Records numbers;
    // The loop includes the limit and so makes one loss more than may be reported; the list must
    // stop at the limit.
    for (std::size_t i = 0; i <= HwpxDecodeWarnings::most; ++i)
        numbers = std::move(numbers) + control_header("atno", record::AutoNumber{{9}});
    EXPECT_EQ(convert_hwp5_to_hwpx(hwp5_file(paragraph(u"", numbers)), false).warnings.size(),
              HwpxDecodeWarnings::most);
}

TEST(Hwp5File, DropsWhatIsNestedDeeperThanPackagesMay) {
    using Wrap = Records (*)(const Records&);
    // Four ways to put text inside other text. None of the lambdas captures anything, so they
    // convert to plain function pointers, which the loop below can compare.
    const Wrap wraps[] = {
        [](const Records& text) { return paragraph(anchor, table(cell({}, text))); },
        [](const Records& text) { return paragraph(anchor, table(cell({}, paragraph(u"")), {}, text_list(text))); },
        [](const Records& text) { return paragraph(anchor, control_header("fn  ", 0, text_list(text))); },
        [](const Records& text) {
            return paragraph(anchor, drawing("$con", component({true, id_of("$rec")}, text_list(text) + rectangle)));
        },
    };
    for (const Wrap wrap : wraps) {
        // A group uses up two levels per turn, so with a cap of 32 it is wrapped 16 times and the
        // others 32 times.
        const unsigned levels =
            wrap == wraps[3] ? max_nesting / 2 : max_nesting;  // a group, and the text of its member
        Records text = paragraph(u"deep");
        // Builds from the inside out: each turn encloses the result of the one before.
        for (unsigned level = 0; level < levels; ++level) text = wrap(text);
        // Exactly at the cap nothing may be lost. One more turn must then give a single warning,
        // not one for each level or an exception.
        EXPECT_TRUE(convert_hwp5_to_hwpx(hwp5_file(text), false).warnings.empty());
        const Converted deeper = convert_hwp5_to_hwpx(hwp5_file(wrap(text)), false);
        ASSERT_EQ(deeper.warnings.size(), 1U);
        EXPECT_TRUE(std::get<Hwp5Warning>(deeper.warnings[0]).values[1].contains("nesting exceeds depth cap 32"));
    }
}

// ---- The summary

std::string summary(const std::vector<std::pair<std::uint32_t, std::string>>& properties) {
    const auto count = static_cast<std::uint32_t>(properties.size());
    // The offset of the next value, counted from the start of the section: 8 bytes for size and
    // count, 8 for each table entry, then the values so far. With two properties the first value
    // is at 8 + 16 = 24. After the last value the same sum is the size of the section.
    const auto size = [count](const std::string& values) {
        return static_cast<std::uint32_t>(8 + 8 * count + values.size());
    };
    std::string places, values;
    for (const auto& [id, value] : properties) {
        // The offset has to be taken before the value is appended, or it would point behind it.
        places += bytes_of(id, size(values));
        values += value;
    }
    // Twelve words make a header of 48 bytes. The last of them says where the section starts,
    // which is 48, directly behind the header.
    return bytes_of(std::array<std::uint32_t, 12>{0xFFFE, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 48}, size(values), count) +
           places + values;
}

TEST(Hwp5Summary, BecomesMetadata) {
    // Times count steps of 100 nanoseconds from 1601, and this is the start of 1970. Adding
    // 19,999,999 gives just under two seconds and is cut to 00:00:01; one step before 1970 gives
    // no entry at all.
    constexpr std::uint64_t in_1970 = 116'444'736'000'000'000;
    // The byte order mark and the closing zero are taken off the title, and an author that is only
    // a zero is left out. Keywords are split at semicolons and trimmed, and empty ones dropped.
    // Properties without a field of their own go to extras under their number, with U+FFFD for
    // bytes that are not UTF-8.
    const Metadata metadata = parse_summary_information(summary({
        {2, bytes_of(31, 4) + utf16(u"\uFEFF제목") + bytes_of(u'\0')},
        {4, bytes_of(30, 2, u'\0')},
        {5, bytes_of(30, 8) + " a; ;b ;"},
        {9, bytes_of(30, 2) + "x\xFF"},
        {10, bytes_of(64, in_1970 + 19'999'999)},
        {12, bytes_of(64, in_1970)},
        {13, bytes_of(64, in_1970 - 1)},
    }));
    EXPECT_TRUE((metadata == Metadata{.title = "제목",
                                      .keywords = {"a", "b"},
                                      .created = "1970-01-01T00:00:00Z",
                                      .extras = {{"pid_0x9", "x\uFFFD"}, {"pid_0xa_time", "1970-01-01T00:00:01Z"}}}));
}

TEST(Hwp5Summary, CostsOnlyItselfWhenDamaged) {
    const std::string sound = summary({{2, bytes_of(30, 1, 'a')}, {3, bytes_of(31, 1, u'b')}});
    // Header words lie at 0 to 47, the count at 52, and the table from 56, so 68 is the second
    // offset; setting it to 24 repeats the first. The values start at 72 and the first takes 9
    // bytes, which puts the second at 81 and its length at 85. There 0x80000001 characters make
    // 4294967298 bytes, a product that does not fit in 32 bits.
    const std::pair<std::string, std::string_view> cases[] = {
        {with_word(sound, 0, 0xFEFF), "bad BOM 0xfeff, expected 0xfffe"},
        {with_word(sound, 44, 0xFFFFFFFF), "section start 0xffffffff past stream end"},
        {with_word(sound, 52, 200), "property table overruns section"},
        {with_word(sound, 68, 24), "not monotonic (pid=3 offset=0x18 <= prev=0x18)"},
        {with_word(sound, 76, 100), "VT_LPSTR: length 100 overruns property body"},
        {with_word(sound, 85, 0x80000001), "VT_LPWSTR: byte length 4294967298 exceeds cap 65536"},
    };
    for (const auto& [stream, reason] : cases) {
        const Hwp5Decoded decoded = decode_hwp5_document(with({{"\5HwpSummaryInformation", stream}}));
        // The title is missing even where only the second property is damaged: one bad property
        // costs the whole summary, but not the document.
        EXPECT_FALSE(decoded.document.metadata.title);
        EXPECT_TRUE(decoded.warnings.at(0).values.at(1).contains(reason)) << decoded.warnings[0].values[1];
    }
}

TEST(Hwp5Summary, IsTheLastOfWhatCouldNotBeRead) {
    const Records body = paragraph(anchor, control_header("bokm", 0) + raw(RecordKind::ParaLineSeg, "short"));
    const Hwp5Decoded decoded =
        decode_hwp5_document(hwp5_file(body, {}, {{"\5HwpSummaryInformation", std::string(48, 'x')}}));
    std::string subjects;
    for (const Hwp5Warning& warning : decoded.warnings) subjects += warning.values[0] + " ";
    // The order is fixed: first the unreadable line record, named by its kind 69, then the
    // summary, and last the bookmark, which was read but could not be carried over.
    EXPECT_EQ(subjects, "69 hwp_summary_information field.bookmark_point ");
}

// ---- Damaged copies

/// The records of a document, where damage reaches further than in deflated streams.
Streams open_streams(const std::string& file) {
    // Opening has already inflated the streams, so the new header has no flags set and the copy is
    // stored plain. The version is kept because it can decide how records are read. Only the first
    // section is carried over.
    const Hwp5Container container = open_hwp5_container(file);
    return {{"FileHeader", file_header(0, container.file_header.version)},
            {"DocInfo", container.doc_info},
            {"BodyText/Section0", container.sections[0]},
            {"\5HwpSummaryInformation", container.summary_information.value_or("")}};
}

/// Changes values, kinds and levels of records, but leaves the stream a series of them.
void damage_records(std::string& stream, std::mt19937_64& random) {
    // The records are views into the stream. Every change below is made in place and leaves the
    // length alone, so the views stay valid.
    const std::vector<Hwp5Record> records = read_record_stream(stream);
    // Record 0 is spared, and the size check also keeps the remainder below from dividing by zero.
    for (std::size_t changes = 1 + random() % 40; changes-- && records.size() > 1;) {
        const std::string_view data = records[1 + random() % (records.size() - 1)].data;
        const auto place = static_cast<std::size_t>(data.data() - stream.data());
        // Records of 0xFFF bytes or more have a second size word directly before their data, so
        // four bytes back would not be the header. A skipped record still uses up one change.
        if (data.empty() || data.size() >= 0xFFF) continue;
        // Touches only the two lower bytes of the header word, which hold the kind and part of the
        // level. The size is in the top 12 bits and stays whole, so the next record is still
        // found. Flipping bit 2 of the second byte, for example, changes the level by one.
        if (random() % 4 == 0) stream[place - 4 + random() % 2] ^= static_cast<char>(1 << random() % 5);
        else stream[place + random() % data.size()] = "\0\1\3\4\13\177\200\377"[random() % 8];
    }
}

TEST(Hwp5File, IsRefusedOrConvertedWhenDamaged) {
    const Records box = drawing("$rec", text_list(paragraph(u"box")) + rectangle);
    const Records link = paragraph(in_field("%hlk", u"link"), lines_from({0, 10}) + field("%hlk", "a.org;"));
    // The built file comes first, so there is something to damage even without samples.
    std::vector<std::string> files{hwp5_file(paragraph(anchor + anchor, box + table(cell({}, link))),
                                             one(RecordKind::BorderFill, record::BorderFill{}))};
    for (const Sample& sample : samples(".hwp"))
        if (sample.bytes.size() < 60'000 && sample.bytes.starts_with(CompoundFile::signature))
            files.push_back(sample.bytes);
    const char* wanted = std::getenv("QUIREBOX_DAMAGED_DOCUMENTS");
    // Text that is not a number gives 0 documents, and the check for enough conversions at the end
    // then fails.
    const std::size_t count = wanted ? std::strtoull(wanted, nullptr, 10) : 200;

    std::size_t converted = 0;
    for (std::size_t i = 0; i < count; ++i) {
        SCOPED_TRACE(i);
        // The seed is the number of the case, which the trace prints, so a failure can be
        // repeated. Adding or removing samples changes which file a number picks.
        std::mt19937_64 random(i);
        std::string file = files[random() % files.size()];
        if (i % 3 == 0) {
            // Even values of the counter aim at the first 2048 bytes, where the header and the
            // start of the directory are; odd ones strike anywhere.
            for (std::size_t changes = 1 + random() % 8; changes--;)
                file[random() % (changes % 2 ? file.size() : 2048)] = static_cast<char>(random());
        } else {
            Streams streams = open_streams(file);
            // Of nine cases in a row, three damage raw bytes, one damages DocInfo and five the
            // section.
            damage_records(streams[i % 9 == 1 ? "DocInfo" : "BodyText/Section0"], random);
            file = compound_file(streams);
        }
        try {
            // Reading the package back checks that damaged input never yields a package that our
            // own reader refuses with something other than a PipelineError.
            decode_hwpx(convert_hwp5_to_hwpx(file, true).bytes);  // no other exception may pass
            ++converted;
        } catch (const PipelineError&) {
        }
    }
    EXPECT_GT(converted, count / 3) << "too much damage to test what comes after the first error";
    // At least one copy must be refused, or the damage would have had no effect worth testing.
    EXPECT_LT(converted, count);
}

}  // namespace
}  // namespace quirebox::hwp5
