/*
 * Proves that a package survives being read, written and read again before an edit goes on with
 * it. The input is decoded, validated and encoded without a change, and the result is decoded once
 * more. Then the two decoded packages are compared, and after them the names of the ZIP entries.
 * One table words the refusals for the edit that asked.
 */
#include "hwpx/edit/admission.h"

#include "core/error.h"
#include "core/validation.h"
#include "hwpx/package_names.h"
#include "hwpx/writer/encode.h"
#include "zip/archive.h"

namespace quirebox {
namespace {

using enum ErrorCode;

/// In the order of CheckedEdit.
constexpr struct Refusals {
    ErrorCode codec;
    // The number of placeholders is fixed by the throwing code: one in unwritable, two in changed
    // (the part, then the path) and one in uncarried.
    std::string_view unwritable, changed, uncarried;
    std::string (*list)(const std::vector<std::string>& entries);
} refusals[] = {
    {STRUCTURAL_CODEC, "codec: codec failure: {}", "input not round-trip-safe ({} at {})", "uncarried ZIP entries: {}",
     plain_list},
    {SET_CELL_CODEC_FAILED, "codec failure: codec failure: {}", "input is not no-op round-trip safe ({} differs at {})",
     "input has ZIP entries the encoder would not carry: {}", quoted_list},
    {STAMP_CODEC_FAILED, "codec failure: {}",
     "input is not round-trip-safe: {} differs at {} after a no-op decode→encode→decode — refusing to stamp (E4 "
     "preserve-first path required for this input)",
     "input ZIP entries not carried by the encoder (would be dropped): {}", quoted_list},
};

// The value is the index, so a new CheckedEdit needs its row at the same place in the table.
const Refusals& refusals_of(CheckedEdit edit) { return refusals[static_cast<std::size_t>(edit)]; }

/// The writer numbers chart parts anew and drops those that nothing shows; what the others hold is in the document.
std::vector<std::string> find_uncarried_entries(const Archive& input, const Archive& output) {
    std::vector<std::string> names;
    // This looks one way only: an entry that just the output has is not reported. Names that end
    // in a slash are folders.
    for (const std::string& name : input.names())
        if (!name.ends_with('/') && !is_chart_part(name) && !output.holds(name)) names.push_back(name);
    return names;
}

}  // namespace

EditError round_trip_refusal(const PackageDifference& difference, CheckedEdit edit) {
    return {INPUT_NOT_ROUNDTRIP_SAFE, refusals_of(edit).changed, difference.part, difference.path};
}

std::string validate_and_encode(const HwpxDecoded& decoded, CheckedEdit edit) {
    const Refusals& words = refusals_of(edit);
    try {
        validate_document(decoded.document);
        return encode_hwpx_package(decoded.document, decoded.style_store, decoded.images, {.deflated = false}).bytes;
    } catch (const CoreError& error) {
        // For Cells the message starts with "codec failure: codec failure: validate: ". A
        // CoreError from the encoder would get the same prefix, as both calls share the try.
        throw EditError(words.codec, words.unwritable, "validate: " + error.message);
    } catch (const HwpxError& error) {
        throw EditError(words.codec, words.unwritable, error.message);
    }
}

AdmittedPackage check_round_trip_safe(std::string_view package, CheckedEdit edit) {
    constexpr DecodeWish everything{.images = true, .sources = true};
    const Refusals& words = refusals_of(edit);
    // Nothing is caught here, so the HwpxError of an unreadable input reaches the caller as it is,
    // while one from writing becomes an EditError.
    HwpxDecoded input = decode_hwpx(package, everything);
    const std::string written = validate_and_encode(input, edit);
    HwpxDecoded rewritten = decode_hwpx(written, everything);

    // Comes before the entries, so a package that fails both checks is refused for the difference.
    if (const auto difference = compare_with_rewrite(input, rewritten)) throw round_trip_refusal(*difference, edit);
    if (const auto names = find_uncarried_entries(Archive(package), Archive(written)); !names.empty())
        throw EditError(INPUT_ENTRIES_NOT_CARRIED, words.uncarried, words.list(names));
    return {std::move(input), std::move(rewritten)};
}

}  // namespace quirebox
