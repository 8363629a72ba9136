/*
 * Finds fonts in folders and describes them from a few small tables, without loading outlines.
 * find_fonts walks the folders with a stack. For a font file that is new to it, the table
 * directory of each font is read, and describe_font fills a FontEntry from it or drops the font.
 * Repertoire later reopens the file for its character map alone, and is_intact checks the bytes of
 * the file against checksums kept from the directory.
 */
#include "pdf/fonts/catalog.h"

#include <hb-ot.h>

#include <algorithm>
#include <bit>
#include <cstring>
#include <set>

#include "foundation/file.h"
#include "foundation/text.h"
#include "pdf/faults.h"

namespace quirebox::pdf {
namespace {

namespace fs = std::filesystem;
using Tables = Handle<hb_face_t, hb_face_destroy>;

constexpr std::uint32_t most_in_collection = 64;
constexpr std::uint32_t table_size_limit = 4 << 20;  // of those that describe a font
constexpr unsigned most_names = 256;

/// The big-endian number of `size` bytes; 0 behind the end.
std::uint32_t number_at(std::string_view bytes, std::size_t offset, std::size_t size) {
    std::uint32_t number = 0;
    if (offset + size <= bytes.size())
        for (const char byte : bytes.substr(offset, size)) number = number << 8 | static_cast<std::uint8_t>(byte);
    return number;
}

/// One font of a file, whose tables are read when they are asked for.
class TableDirectory {
public:
    TableDirectory(const File& file, unsigned index) : file_(file) {
        // In a collection, the start of font `index` stands at byte 12 + 4 * index, so font 2 has
        // it at byte 20. If none can be read, 0 leads back to "ttcf", which is no signature below,
        // and the font has no tables.
        const std::uint32_t start = read(0, 4) == "ttcf" ? number_at(read(12 + 4 * index, 4), 0, 4) : 0;
        const std::string head = read(start, 12);
        if (head.starts_with(std::string_view("\0\1\0\0", 4)) || head.starts_with("OTTO") || head.starts_with("true"))
            records_ = read(start + std::uint64_t{12}, record_size * number_at(head, 4, 2));
    }

    /// Empty when there is none, like its content.
    FontTable find(std::string_view tag) const {
        for (std::string_view rest = records_; !rest.empty(); rest.remove_prefix(record_size))
            if (rest.starts_with(tag)) return {number_at(rest, 4, 4), number_at(rest, 8, 4), number_at(rest, 12, 4)};
        return {};
    }
    /// Whether the font has this table, and the file all of it.
    bool has(std::string_view tag) const {
        const FontTable found = find(tag);
        // Summed in 64 bits: an offset of 0xFFFFFFF0 with a size of 0x20 would wrap to 0x10 in 32
        // bits and seem to fit.
        return found.size > 0 && std::uint64_t{found.offset} + found.size <= file_.size();
    }
    std::string table(std::string_view tag) const {
        const FontTable found = find(tag);
        return read(found.offset, found.size);
    }
    /// For HarfBuzz to make sense of.
    Tables tables(std::initializer_list<const char*> tags) const {
        Tables face(hb_face_builder_create());
        for (const char* tag : tags) {
            const std::string bytes = table(tag);
            // The blob copies the bytes, since they end with this turn of the loop while the face
            // lives on.
            const Handle<hb_blob_t, hb_blob_destroy> blob(
                hb_blob_create(bytes.data(), static_cast<unsigned>(bytes.size()), HB_MEMORY_MODE_DUPLICATE, {}, {}));
            hb_face_builder_add_table(face.get(), hb_tag_from_string(tag, 4), blob.get());
        }
        return face;
    }

private:
    static constexpr std::size_t record_size = 16;

    std::string read(std::uint64_t offset, std::uint64_t size) const {
        // The size comes from the file itself. The limit of 4 MiB keeps a false one from claiming
        // memory, and a larger table counts as empty.
        return size > table_size_limit ? "" : file_.read(offset, size).value_or("");
    }

    const File& file_;
    std::string records_;
};

void read_names(hb_face_t* face, FontEntry& entry) {
    unsigned count = 0;
    const hb_ot_name_entry_t* names = hb_ot_name_list_names(face, &count);
    for (const hb_ot_name_entry_t& name : std::span(names, std::min(count, most_names))) {
        const hb_ot_name_id_t id = name.name_id;
        if (id != HB_OT_NAME_ID_FONT_FAMILY && id != HB_OT_NAME_ID_FULL_NAME && id != HB_OT_NAME_ID_POSTSCRIPT_NAME &&
            id != HB_OT_NAME_ID_TYPOGRAPHIC_FAMILY)
            continue;
        char text[128];
        // Goes in as the room, closing zero included, and comes out as the length written, so a
        // name is cut at 127 bytes.
        unsigned size = sizeof text;
        hb_ot_name_get_utf8(face, id, name.language, &size, text);
        if (entry.title.empty() || id == HB_OT_NAME_ID_FULL_NAME) entry.title.assign(text, size);
        std::string plain = plain_font_name({text, size});
        if (!std::ranges::count(entry.names, plain)) entry.names.push_back(std::move(plain));
    }
}

void read_style(const TableDirectory& font, FontEntry& entry) {
    const std::string head = font.table("head"), metrics = font.table("OS/2");
    const std::uint32_t style = number_at(head, 44, 2), rights = number_at(metrics, 8, 2);
    entry.checksum = number_at(head, 8, 4);
    // Missing or short tables give 0 here, and the defaults of FontEntry, weight 400 and width 5,
    // then stay.
    if (const auto weight = number_at(metrics, 4, 2)) entry.weight = static_cast<int>(weight);
    if (const auto width = number_at(metrics, 6, 2)) entry.width = static_cast<int>(width);
    if (style & 1) entry.weight = std::max(entry.weight, 700);
    entry.is_italic = (style & 2) || (number_at(metrics, 62, 2) & 1);
    // Of several rights the widest counts. The other two bits forbid what we do: subsets, and outlines.
    entry.may_be_embedded = (rights & 0xE) != 2 && !(rights & 0x300);
    // Bit 56 of the Unicode ranges stands for Hangul syllables. These four bytes hold bits 32 to
    // 63, so it is bit 24 here.
    entry.has_hangul = number_at(metrics, 46, 4) & 1 << (56 - 32);
    entry.is_serif = std::ranges::any_of(entry.names, names_serif_font);
}

std::optional<FontEntry> describe_font(const File& file, const fs::path& path, unsigned index) {
    const TableDirectory font(file, index);
    if (!font.has("cmap") || !font.has("hmtx") || !(font.has("glyf") || font.has("CFF ") || font.has("CFF2")))
        return {};
    FontEntry entry{path, index};
    const Tables face = font.tables({"name", "fvar"});
    read_names(face.get(), entry);
    // Must come after read_names, since the serif flag is judged by the names.
    read_style(font, entry);
    // A font without "CFF " gets a size and checksum of 0 there, which is_intact accepts, as the
    // sum of nothing is 0.
    entry.delicate_tables = {font.find("CFF "), font.find("cmap")};
    if (hb_ot_var_axis_info_t axis; hb_ot_var_find_axis_info(face.get(), HB_OT_TAG_VAR_AXIS_WEIGHT, &axis))
        entry.weights = {axis.min_value, axis.max_value};
    if (entry.names.empty()) return {};
    return entry;
}

/// Visits each file and folder once, by however many names and links it can be reached.
struct FontSearch {
    std::vector<FontEntry> fonts;
    std::set<FileIdentity> files;
    std::set<fs::path> folders;

    void add_file(const fs::path& path) {
        static constexpr std::string_view extensions[] = {".ttf", ".otf", ".ttc", ".otc"};
        if (!std::ranges::count(extensions, lower_case(path.extension().native()))) return;
        const auto file = File::open(path);
        if (!file || file->size() > font_size_limit || !files.insert(file->identity()).second) return;
        const std::string head = file->read(0, 12).value_or("");
        const std::uint32_t count = head.starts_with("ttcf") ? number_at(head, 8, 4) : 1;
        for (unsigned index = 0; index < std::min(count, most_in_collection); ++index)
            if (auto entry = describe_font(*file, path, index)) fonts.push_back(std::move(*entry));
    }

    /// Puts what the folder holds on a stack, the first path on top. Says whether it could be read.
    bool list(const fs::path& folder, std::vector<fs::path>& stack) {
        std::error_code fault;
        const fs::path real = fs::canonical(folder, fault);
        // A folder seen before counts as read and adds nothing, which also ends circles of links.
        if (fault || folders.contains(real)) return !fault;
        const auto before = std::ssize(stack);
        for (fs::directory_iterator entry(folder, fault); !fault && entry != end(entry); entry.increment(fault))
            stack.push_back(entry->path());
        // Only the new part is sorted, and backwards, since the stack is taken from its end: [z]
        // and a folder with a and b give [z, b, a], and a is next.
        std::sort(stack.begin() + before, stack.end(), std::greater());
        if (!fault) folders.insert(real);
        return !fault;
    }

    void add_folder(const FontFolder& folder) {
        std::vector<fs::path> stack;
        // Only the given folder itself can throw here; for subfolders the result of `list` is
        // ignored below.
        if (!list(folder.path, stack) && folder.must_exist)
            throw RenderError(RenderFault::FONT_IO, named(folder.path.native()));
        while (!stack.empty()) {
            const fs::path path = std::move(stack.back());
            stack.pop_back();
            if (std::error_code ignored; fs::is_directory(path, ignored)) list(path, stack);
            else add_file(path);
        }
    }
};

}  // namespace

bool is_intact(const FontEntry& entry, std::string_view file) {
    return std::ranges::all_of(entry.delicate_tables, [&](const FontTable& table) {
        const std::string_view bytes = file.substr(std::min<std::size_t>(table.offset, file.size()), table.size);
        std::uint32_t sum = 0;
        for (std::size_t at = 0; at < bytes.size(); at += sizeof sum) {
            // A word is big-endian in the file, so the swap after loading fits a little-endian
            // machine. One to three bytes at the end are filled up with zeros: 00 00 00 01 80 sums
            // to 0x80000001.
            std::uint32_t word = 0;
            if (bytes.size() - at >= sizeof word) std::memcpy(&word, &bytes[at], sizeof word);
            else std::memcpy(&word, &bytes[at], bytes.size() - at);
            sum += std::byteswap(word);
        }
        return sum == table.checksum;
    });
}

std::string plain_font_name(std::string_view name) {
    std::string plain = lower_case(name);
    // Stored names and sought names both pass through here, so a change must suit both. "Times New
    // Roman" becomes "timesnewroman"; hyphens stay.
    std::erase(plain, ' ');
    return plain;
}

bool names_serif_font(std::string_view name) {
    static constexpr std::string_view words[] = {"바탕",     "명조",  "궁서",  "batang",
                                                 "myeongjo", "gungs", "serif", "times"};
    // "sans" is a veto, since "mssansserif" contains "serif" too.
    return !name.contains("sans") && std::ranges::any_of(words, [&](auto word) { return name.contains(word); });
}

std::vector<FontEntry> find_fonts(const std::vector<FontFolder>& folders) {
    FontSearch search;
    for (const FontFolder& folder : folders) search.add_folder(folder);
    return std::move(search.fonts);
}

// Until a file is opened the font is HarfBuzz's empty one. If opening fails, `has` finds no
// character instead of meeting a null.
Repertoire::Repertoire(const FontEntry& entry) : font_(hb_font_get_empty()) {
    if (const auto file = File::open(entry.path))
        font_.reset(hb_font_create(TableDirectory(*file, entry.index).tables({"cmap"}).get()));
}

bool Repertoire::has(char32_t character) const {
    hb_codepoint_t glyph = 0;
    return hb_font_get_nominal_glyph(font_.get(), character, &glyph);
}

}  // namespace quirebox::pdf
