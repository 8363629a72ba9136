#include "pdf/pictures/jpeg.h"

#include <algorithm>
#include <csetjmp>
#include <cstdio>
#include <vector>

// They need the declarations of <cstdio>.
#include <jerror.h>
#include <jpeglib.h>

namespace quirebox::pdf {
namespace {

constexpr int most_scans = 100;  // each goes over all pixels, and takes a few bytes to ask for
/// For each block of 8 by 8 samples that a scan goes over, and for each that is kept from scan to scan.
constexpr Work for_block = 100, for_arithmetic_block = 5000, for_kept_block = 400;

/// One grey pixel.
constexpr char least_file[] =
    "\xFF\xD8\xFF\xDB\0\x43\0@@@@@@@@@@@@@@@@@@@@@@@@@@@@@@@@@@@@@@@@@@@@@@@@@@@@@@@@@@@@@@@@"
    "\xFF\xC0\0\x0B\x08\0\1\0\1\1\1\x11\0\xFF\xDA\0\x08\1\1\0\0\x3F\0\x2B\xFF\xD9";

/// libjpeg gives the four inks of Adobe's files inverted.
std::uint32_t from_inks(std::uint32_t inks) {
    const auto part = [&](int shift) { return (inks >> shift & 255) * (inks >> 24) / 255; };
    return pixel(part(0), part(8), part(16));
}

}  // namespace

struct JpegReader::Decoder {
    jpeg_decompress_struct jpeg{};
    jpeg_error_mgr errors{};
    jpeg_progress_mgr progress{};
    std::jmp_buf failure{};
    // Of the file at hand.
    Budget* budget = nullptr;
    int paid_scans = 0;

    Decoder() {
        jpeg.err = jpeg_std_error(&errors);
        jpeg.client_data = this;
        errors.error_exit = give_up;
        errors.emit_message = [](j_common_ptr common, int level) {
            static constexpr int harmless[] = {JWRN_EXTRANEOUS_DATA, JWRN_JFIF_MAJOR, JWRN_ADOBE_XFORM,
                                               JWRN_NOT_SEQUENTIAL};
            if (level < 0 && !std::ranges::count(harmless, common->err->msg_code)) give_up(common);
        };
        progress.progress_monitor = [](j_common_ptr common) {
            if (!static_cast<Decoder*>(common->client_data)->may_go_on()) give_up(common);
        };
        if (!attempt([&] { jpeg_create_decompress(&jpeg); })) throw std::bad_alloc();
        jpeg.progress = &progress;
    }
    ~Decoder() { jpeg_destroy_decompress(&jpeg); }

    [[noreturn]] static void give_up(j_common_ptr common) {
        std::longjmp(static_cast<Decoder*>(common->client_data)->failure, 1);
    }
    bool may_go_on() {
        if (std::exchange(paid_scans, jpeg.input_scan_number) == jpeg.input_scan_number) return true;
        const double blocks = 1.0 * jpeg.MCUs_per_row * jpeg.MCU_rows_in_scan * jpeg.blocks_in_MCU;
        return paid_scans <= most_scans &&
               budget->afford(blocks * (jpeg.arith_code ? for_arithmetic_block : for_block));
    }
    /// Whether the work came to its end. It may own nothing, since libjpeg leaves it with a jump.
    bool attempt(const auto& work) {
        if (setjmp(failure)) return false;
        work();
        return true;
    }

    /// Whether the file has a sound header, and a size that a picture may have and that can be afforded.
    bool begin(std::string_view file, Budget& account) {
        budget = &account;
        paid_scans = 0;
        const bool has_header = attempt([&] {
            jpeg_abort_decompress(&jpeg);
            jpeg_mem_src(&jpeg, reinterpret_cast<const unsigned char*>(file.data()), file.size());
            jpeg_read_header(&jpeg, true);
        });

        jpeg.out_color_space = has_inks() ? JCS_CMYK : JCS_EXT_BGRA;
        return has_header && Picture::may_have(jpeg.image_width, jpeg.image_height) &&
               budget->afford(for_kept_block * count_kept_blocks());
    }
    /// Also of the colours that no scan has.
    double count_kept_blocks() {
        double count = 0;
        if (jpeg_has_multiple_scans(&jpeg))
            for (const jpeg_component_info& color : std::span(jpeg.comp_info, jpeg.num_components))
                count += 1.0 * color.width_in_blocks * color.height_in_blocks;
        return count;
    }
    bool has_inks() const { return jpeg.num_components == 4; }

    /// Each row begins `stride` pixels behind the one before.
    bool decode(std::uint32_t* pixels, std::size_t stride) {
        return attempt([&] {
            for (jpeg_start_decompress(&jpeg); jpeg.output_scanline < jpeg.output_height;) {
                auto* row = reinterpret_cast<JSAMPLE*>(pixels + jpeg.output_scanline * stride);
                jpeg_read_scanlines(&jpeg, &row, 1);
            }
            jpeg_abort_decompress(&jpeg);
        });
    }
};

JpegReader::JpegReader() : decoder_(std::make_unique<Decoder>()) {
    // The first picture of each thread looks up which instructions of the processor are allowed.
    const Faults faults({});
    Budget budget(0, faults);
    read_pixels({least_file, sizeof least_file - 1}, budget);
}

JpegReader::~JpegReader() = default;

std::optional<Picture> JpegReader::read_pixels(std::string_view file, Budget& budget) {
    if (!decoder_->begin(file, budget)) return {};
    auto picture = Picture::blank(decoder_->jpeg.image_width, decoder_->jpeg.image_height, false, budget);
    if (!picture || !decoder_->decode(picture->pixels().data(), picture->width())) return {};
    if (decoder_->has_inks()) std::ranges::transform(picture->pixels(), picture->pixels().begin(), from_inks);
    return picture;
}

std::optional<Picture> JpegReader::read(std::string_view file, Budget& budget) {
    if (!decoder_->begin(file, budget)) return {};
    jpeg_decompress_struct& jpeg = decoder_->jpeg;
    if (decoder_->has_inks() || jpeg.arith_code) return read_pixels(file, budget);
    const std::size_t header_size = file.size() - jpeg.src->bytes_in_buffer;
    jpeg.scale_denom = 8;  // all of the file is still read
    if (std::vector<std::uint32_t> row(jpeg.image_width); !decoder_->decode(row.data(), 0)) return {};
    return Picture::passing_on(file, header_size, static_cast<int>(jpeg.image_width),
                               static_cast<int>(jpeg.image_height));
}

}  // namespace quirebox::pdf
