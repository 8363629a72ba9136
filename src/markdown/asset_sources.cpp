// Where the bytes of pictures come from: data: URIs, and files below the base directory.
#include <openssl/evp.h>

#include <charconv>

#include "foundation/file.h"
#include "foundation/text.h"
#include "markdown/assets.h"

namespace quirebox {
namespace {

using enum AssetDropReason;
using Outcome = std::expected<std::size_t, AssetDropReason>;

// All three stay within what the reader of packages admits.
constexpr std::uint64_t embed_ceiling = 50 << 20;
// Shared by the whole plan: eight pictures at the ceiling for one use it up.
constexpr std::uint64_t max_total_bytes = 400 << 20;
constexpr std::size_t max_pictures = 9000;

/// A "%" without two hexadecimal digits stands for itself.
std::string percent_decoded(std::string_view text) {
    std::string decoded;
    for (std::size_t i = 0; i < text.size(); ++i) {
        std::uint8_t byte = 0;
        const char* const digits = text.data() + i + 1;
        // Both digits must be consumed, so "%4G" stays as it is while "%41" becomes "A". The
        // decoded text is not looked at again: "%2541" ends as "%41".
        const bool is_escape =
            text[i] == '%' && i + 2 < text.size() && std::from_chars(digits, digits + 2, byte, 16).ptr == digits + 2;
        decoded += is_escape ? static_cast<char>(byte) : text[i];
        if (is_escape) i += 2;
    }
    return decoded;
}

/// White space and the padding at the end do not count.
std::optional<std::string> base64_decoded(std::string text) {
    std::erase_if(text, [](char c) { return c == ' ' || (c >= '\t' && c <= '\r'); });
    text.erase(text.find_last_not_of('=') + 1);
    // One character left over after groups of four carries 6 bits, too few for a byte. A "=" that
    // is still here stands before other data.
    if (text.empty() || text.size() % 4 == 1 || text.contains('=')) return {};
    // "QQ==" has become "QQ", which holds 2 * 3 / 4 = 1 byte. It is filled up to "QQAA", decoded
    // to 3 bytes and cut back to 1. A text of full groups gets a whole group of "A" more.
    const std::size_t size = text.size() * 3 / 4;
    text.append(4 - text.size() % 4, 'A');  // zeros; and libcrypto would skip strange signs at the very end
    std::string bytes(text.size() / 4 * 3, '\0');
    // The length fits an int, because add_data has already refused URIs beyond about 70 million
    // characters.
    if (EVP_DecodeBlock(reinterpret_cast<unsigned char*>(bytes.data()),
                        reinterpret_cast<const unsigned char*>(text.data()), static_cast<int>(text.size())) < 0)
        return {};
    bytes.resize(size);
    return bytes;
}

AssetDropReason reason_of(FileFault fault) {
    return fault == FileFault::Missing ? MissingFile : fault == FileFault::Outside ? PathEscapes : Unreadable;
}

// Without a folder that exists and can be resolved there is no result, and local files then end as
// NoBaseDir.
std::optional<std::filesystem::path> real_folder(const std::optional<std::filesystem::path>& folder) {
    if (!folder || folder->native().contains('\0')) return {};
    std::error_code error;
    std::filesystem::path real = std::filesystem::canonical(*folder, error);
    if (error) return {};
    return real;
}

/// The outcome that is known for `key`, else the one that `find` gives now.
template <class Key>
Outcome once(std::map<Key, Outcome>& known, const Key& key, auto find) {
    // Failures are remembered too, so a target that could not be used is not tried again.
    const auto earlier = known.find(key);
    return earlier != known.end() ? earlier->second : known.emplace(key, find()).first->second;
}

// Finds equal pictures in three steps: by target, by the identity of the file, and by the bytes.
// Two spellings of one path thus read the file once, and two files with equal bytes share a
// position. take_pictures empties the collection, so it comes after the last add.
class PictureCollector {
public:
    explicit PictureCollector(std::optional<std::filesystem::path> folder) : folder_(std::move(folder)) {}

    Outcome add(const AssetPlanEntry& entry) {
        if (entry.kind == AssetTargetKind::RemoteAddress) return std::unexpected(RemoteUrl);
        return once<std::string_view>(by_target_, entry.target, [&] {
            return entry.kind == AssetTargetKind::DataUri ? add_data(entry.target) : add_file(entry.target);
        });
    }

    std::vector<std::string> take_pictures() {
        std::vector<std::string> pictures(positions_.size());
        while (!positions_.empty()) {
            // The keys of a map are constant; extracting the node allows the bytes to be moved out
            // instead of copied. The positions have no gaps, so every slot is filled.
            auto entry = positions_.extract(positions_.begin());
            pictures[entry.mapped()] = std::move(entry.key());
        }
        return pictures;
    }

private:
    Outcome add_data(std::string_view uri) {
        if (!lower_case(take_until(',', uri)).ends_with(";base64")) return std::unexpected(InvalidDataUri);
        // Judged from the length before anything is decoded: 400 characters count as 300 bytes.
        // Escapes and white space are included, so the figure can exceed the real size.
        if (!admits(uri.size() / 4 * 3)) return std::unexpected(TooLarge);
        // Escapes go first, since "+", "/" and "=" may be given as "%2B", "%2F" and "%3D".
        auto bytes = base64_decoded(percent_decoded(uri));
        return bytes ? add_bytes(std::move(*bytes)) : std::unexpected(InvalidDataUri);
    }

    Outcome add_file(std::string_view target) {
        if (!folder_) return std::unexpected(NoBaseDir);
        if (target.empty()) return std::unexpected(MissingFile);
        const auto file = File::open_below(*folder_, percent_decoded(target));
        if (!file) return std::unexpected(reason_of(file.error()));
        return once(by_file_, file->identity(), [&]() -> Outcome {
            // Asked before reading, so a file that is too large is never loaded.
            if (!admits(file->size())) return std::unexpected(TooLarge);
            auto bytes = file->read_all();
            return bytes ? add_bytes(std::move(*bytes)) : std::unexpected(Unreadable);
        });
    }

    Outcome add_bytes(std::string bytes) {
        if (!sniff_image_format(bytes)) return std::unexpected(UnsupportedBytes);
        // When the collection is full, a picture that it already holds is still accepted, as it
        // adds nothing.
        if (positions_.size() == max_pictures && !positions_.contains(bytes)) return std::unexpected(TooLarge);
        return positions_.try_emplace(std::move(bytes), positions_.size()).first->second;
    }

    /// What is read counts, whether it is kept or not.
    bool admits(std::uint64_t bytes) {
        if (bytes > embed_ceiling || bytes > budget_) return false;
        // The check above keeps this from wrapping below zero. A refused size costs nothing, so a
        // smaller picture may still fit later.
        budget_ -= bytes;
        return true;
    }

    std::optional<std::filesystem::path> folder_;
    std::uint64_t budget_ = max_total_bytes;
    // The keys are views into the entries of the plan, which must outlive the collector.
    std::map<std::string_view, Outcome> by_target_;
    std::map<FileIdentity, Outcome> by_file_;
    /// By the bytes themselves: for a digest, libcrypto would read the environment and its configuration files.
    std::map<std::string, std::size_t> positions_;
};

}  // namespace

PreparedAssets md_prepare_assets(const std::vector<AssetPlanEntry>& plan,
                                 const std::optional<std::filesystem::path>& base_dir) {
    PreparedAssets prepared;
    PictureCollector collector(real_folder(base_dir));
    // The outcomes follow the order of the plan; md_provision_assets matches them by position.
    for (const AssetPlanEntry& entry : plan) prepared.outcomes.push_back(collector.add(entry));
    prepared.pictures = collector.take_pictures();
    return prepared;
}

}  // namespace quirebox
