// Which packages the checked edits take, and in what words they refuse the others.
#include "hwpx/edit/admission.h"

#include <gtest/gtest.h>

#include "hwpx/edit/error.h"
#include "samples.h"
#include "zip/write.h"

namespace quirebox {
namespace {

/// With as little as the reader takes: no styles, no section properties, no columns.
std::string package_of(const std::string& run, std::vector<NewEntry> entries = {}) {
    // `run` goes in as raw XML, unescaped, so a test can give any markup. The entries hold only
    // views of their data, so `section` has to live until write_archive returns.
    const std::string section = "<sec><p><run>" + run + "</run></p></sec>";
    // The fixed entries go in front, which keeps mimetype first in the archive whatever a test
    // adds.
    entries.insert(
        entries.begin(),
        {{"mimetype", "application/hwp+zip"}, {"Contents/header.xml", "<head/>"}, {"Contents/section0.xml", section}});
    return write_archive(entries);
}

// Empty text means that the edit takes the package. Only EditError is turned into text, so an
// exception of another type fails the test.
std::string refusal(std::string_view package, CheckedEdit edit) try {
    check_round_trip_safe(package, edit);
    return "";
} catch (const EditError& error) {
    return std::string(code_text(error.code)) + " " + error.message;
}

TEST(Admission, OverlooksWhatTheWriterMustAddOrMayDrop) {
    const std::string picture = R"(<pic><img binaryItemIDRef="a"/><sz width="100" height="100"/><pos/></pic>)";
    // No run refers to Chart/chart7.xml, and "Contents/" is only a folder, yet neither counts as
    // an entry that would be lost.
    for (const std::string& package : {package_of("<t>가</t>"), package_of(picture, {{"BinData/a.png", "png"}}),
                                       package_of("<t>가</t>", {{"Contents/", ""}, {"Chart/chart7.xml", "<a/>"}})})
        EXPECT_EQ(refusal(package, CheckedEdit::Cells), "");
}

TEST(Admission, RefusesInTheWordsOfEachEdit) {
    using enum CheckedEdit;
    const std::string invalid = package_of("<tbl/>");
    const std::string changing = package_of("<tbl rowCnt=\"1\"><tr><tc><subList><p/></subList></tc></tr></tbl>");
    // The quote in the first name tells the lists apart: Paragraphs gives bare names, Cells gives
    // JSON strings with the quote escaped.
    const std::string richer = package_of("<t>가</t>", {{"b\".txt", ""}, {"SETTINGS.xml", ""}});
    const struct {
        const std::string& package;
        CheckedEdit edit;
        std::string_view beginning;
    } cases[] = {
        {invalid, Paragraphs, "STRUCTURAL_CODEC codec: codec failure: validate: Document validation failed"},
        {invalid, Cells, "SET_CELL_CODEC_FAILED codec failure: codec failure: validate: Document"},
        {invalid, Stamps, "STAMP_CODEC_FAILED codec failure: validate: Document"},
        {changing, Paragraphs, "INPUT_NOT_ROUNDTRIP_SAFE input not round-trip-safe (document at $.sections[0]."},
        {changing, Cells, "INPUT_NOT_ROUNDTRIP_SAFE input is not no-op round-trip safe (document differs at $."},
        {changing, Stamps, "INPUT_NOT_ROUNDTRIP_SAFE input is not round-trip-safe: document differs at $."},
        {richer, Paragraphs, R"(INPUT_ENTRIES_NOT_CARRIED uncarried ZIP entries: b".txt, SETTINGS.xml)"},
        {richer, Cells,
         R"(INPUT_ENTRIES_NOT_CARRIED input has ZIP entries the encoder would not carry: ["b\".txt", "SETTINGS.xml"])"},
        {richer, Stamps,
         R"(INPUT_ENTRIES_NOT_CARRIED input ZIP entries not carried by the encoder (would be dropped): ["b)"},
    };
    // A refusal shorter than the expected beginning is compared whole, so an unexpected "" shows
    // up as a difference and not as an exception from substr.
    for (const auto& [package, edit, beginning] : cases)
        EXPECT_EQ(refusal(package, edit).substr(0, beginning.size()), beginning);
}

TEST(Admission, HoldsNothingButTheirPreviewsAgainstTheSamples) {
    for (const auto& [name, bytes] : samples()) {
        const std::string refused = refusal(bytes, CheckedEdit::Paragraphs);
        EXPECT_TRUE(refused.starts_with("INPUT_ENTRIES_NOT_CARRIED") && refused.contains("Preview/PrvText.txt"))
            << name << ": " << refused;
        // Encoding the decoded document leaves the uncarried entries behind, so the result has to
        // pass. It runs before refusal is entered, so an EditError from it is not turned into text
        // but fails the test.
        EXPECT_EQ(
            refusal(validate_and_encode(decode_hwpx(bytes, {.images = true}), CheckedEdit::Cells), CheckedEdit::Cells),
            "")
            << name;
    }
}

}  // namespace
}  // namespace quirebox
