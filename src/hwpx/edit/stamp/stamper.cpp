/*
 * Applies a stamp map to a package and checks the written result. stamp_package edits a single
 * decoded document in steps, and for a version 2 map also encodes it halfway, with text stamps but
 * no cell stamps, as the reference. verify_stamp_output then decodes the output, takes the cell
 * stamps back out and compares it with that reference. Legacy maps have neither digest nor cells,
 * so for them only the resulting fields are checked.
 */
#include "hwpx/edit/stamp/stamper.h"

#include <map>

#include "foundation/sha256.h"
#include "foundation/text.h"
#include "hwpx/edit/anew/layout_carry.h"
#include "hwpx/edit/error.h"
#include "hwpx/edit/package_difference.h"

namespace quirebox {
namespace {

using enum ErrorCode;

// The digest covers the bytes of the whole package, so a map fits only the very file it was made
// for.
void check_source(std::string_view package, const StampRequest& map) {
    if (const std::string digest = sha256_hex(package); !equal_but_for_case(digest, map.source_sha256))
        throw EditError(STAMP_SOURCE_HASH_MISMATCH,
                        "source_sha256 mismatch: map was authored for {}, input is {} — re-run plan on the current "
                        "document",
                        map.source_sha256, digest);
}

// Reads back a package written here, so a failure is reported as one of the codec, with the stage
// at which it arose.
HwpxDecoded decode_written(std::string_view package, std::string_view stage) try {
    return decode_hwpx(package, {.images = true});
} catch (const HwpxError& error) {
    throw EditError(STAMP_CODEC_FAILED, "codec failure: {}: {}", stage, error.message);
}

void expect_same(const HwpxDecoded& output, const HwpxDecoded& expected, std::string_view stage) {
    if (const auto difference = compare_document_projections(output, expected))
        throw EditError(STAMP_DELTA_MISMATCH, "post-encode verification failed at {}: {}", stage,
                        round_trip_refusal(*difference, CheckedEdit::Stamps).message);
}

/// Without its stamps in cells the output must be the reference, and with them it must bear being written anew.
void verify_change(HwpxDecoded output, const StampedPackage& stamped) {
    const std::string again = validate_and_encode(output, CheckedEdit::Stamps);
    expect_same(output, decode_written(again, "fixed-point decode"), "fixed_point");
    revert_cell_stamps(output.document, stamped.cells.stamped);
    expect_same(output, decode_written(stamped.reference, "reference decode"), "reverse_delta");
}

void check_stamped_fields(const std::vector<FieldRecord>& fields, const StampedPackage& stamped) {
    std::map<std::string_view, std::vector<const FieldRecord*>> by_name;
    for (const FieldRecord& field : fields)
        if (field.name) by_name[*field.name].push_back(&field);

    const auto check = [&](const std::string& name) {
        const auto require = [&](bool holds, std::string_view fault) {
            if (!holds)
                throw EditError(STAMP_MANIFEST_INVARIANT, "manifest invariant: stamped field {} {}", name, fault);
        };
        // A name that no field bears gets an empty list here, which the first check reports. The
        // size must be checked before found[0] is read.
        const auto& found = by_name[name];
        require(!found.empty(), "missing from output");
        require(found.size() == 1, "appears more than once");
        require(found[0]->fillable, "is not fillable");
    };
    for (const StampedText& stamp : stamped.text.stamped) check(stamp.name);
    for (const StampedCell& stamp : stamped.cells.stamped) check(stamp.name);
}

}  // namespace

StampedPackage stamp_package(std::string_view package, const StampRequest& map) {
    const bool has_cells = !map.is_legacy();
    if (has_cells) check_source(package, map);
    AdmittedPackage admitted = check_round_trip_safe(package, CheckedEdit::Stamps);
    Document& document = admitted.input.document;

    StampedPackage stamped{.read_warnings = std::move(admitted.input.warnings)};
    // Cells are checked before the text stamps go in, and so against the document as it was read.
    if (has_cells) stamped.cells = check_cell_specs(document, map);
    stamped.text = apply_text_specs(document, map.text);
    // Must stand between the two kinds of stamps: taken earlier it would lack the text stamps,
    // taken later it would hold the cell stamps that verify_change takes out.
    if (has_cells) stamped.reference = validate_and_encode(admitted.input, CheckedEdit::Stamps);
    apply_cell_stamps(document, stamped.cells.stamped);
    // `document` refers into `admitted`, so encoding that writes all the stamps.
    stamped.output = encode_with_carried_layout(admitted);
    return stamped;
}

std::vector<FieldRecord> verify_stamp_output(const StampedPackage& stamped) {
    // The reference is written only for maps with cells, so an empty one marks a legacy map.
    const bool is_legacy = stamped.reference.empty();
    HwpxDecoded output = decode_written(stamped.output.bytes, is_legacy ? "output list_fields" : "output decode");
    // The fields are collected before `output` is moved into verify_change, which reverts the cell
    // stamps.
    std::vector<FieldRecord> fields = collect_fields(output.document);
    if (!is_legacy) verify_change(std::move(output), stamped);
    check_stamped_fields(fields, stamped);
    return fields;
}

}  // namespace quirebox
