// The pictures that Markdown refers to: planned, fetched, put into the document, reported.
//
// For each picture the reader makes a run with an Image:
// - `path` is the reference as the Markdown gives it, not percent-decoded;
// - `caption` holds the alternative text, if there is any. An embedded picture keeps it as its caption, which is what
//   the writers put into ![caption](key); the runs of the caption take the place of a dropped picture.
//   It is plain text, so no picture stands in it;
// - `width` and `height` are 0 where the Markdown does not tell them. One that is missing follows from the other and
//   the proportions of the pixels, both from the pixels at 96 per inch. No picture ends wider than the section's text,
//   or than the table cell that it stands in, if that has a width.
#pragma once

#include <cstdint>
#include <expected>
#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "core/document.h"

namespace quirebox {

enum class AssetTargetKind : std::uint8_t { DataUri, RemoteAddress, LocalFile };

ENUMERATION_AS(AssetDropReason,
               (MissingFile, Unreadable, PathEscapes, RemoteUrl, NoBaseDir, UnsupportedBytes, InvalidDataUri, TooLarge),
               (missing_file, unreadable, path_escapes, remote_url, no_base_dir, unsupported_bytes, invalid_data_uri,
                too_large),
               "Why a picture is not embedded.",
               {
                   "file not found",
                   "file unreadable",
                   "path escapes the document directory",
                   "remote URL (network access is not allowed)",
                   "relative path with no resolvable base directory",
                   "bytes are not a recognized image format",
                   "data: URI is not valid base64 image data",
                   "file exceeds the 50 MB embed ceiling",
               });

constexpr std::string_view reason_text(AssetDropReason reason) {
    return describe::names<AssetDropReason>.list[static_cast<std::size_t>(reason)].text;
}

struct AssetOccurrence {
    RECORD(AssetOccurrence, "");
    FIELD(std::uint64_t, paragraph, required, "") = 0;  ///< through all sections, with those in tables and controls
    FIELD(std::uint64_t, run, required, "") = 0;
};

struct AssetPlanEntry {
    AssetTargetKind kind;
    std::string target;
    AssetOccurrence occurrence;
};

struct PreparedAssets {
    std::vector<std::string> pictures;  ///< no two with the same bytes
    /// For each entry of the plan, the position of its picture.
    std::vector<std::expected<std::size_t, AssetDropReason>> outcomes;
};

struct AssetRecord {
    enum Kind : std::uint8_t { Embedded, Dropped, Remote };

    Kind kind;
    AssetOccurrence occurrence;
    std::string key;  ///< of an embedded picture, like the next
    ImageFormat format = ImageFormat::Unknown;
    AssetDropReason reason = AssetDropReason::RemoteUrl;  ///< of the others
};

struct ProvisionedMarkdown {
    Document document;
    std::vector<AssetRecord> assets;            ///< one for each entry of the plan
    std::map<std::string, std::string> images;  ///< by their keys, the names below BinData
};

struct ImageEmbedSkipped {
    std::string image;
    AssetDropReason reason;
};

std::vector<AssetPlanEntry> collect_asset_plan_entries(const Document& document);

/// Reads files below `base_dir` and no others, each once; without it none. What would make the package too large to
/// be read again is TooLarge as well.
PreparedAssets md_prepare_assets(const std::vector<AssetPlanEntry>& plan,
                                 const std::optional<std::filesystem::path>& base_dir);

/// Throws MdError when document, plan and outcomes do not belong together.
ProvisionedMarkdown md_provision_assets(Document document, const std::vector<AssetPlanEntry>& plan,
                                        PreparedAssets prepared);

/// One for each picture that is not embedded. Throws MdError when the lists differ in length.
std::vector<ImageEmbedSkipped> md_derive_asset_warnings(const std::vector<AssetPlanEntry>& plan,
                                                        const std::vector<AssetRecord>& records);

}  // namespace quirebox
