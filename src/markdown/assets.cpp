/*
 * Lists the pictures of a document as a plan, and later puts the fetched pictures in or leaves
 * their alternative texts. Both steps take the pictures from the same walk, picture_places, so
 * picture, plan entry and outcome belong together by position. The document must therefore have
 * the same pictures in the same places as when it was planned; check_agreement throws before
 * anything is altered if not. Embedded pictures are settled first, and dropped ones are replaced
 * at the end, because that shifts runs.
 */
#include "markdown/assets.h"

#include <algorithm>

#include "core/picture_size.h"
#include "core/walk.h"
#include "foundation/text.h"
#include "markdown/error.h"

namespace quirebox {
namespace {

bool holds_image(const Run& run) { return std::holds_alternative<Box<Image>>(run.content); }

AssetTargetKind kind_of(std::string_view target) {
    // This test comes first, as a data URI may itself contain "://". Of the rest, "//host/a.png"
    // is remote, and "/img/a.png" is a local file.
    if (target.starts_with("data:")) return AssetTargetKind::DataUri;
    return target.contains("://") || target.starts_with("//") ? AssetTargetKind::RemoteAddress
                                                              : AssetTargetKind::LocalFile;
}

// ---- Where the pictures stand

struct PicturePlace {
    // Points into the document, so a place is of use only while that document stays where it is.
    Paragraph* paragraph;
    AssetOccurrence occurrence;
    double room;  ///< the width of the text there

    // Found by position on each call, so it gives another run once runs before it are added or
    // removed.
    Run& run() const { return paragraph->runs[occurrence.run]; }
    Image& image() const { return *std::get<Box<Image>>(run().content); }
};

/// Notes the width of the text for those paragraphs of the cells that have a picture.
void note_cell_widths(const Table& table, std::map<const Paragraph*, double>& widths) {
    constexpr TableMargin usual_margin{.left = 510, .right = 510};
    for (const TableRow& row : table.rows) {
        for (const TableCell& cell : row.cells) {
            // The cell's own margin goes before the table's, and the usual one serves when neither
            // is given.
            const TableMargin margin = cell.margin.value_or(table.in_margin.value_or(usual_margin));
            // With the usual margin, a width of 5000 leaves 5000 - 510 - 510 = 3980. If nothing is
            // left, no width is noted, and the section's text width applies.
            const double width = cell.width.value - margin.left.value - margin.right.value;
            for (const Paragraph& paragraph : cell.paragraphs)
                if (width > 0 && std::ranges::any_of(paragraph.runs, holds_image)) widths[&paragraph] = width;
        }
    }
}

std::vector<PicturePlace> picture_places(Document& document) {
    std::vector<PicturePlace> places;
    std::map<const Paragraph*, double> cell_widths;
    std::uint64_t ordinal = 0;
    for (Section& section : document.sections) {
        for_each_paragraph(section, [&](Paragraph& paragraph) {
            for (std::size_t i = 0; i < paragraph.runs.size(); ++i) {
                const Run& run = paragraph.runs[i];
                // The widths must be noted before the walk comes to the paragraphs in the cells,
                // so this relies on a table's own paragraph being visited before them.
                if (const auto* table = std::get_if<Box<Table>>(&run.content)) note_cell_widths(**table, cell_widths);
                if (!holds_image(run)) continue;
                double room = text_width(section.page_settings).value;
                if (const auto cell = cell_widths.find(&paragraph); cell != cell_widths.end())
                    room = std::min(room, cell->second);
                places.push_back({&paragraph, {ordinal, i}, room});
            }
            // Paragraphs without pictures count too, so the number is the position in the whole
            // walk and does not restart with a section.
            ++ordinal;
        });
    }
    return places;
}

// ---- Putting them in

void check_agreement(const std::vector<PicturePlace>& places, const std::vector<AssetPlanEntry>& plan,
                     const PreparedAssets& prepared) {
    using std::to_string;
    // The lengths are compared first, because the loop uses one index for all three lists.
    if (places.size() != plan.size() || prepared.outcomes.size() != plan.size())
        throw MdError(MdError::AssetPlanMismatch,
                      {"the end", to_string(places.size()) + " pictures, " + to_string(plan.size()) + " entries, " +
                                      to_string(prepared.outcomes.size()) + " outcomes"});
    std::map<std::string_view, std::size_t> pictures;
    for (std::size_t i = 0; i < plan.size(); ++i) {
        const auto& [kind, target, at] = plan[i];
        const auto fail = [&](MdError::Kind failure, const std::string& what) {
            throw MdError(failure, {"paragraph " + to_string(at.paragraph) + ", run " + to_string(at.run), what});
        };
        if (places[i].occurrence != at || places[i].image().path != target)
            fail(MdError::AssetPlanMismatch, "the document has another picture there");
        const auto& outcome = prepared.outcomes[i];
        // try_emplace gives back the earlier position if the target was seen before. So a target
        // that has position 0 in one place and 1 in another is a conflict; failed outcomes are not
        // compared.
        if (outcome && pictures.try_emplace(target, *outcome).first->second != *outcome)
            fail(MdError::AssetIdentityConflict, target);
    }
}

struct StoredPicture {
    std::string key;
    ImageFormat format;
    PictureSize size;
};

// Keeps the order of `pictures`, so an outcome is also a position in the result.
std::vector<StoredPicture> store(std::vector<std::string> pictures, std::map<std::string, std::string>& images) {
    std::vector<StoredPicture> stored;
    for (std::string& bytes : pictures) {
        // Throws for bytes of no known format; md_prepare_assets has already turned such pictures
        // down.
        const ImageFormat format = sniff_image_format(bytes).value();
        // A JPEG in third place gets the key "image3.jpg".
        const std::string ending = format == ImageFormat::Jpeg ? "jpg" : lower_case(wire_name(format));
        stored.push_back(
            {"image" + std::to_string(stored.size() + 1) + "." + ending, format, natural_size(bytes, format)});
        // The bytes are moved away last, after format and size have been read from them.
        images.emplace(stored.back().key, std::move(bytes));
    }
    return stored;
}

/// An empty text where the picture has no caption: a paragraph needs a run.
void append_alternative_text(Run picture, std::vector<Run>& runs) {
    // `runs` may already hold earlier runs of the paragraph; only what is added from here on
    // belongs to this picture.
    const std::size_t before = runs.size();
    if (auto& caption = std::get<Box<Image>>(picture.content)->caption) {
        for (Paragraph& paragraph : caption->paragraphs) {
            // Caption paragraphs are joined by a space: "a" and "b" become the runs "a", " ", "b".
            // None is put before the first text.
            if (runs.size() > before) runs.push_back({" ", picture.char_shape_id});
            std::ranges::move(paragraph.runs, std::back_inserter(runs));
        }
    }
    if (runs.size() == before) runs.push_back({"", picture.char_shape_id});
}

/// `dropped` are positions of runs, ascending.
void leave_alternative_texts(Paragraph& paragraph, const std::vector<std::uint64_t>& dropped) {
    std::vector<Run> runs;
    for (std::size_t i = 0; i < paragraph.runs.size(); ++i) {
        if (std::ranges::binary_search(dropped, i)) append_alternative_text(std::move(paragraph.runs[i]), runs);
        else runs.push_back(std::move(paragraph.runs[i]));
    }
    paragraph.runs = std::move(runs);
}

}  // namespace

std::vector<AssetPlanEntry> collect_asset_plan_entries(const Document& document) {
    std::vector<AssetPlanEntry> plan;
    for (const PicturePlace& place : picture_places(const_cast<Document&>(document)))  // which changes nothing
        plan.push_back({kind_of(place.image().path), place.image().path, place.occurrence});
    return plan;
}

ProvisionedMarkdown md_provision_assets(Document document, const std::vector<AssetPlanEntry>& plan,
                                        PreparedAssets prepared) {
    ProvisionedMarkdown result{std::move(document)};
    // Taken from the result, since `document` has been moved from. The places point into it, so it
    // must stay put until the last use of them.
    const std::vector<PicturePlace> places = picture_places(result.document);
    check_agreement(places, plan, prepared);
    // Comes after the check, so nothing is stored for a plan that does not fit.
    const std::vector<StoredPicture> stored = store(std::move(prepared.pictures), result.images);

    std::map<Paragraph*, std::vector<std::uint64_t>> dropped;
    for (std::size_t i = 0; i < places.size(); ++i) {
        const PicturePlace& place = places[i];
        if (const auto& outcome = prepared.outcomes[i]) {
            // Throws if the outcome names a position beyond the prepared pictures.
            const StoredPicture& picture = stored.at(*outcome);
            // The document refers to the picture with the folder in front, while the map of images
            // has the key alone.
            place.image().path = "BinData/" + picture.key;
            place.image().format = picture.format;
            fit_image(place.image(), picture.size, place.room);
            result.assets.push_back({AssetRecord::Embedded, place.occurrence, picture.key, picture.format});
        } else {
            const bool is_remote = outcome.error() == AssetDropReason::RemoteUrl;
            result.assets.push_back({.kind = is_remote ? AssetRecord::Remote : AssetRecord::Dropped,
                                     .occurrence = place.occurrence,
                                     .reason = outcome.error()});
            // The walk goes through the runs of a paragraph in order, so these positions are
            // ascending, as the binary search needs.
            dropped[place.paragraph].push_back(place.occurrence.run);
        }
    }
    // Only now, when no place is used any more: a caption of two runs in place of one picture
    // would move a later picture from run 3 to run 4.
    for (const auto& [paragraph, runs] : dropped) leave_alternative_texts(*paragraph, runs);
    return result;
}

std::vector<ImageEmbedSkipped> md_derive_asset_warnings(const std::vector<AssetPlanEntry>& plan,
                                                        const std::vector<AssetRecord>& records) {
    if (plan.size() != records.size())
        throw MdError(MdError::AssetCountMismatch, {std::to_string(plan.size()), std::to_string(records.size())});
    std::vector<ImageEmbedSkipped> warnings;
    // Records are matched to the plan by position. A target that was dropped in two places gives
    // two warnings.
    for (std::size_t i = 0; i < plan.size(); ++i)
        if (records[i].kind != AssetRecord::Embedded) warnings.push_back({plan[i].target, records[i].reason});
    return warnings;
}

}  // namespace quirebox
