/*
 * Turns BinData records into the pictures and charts that objects can show. The constructor takes
 * all pictures of known formats out of the container, inflates and measures them; OLE charts wait
 * until an object first asks for one, and the outcome, good or bad, is kept. Both are stored by
 * stream name, so records that name the same stream share one entry. Image lookups return pointers
 * into the stored map, through which callers mark what they show, and a last call moves out the
 * marked data. Growth by inflating is charged to the container's budget.
 */
#include "hwp5/projection/assets.h"

#include <utility>

#include "foundation/text.h"
#include "hwp5/container/compound_file.h"
#include "hwpx/reader/chart_part.h"
#include "zip/limits.h"

namespace quirebox::hwp5 {
namespace {

// The id becomes four upper-case hex digits, without the "0x" that hex_text puts first: id 26 with
// the extension "png" gives "BIN001A.png". The extension keeps its case, so it must match the
// stream's name exactly.
std::string storage_name(const record::BinData& data) {
    const std::string stem = "BIN" + upper_case(hex_text(data.id, 4).substr(2));
    return data.extension.empty() ? stem : stem + "." + data.extension;
}

bool is_compressed(const record::BinData& data, const Hwp5FileHeader& file) {
    enum BinDataCompression { Default, Compress };
    // Bits 4 and 5 choose: 0 follows the file header, 1 means compressed, and 2 or 3 mean stored
    // plain whatever the header says.
    const std::uint32_t compression = bits(data.properties, 4, 5);
    return compression == Default ? file.is_compressed : compression == Compress;
}

// None for other extensions, such as "ole". The constructor skips those records, which leaves
// their streams in the container for chart() to take later.
std::optional<ImageFormat> format_of(const record::BinData& data) {
    using enum ImageFormat;
    static constexpr std::pair<std::string_view, ImageFormat> formats[] = {
        {"png", Png}, {"jpg", Jpeg}, {"jpeg", Jpeg}, {"gif", Gif}, {"bmp", Bmp}, {"wmf", Wmf}, {"emf", Emf}};
    for (const auto& [extension, format] : formats)
        if (equal_but_for_case(data.extension, extension)) return format;
    return {};
}

/// By the content: the names of pictures often have the wrong ending.
PictureSize size_by_pixels(std::string_view picture) {
    const ImageFormat format = sniff_image_format(picture).value_or(ImageFormat::Unknown);
    return format == ImageFormat::Wmf || format == ImageFormat::Emf ? PictureSize{} : told_size(picture, format);
}

// ---- Charts. An OLE object is its size in four bytes, then a compound file.

constexpr std::size_t ole_prefix_size = 4;
// Assets::chart compares errors with this very text to tell an ordinary OLE object from a chart
// that failed, so it must be returned unchanged.
constexpr std::string_view not_a_chart = "ole_chart_no_ooxml_chart_contents_stream";

bool holds_compound_file(std::string_view object) {
    // Asks for room for the whole eight-byte signature, so 12 bytes in all, but compares its first
    // four bytes.
    return object.size() >= ole_prefix_size + 8 && object.substr(ole_prefix_size).starts_with("\xD0\xCF\x11\xE0");
}

std::unexpected<std::string> ole_chart_error(std::string_view kind, std::string_view detail) {
    return std::unexpected(filled("ole_chart_{}: {}", kind, detail));
}

std::expected<std::string, std::string> read_chart_xml(CompoundFile& file) try {
    const CompoundFile::Entry* stream = file.find("/OOXMLChartContents");
    // The name is compared again, so an entry found under another spelling counts as absent.
    if (!stream || stream->name != "OOXMLChartContents") return std::unexpected(std::string(not_a_chart));
    if (!stream->is_stream) return ole_chart_error("read_stream_failed", "the entry is a storage");
    std::string xml = file.read(*stream);
    if (xml.starts_with("\xEF\xBB\xBF")) xml.erase(0, 3);
    // Steps from character to character; a size of 0 marks a byte that begins no valid one. The
    // condition sets the size before the loop's step adds it. Offsets count from behind the byte
    // order mark.
    for (std::size_t place = 0, size; place < xml.size(); place += size)
        if (size = character_size(std::string_view(xml).substr(place)); size == 0)
            return ole_chart_error("xml_not_utf8", filled("invalid byte at offset {}", place));
    return xml;
} catch (const CompoundFileError& error) {
    return ole_chart_error("read_stream_failed", error.message);
}

// A category chart needs both series and categories, while series are enough for the other kind.
bool has_data(const chart_data::Category& data) { return !data.series.empty() && !data.categories.empty(); }
bool has_data(const chart_data::Xy& data) { return !data.series.empty(); }

/// A chart is passed on as it is, so it must be one with which a package can be read and is valid.
std::expected<control::EmbeddedChart, std::string> extract_ole_chart(std::string object, std::string_view path,
                                                                     Budget& budget, CopyRoom& room) try {
    // The content decides whether to inflate, not the record's compression bits: an object with
    // the signature in place is taken as it is.
    if (!holds_compound_file(object)) {
        std::optional<std::string> inflated = inflate_hwp5_stream(object);
        if (!inflated) return ole_chart_error("inflate_failed", damaged_deflate);
        budget.charge_growth(path, object, *inflated, 1);
        object = std::move(*inflated);
    }
    if (object.size() > ZipLimits().entry_bytes) return std::unexpected("ole_chart_too_large_for_a_package");
    // Runs after inflating and keeps substr in range below. An object of 4 to 11 bytes passes here
    // and is refused by the next test, with another reason.
    if (object.size() < ole_prefix_size) return std::unexpected("ole_chart_too_short_for_prefix");
    if (!holds_compound_file(object)) return ole_chart_error("inner_not_ole2", "missing D0CF11E0 magic");
    const std::string_view inner = std::string_view(object).substr(ole_prefix_size);
    // The file reads from a view into the object, which must stay unchanged until the bytes are
    // copied out.
    CompoundFile file(inner);
    auto xml = read_chart_xml(file);
    if (!xml) return std::unexpected(std::move(xml.error()));
    // The decoded chart serves this test alone; what is passed on is the XML text itself. An
    // HwpxError from decoding ends in the handler below.
    if (!std::visit([](const auto& data) { return has_data(data); }, decode_chart_part(*xml, room).data))
        return ole_chart_error("no_data", "it has no series or no categories");
    return control::EmbeddedChart{.chart_xml = std::move(*xml), .ole_bytes = {inner.begin(), inner.end()}};
} catch (const CompoundFileError& error) {
    return ole_chart_error("inner_not_ole2", error.message);
} catch (const HwpxError& error) {
    return ole_chart_error("xml_not_readable", error.message);
}

}  // namespace

Assets::Assets(const std::vector<record::BinData>& records, Hwp5Container& container)
    : records_(records), container_(container) {
    for (const record::BinData& record : records) {
        const std::optional<ImageFormat> format = format_of(record);
        if (!format) continue;
        // Extracting removes the stream from the container. A second record with the same name
        // finds nothing and is skipped, and its number still reaches the picture through the
        // shared name.
        auto stream = container.bin_data.extract(storage_name(record));
        if (stream.empty()) continue;
        const std::string& name = stream.key();
        if (is_compressed(record, container.file_header)) {
            std::optional<std::string> inflated = inflate_hwp5_stream(stream.mapped());
            if (!inflated) throw record_error(0, filled("BinData '{}' decompression failed", name));
            container.budget.charge_growth("/BinData/" + name, stream.mapped(), *inflated, 2);  // and in the package
            stream.mapped() = std::move(*inflated);
        }
        const PictureSize size = size_by_pixels(stream.mapped());
        images_[name] = {name, *format, std::move(stream.mapped()), size};
    }
}

const record::BinData* Assets::find(std::uint16_t number) const {
    // Numbers count from 1, so 0 must be refused before 1 is taken off. With three records, 1 to 3
    // are found.
    return number >= 1 && number <= records_.size() ? &records_[number - 1] : nullptr;
}

Hwp5ImageAsset* Assets::image(std::uint16_t number) {
    const record::BinData* record = find(number);
    const auto found = record ? images_.find(storage_name(*record)) : images_.end();
    return found == images_.end() ? nullptr : &found->second;
}

std::expected<control::EmbeddedChart, std::string> Assets::chart(std::uint16_t number) {
    const record::BinData* record = find(number);
    const std::string name = record && equal_but_for_case(record->extension, "ole") ? storage_name(*record) : "";
    // Only the first request finds the stream; later ones fall through to the kept result, so a
    // chart is decoded once and a failure is not tried again.
    if (auto stream = container_.bin_data.extract(name); !name.empty() && !stream.empty())
        charts_.emplace(
            name, extract_ole_chart(std::move(stream.mapped()), "/BinData/" + name, container_.budget, chart_room_));

    const auto found = charts_.find(name);
    if (found == charts_.end()) return std::unexpected(filled("ole_bin_data_unavailable binary_data_id={}", number));
    const auto& chart = found->second;
    if (chart) {  // any number of objects may show it, each with copies in the model, the writer and the package
        // Charged on each call, not just the first: 1,000 bytes of XML and 9,000 of OLE data cost
        // 40,000 every time.
        container_.budget.charge("/BinData/" + name, 4 * (chart->chart_xml.size() + chart->ole_bytes.size()));
        return chart;
    }
    if (chart.error() == not_a_chart) return std::unexpected(filled("ole_payload_not_chart binary_data_id={}", number));
    return std::unexpected(filled("ole_extract_failed binary_data_id={} detail={}", number, chart.error()));
}

// Call it once, after the last picture is projected, since it moves the data out of the stored
// images.
std::map<std::string, std::string> Assets::take_shown_images() {
    std::map<std::string, std::string> shown;
    for (auto& [name, image] : images_)
        if (image.is_shown) shown[name] = std::move(image.data);
    return shown;
}

}  // namespace quirebox::hwp5
