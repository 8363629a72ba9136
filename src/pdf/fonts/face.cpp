#include "pdf/fonts/face.h"

#include <cairo-ft.h>
#include <hb-ot.h>

#include <cstdlib>
#include <span>

#include FT_MODULE_H
#include FT_MULTIPLE_MASTERS_H

namespace quirebox::pdf {
namespace {

constexpr int units_per_em = 1 << 14;

/// FreeType's side of a face. Cairo may keep fonts after the call and drop them on another thread, so this belongs to
/// Cairo's face. The bytes of the file do not: they are read through a stream, and go with the call.
class Outlines {
public:
    explicit Outlines(const std::shared_ptr<const std::string>& file) : file_(file) {
        stream_.size = file->size();
        stream_.descriptor.pointer = this;
        stream_.read = read;
        // FT_Init_FreeType would read settings from the environment.
        if (FT_New_Library(&memory_, &library_) != 0) throw std::bad_alloc();
        FT_Add_Default_Modules(library_);
    }
    Outlines(const Outlines&) = delete;
    ~Outlines() { FT_Done_Library(library_); }

    FT_Face open(unsigned index, std::optional<int> weight) {
        const FT_Open_Args source{.flags = FT_OPEN_STREAM, .stream = &stream_};
        FT_Face face = nullptr;
        if (FT_Open_Face(library_, &source, index, &face) != 0) return nullptr;
        if (weight) set_weight(face, *weight);
        return face;
    }

private:
    /// Variations that are given to Cairo as options do not reach the font in a PDF.
    void set_weight(FT_Face face, int weight) const {
        FT_MM_Var* variation = nullptr;
        if (FT_Get_MM_Var(face, &variation) != 0) return;
        std::vector<FT_Fixed> values;
        for (const FT_Var_Axis& axis : std::span(variation->axis, variation->num_axis))
            values.push_back(axis.tag == HB_OT_TAG_VAR_AXIS_WEIGHT ? weight << 16 : axis.def);
        FT_Set_Var_Design_Coordinates(face, variation->num_axis, values.data());
        FT_Done_MM_Var(library_, variation);
    }

    /// Without a count it is a seek, for which 0 says that it succeeded.
    static unsigned long read(FT_Stream stream, unsigned long offset, unsigned char* bytes, unsigned long count) {
        const auto file = static_cast<Outlines*>(stream->descriptor.pointer)->file_.lock();
        if (!file || offset > file->size()) return count == 0;
        return file->copy(reinterpret_cast<char*>(bytes), count, offset);
    }

    std::weak_ptr<const std::string> file_;
    FT_MemoryRec_ memory_{
        .alloc = [](FT_Memory, long size) { return std::malloc(size); },
        .free = [](FT_Memory, void* block) { std::free(block); },
        .realloc = [](FT_Memory, long, long size, void* block) { return std::realloc(block, size); },
    };
    FT_StreamRec stream_{};
    FT_Library library_ = nullptr;
};

}  // namespace

std::unique_ptr<Face> Face::open(std::shared_ptr<const std::string> file, const FontEntry& entry,
                                 const FaceStyle& style) {
    static constexpr cairo_user_data_key_t key{};
    auto outlines = std::make_unique<Outlines>(file);
    const FT_Face opened = outlines->open(entry.index, style.weight);
    if (!opened) return {};
    // Cairo then leaves the tables alone, and makes a font of the outlines that FreeType gives it.
    if (!is_intact(entry, *file)) opened->face_flags &= ~FT_FACE_FLAG_SFNT;

    auto face = std::make_unique<Face>();
    face->outlines_.reset(cairo_ft_font_face_create_for_ft_face(opened, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP));
    const auto release = [](void* owned) { delete static_cast<Outlines*>(owned); };
    if (cairo_font_face_set_user_data(face->outlines_.get(), &key, outlines.get(), release)) throw std::bad_alloc();
    outlines.release();
    if (style.emboldened) cairo_ft_font_face_set_synthesize(face->outlines_.get(), CAIRO_FT_SYNTHESIZE_BOLD);
    face->added_width_ = style.emboldened ? 1.0 / 24 : 0;
    face->slant_ = style.slanted ? 0.2 : 0;  // the italic that Cairo makes leans to the left in a PDF
    cairo_font_options_set_hint_metrics(face->options_.get(), CAIRO_HINT_METRICS_OFF);
    cairo_font_options_set_hint_style(face->options_.get(), CAIRO_HINT_STYLE_NONE);

    const Handle<hb_blob_t, hb_blob_destroy> bytes(
        hb_blob_create(file->data(), static_cast<unsigned>(file->size()), HB_MEMORY_MODE_READONLY, {}, {}));
    const Handle<hb_face_t, hb_face_destroy> tables(hb_face_create(bytes.get(), entry.index));
    face->file_ = std::move(file);
    face->shaper_.reset(hb_font_create(tables.get()));
    hb_font_set_scale(face->shaper_.get(), units_per_em, units_per_em);
    if (style.weight) {
        const hb_variation_t weight{HB_OT_TAG_VAR_AXIS_WEIGHT, static_cast<float>(*style.weight)};
        hb_font_set_variations(face->shaper_.get(), &weight, 1);
    }
    return face;
}

void Face::prepare_libraries() {
    constexpr std::string_view least_font =
        "STARTFONT 2.1\nFONT a\nSIZE 1 75 75\nFONTBOUNDINGBOX 1 1 0 0\nCHARS 1\n"
        "STARTCHAR a\nENCODING 97\nDWIDTH 1 0\nBBX 1 1 0 0\nBITMAP\n80\nENDCHAR\nENDFONT\n";
    if (const auto face = open(std::make_shared<const std::string>(least_font), {}, {})) face->shape("a", false);
}

std::unique_lock<std::mutex> Face::lock_cache() {
    static std::mutex cache;
    return std::unique_lock(cache);
}

/// It has no function for that, so as many empty fonts take their places.
void Face::empty_cache() {
    constexpr int cache_size = 256;
    const auto lock = lock_cache();
    const Handle<cairo_font_face_t, cairo_font_face_destroy> empty(cairo_user_font_face_create());
    const Handle<cairo_font_options_t, cairo_font_options_destroy> options(cairo_font_options_create());
    for (cairo_matrix_t size{1, 0, 0, 1}; size.xx <= cache_size; ++size.xx)
        cairo_scaled_font_destroy(cairo_scaled_font_create(empty.get(), &size, &size, options.get()));
}

std::vector<ShapedGlyph> Face::shape(std::string_view text, bool kerning) const {
    // The word processor sets letter by letter.
    const hb_feature_t features[] = {
        {HB_TAG('k', 'e', 'r', 'n'), kerning, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END},
        {HB_TAG('l', 'i', 'g', 'a'), false, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END},
    };
    hb_buffer_t* buffer = buffer_.get();
    hb_buffer_clear_contents(buffer);
    hb_buffer_add_utf8(buffer, text.data(), static_cast<int>(text.size()), 0, -1);
    hb_buffer_set_language(buffer, hb_language_from_string("ko", -1));  // else the locale is asked
    hb_buffer_set_direction(buffer, HB_DIRECTION_LTR);
    hb_buffer_guess_segment_properties(buffer);
    hb_shape(shaper_.get(), buffer, features, std::size(features));
    if (!hb_buffer_allocation_successful(buffer)) throw std::bad_alloc();

    unsigned count = 0;
    const hb_glyph_position_t* place = hb_buffer_get_glyph_positions(buffer, &count);
    std::vector<ShapedGlyph> glyphs;
    glyphs.reserve(count);
    for (const hb_glyph_info_t& glyph : std::span(hb_buffer_get_glyph_infos(buffer, nullptr), count)) {
        const Point offset{1.0 * place->x_offset, -1.0 * place->y_offset};
        glyphs.push_back(
            {glyph.codepoint, glyph.cluster, 1.0 * place->x_advance / units_per_em, offset * (1.0 / units_per_em)});
        ++place;
    }
    return glyphs;
}

double Face::advance(std::uint32_t glyph) const {
    return added_width_ + 1.0 * hb_font_get_glyph_h_advance(shaper_.get(), glyph) / units_per_em;
}

void Face::select(cairo_t* cairo, Point em) const {
    const cairo_matrix_t size{em.x, 0, -slant_ * em.y, em.y, 0, 0};
    cairo_set_font_matrix(cairo, &size);
    if (cairo_get_font_face(cairo) == outlines_.get()) return;
    cairo_set_font_face(cairo, outlines_.get());
    cairo_set_font_options(cairo, options_.get());
}

}  // namespace quirebox::pdf
