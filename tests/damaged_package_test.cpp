// Damaged copies of real and made documents: each is refused with a reason, or read, checked and written.
#include <gtest/gtest.h>

#include <random>

#include "core/error.h"
#include "core/validation.h"
#include "hwpx/reader/decode.h"
#include "hwpx/writer/encode.h"
#include "samples.h"
#include "zip/write.h"

namespace quirebox {
namespace {

/// One document with much in little space, for machines without samples.
std::string made_document() {
    // A paragraph with a single run of text, the smallest building block of the document below.
    const auto text = [](std::string words) { return Paragraph{.runs = {{.content = std::move(words)}}}; };
    Table table{.rows = {{.cells = {{.paragraphs = {text("a")}}, {.paragraphs = {text("b")}}}}}};
    // The table and the controls hold paragraphs of their own, so damage can also strike nested
    // content.
    const RunContent contents[] = {
        Box(std::move(table)),
        Box(Image{.path = "BinData/a.png", .width = {100}, .height = {100}}),
        Box<Control>(control::Footnote{.paragraphs = {text("note")}}),
        Box<Control>(control::TextBox{.paragraphs = {text("box")}, .width = {100}, .height = {100}}),
        Box<Control>(control::Field{.hint_text = "hint", .name = "name"}),
        Box<Control>(control::Memo{.content = {text("memo")}, .anchor_runs = text("under it").runs}),
        Box<Control>(
            control::Chart{.data = {chart_data::Category{{"a"}, {{"b", {1}}}}}, .width = {100}, .height = {100}}),
        Box<Control>(control::Equation{.script = "x over y", .width = {100}, .height = {100}}),
    };
    Section section;
    // Each content gets a paragraph to itself, and the elements of the const array are copied into
    // the runs.
    for (const RunContent& content : contents) section.paragraphs.push_back({.runs = {{.content = content}}});
    section.headers = {{.paragraphs = {text("header")}}};
    section.master_pages = {{.paragraphs = {text("behind")}}};
    // The image goes in under its bare name, while the Image above refers to it with the folder in
    // front. The hex escape ends before the P, since P is no hex digit.
    return encode_hwpx_package({.sections = {section}}, {}, {{"a.png", "\x89PNG"}}).bytes;
}

// Draws all its choices from one seeded generator, so a seed and a document give the same damage
// on each run. Every draw moves the generator on: adding, dropping or reordering one changes what
// follows for that seed.
class Damage {
public:
    explicit Damage(std::uint64_t seed) : random_(seed) {}

    // A number from 0 to limit - 1. The limit must not be 0, so callers need a text or list that
    // is not empty. The plain remainder gives the same number with every standard library, unlike
    // the library's distributions.
    std::size_t below(std::size_t limit) { return random_() % limit; }

    void change_bytes(std::string& bytes) {
        // One to eight bytes. The right side of the assignment is evaluated first, so the new
        // value is drawn before the place.
        for (std::size_t changes = 1 + below(8); changes--;) bytes[below(bytes.size())] = static_cast<char>(below(256));
        // One document in four is also cut, to a length strictly below the old one and possibly to
        // nothing.
        if (below(4) == 0) bytes.resize(below(bytes.size()));
    }

    /// The document with one XML part in which values are odd, and elements twice, gone or in a wrong place.
    std::string change_part(const std::string& document) {
        Archive archive(document);
        std::vector<std::string> parts;
        for (const std::string& name : archive.names())
            if (name.ends_with(".xml") && name.find('/') != name.npos) parts.push_back(name);
        const std::string& name = parts[below(parts.size())];
        std::string xml = archive.read(name);
        // One to four changes to the same text, so a later one may strike what an earlier one has
        // put in.
        for (std::size_t changes = 1 + below(4); changes--;) change_xml(xml);
        return replace_entries(archive, {{name, xml}});
    }

private:
    void change_xml(std::string& xml) {
        static constexpr const char* values[] = {
            "",  "0",    "-1",  "4294967295", "2147483648", "99999999999999999999", "x y",
            "1", "none", "NaN", "0.5",        "65536",      "CLICK_HERE",           "MEMO"};
        if (below(2)) {
            // Without an attribute behind the random place, begin is npos and begin + 2 wraps
            // round to 1. That search does no harm, as the check below drops its result.
            const std::size_t begin = xml.find("=\"", below(xml.size())), end = xml.find('"', begin + 2);
            if (begin != xml.npos && end != xml.npos)
                xml.replace(begin + 2, end - begin - 2, values[below(std::size(values))]);
            return;
        }
        const std::string element = take_element(xml);
        // No copy means the element is gone, one that it has moved, two that it is there twice.
        for (std::size_t copies = below(3); copies--;) {
            const std::size_t place = xml.find('<', below(xml.size()));
            if (place != xml.npos) xml.insert(place, element);
        }
    }

    /// Takes out an element of the same name from begin to end, or nothing when there is none behind a random place.
    std::string take_element(std::string& xml) {
        // Closing tags begin with a slash after the bracket and so are not matched.
        const std::size_t begin = xml.find("<h", below(xml.size()));
        const std::size_t name_end = xml.find_first_of(" />", begin);
        if (begin == xml.npos || name_end == xml.npos) return {};
        const std::string name = xml.substr(begin + 1, name_end - begin - 1);
        std::size_t end = xml.find('>', name_end);
        // Takes the first closing tag of that name. If an element holds another of the same name,
        // the cut ends with the inner one and leaves the outer closing tag alone, so the XML no
        // longer nests properly.
        if (end != xml.npos && xml[end - 1] != '/') end = xml.find("</" + name + ">", name_end);
        if (end == xml.npos) return {};
        // Moves to just after the closing bracket in both cases: for an empty element end is
        // already at that bracket, for others at the start of the closing tag.
        end = xml.find('>', end) + 1;
        const std::string element = xml.substr(begin, end - begin);
        xml.erase(begin, end - begin);
        return element;
    }

    std::mt19937_64 random_;
};

/// Lets no other exception pass than those that stand for a damaged document.
bool is_read(const std::string& bytes) {
    try {
        // What is read and found valid must also survive being written and read again. An
        // HwpxError or CoreError from any of the four steps counts as a refusal.
        const HwpxDecoded read = decode_hwpx(bytes, {.images = true, .sources = true});
        validate_document(read.document);
        const HwpxEncoded written =
            encode_hwpx_package(read.document, read.style_store, read.images, {.saved_lines = true});
        decode_hwpx(written.bytes);
        return true;
    } catch (const HwpxError&) {
    } catch (const CoreError&) {
    }
    return false;
}

TEST(DamagedPackage, IsRefusedOrRead) {
    std::vector<std::string> documents{made_document()};
    // The undamaged document must pass, or refusals below would say nothing about the damage.
    validate_document(decode_hwpx(documents[0]).document);
    for (const Sample& sample : samples())
        if (sample.bytes.size() < 100'000) documents.push_back(sample.bytes);
    const char* wanted = std::getenv("QUIREBOX_DAMAGED_DOCUMENTS");
    // A value without digits gives 0, and then both checks at the end fail.
    const std::size_t count = wanted ? std::strtoull(wanted, nullptr, 10) : 300;

    std::size_t read = 0;
    for (std::size_t i = 0; i < count; ++i) {
        SCOPED_TRACE(i);
        // The round is the seed, so a failing round can be repeated by its number, provided the
        // list of documents is the same.
        Damage damage(i);
        std::string document = documents[damage.below(documents.size())];
        if (damage.below(4) == 0) damage.change_bytes(document);
        else document = damage.change_part(document);
        read += is_read(document);
    }
    // With 300 rounds at least 31 must be read to the end, and at least one must be refused.
    EXPECT_GT(read, count / 10) << "too much damage to test what comes after the first error";
    EXPECT_LT(read, count);
}

}  // namespace
}  // namespace quirebox
