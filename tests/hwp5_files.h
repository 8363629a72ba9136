// Small HWP 5.0 files, written down as the records that a test is about. The records' own descriptions lay them out.
#pragma once

#include <libdeflate.h>

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "foundation/text.h"
#include "hwp5/container/compound_file.h"
#include "hwp5/records/objects.h"
#include "hwp5/records/record.h"
#include "hwp5/records/styles.h"
#include "hwp5/records/text.h"

namespace quirebox::hwp5 {

// ---- Bytes

inline std::string utf16(std::u16string_view text) {
    // Copies the units as they lie in memory, two bytes each, so the result is little-endian only
    // on a little-endian host: u"ab" gives 61 00 62 00.
    return {reinterpret_cast<const char*>(text.data()), 2 * text.size()};
}

/// Texts are ASCII.
struct FieldWriter {
    std::string data;

    // The order of the branches matters: a std::string also has begin() and would lose its length
    // as a plain list. An empty optional writes nothing, and any other type is walked by fields(),
    // which calls back into this writer.
    template <class Value>
    void operator()(Value& value) {
        if constexpr (std::is_arithmetic_v<Value>) write_little_endian(value, data);
        else if constexpr (std::same_as<Value, std::string>) text(value, 0);
        else if constexpr (requires { value.begin(); }) list(value, 0);
        else if constexpr (requires { value.has_value(); }) value ? (*this)(*value) : void();
        else fields(*this, value);
    }
    // Writes the count of units in 16 bits, then the units: "ab" gives 02 00 61 00 62 00. Each
    // char is widened by itself, which is right for ASCII only.
    void text(const std::string& text, std::size_t) {
        write_little_endian(static_cast<std::uint16_t>(text.size()), data);
        data += utf16(std::u16string(text.begin(), text.end()));
    }
    void bytes(std::string_view bytes, std::size_t) { data += bytes; }
    void skip(std::size_t size) { data.append(size, '\0'); }
    // Writes no count in front, so a layout that needs one must hold it as a field of its own.
    void list(auto& values, std::size_t) {
        for (auto& value : values) (*this)(value);
    }
    void may_end() {}
    // Never reports an end, so a layout that asks before an optional part goes on to write it.
    bool has_more(std::size_t = 1) const { return true; }
};

// The type of each argument sets its width: 0U takes four bytes, '\1' one. The parameters are
// copies because the writer takes non-const references, and the fold writes them from left to
// right.
std::string bytes_of(auto... values) {
    FieldWriter writer;
    (writer(values), ...);
    return writer.data;
}

inline std::string deflated(std::string_view content, bool as_zlib = false) {
    const std::unique_ptr<libdeflate_compressor, decltype(&libdeflate_free_compressor)> codec(
        libdeflate_alloc_compressor(6), libdeflate_free_compressor);
    // The zlib bound serves both forms, as zlib wraps the same deflate data in a few more bytes;
    // the string is then cut to the size returned.
    std::string packed(libdeflate_zlib_compress_bound(codec.get(), content.size()), '\0');
    const auto compress = as_zlib ? libdeflate_zlib_compress : libdeflate_deflate_compress;
    packed.resize(compress(codec.get(), content.data(), content.size(), packed.data(), packed.size()));
    return packed;
}

// ---- Records

/// In the order of their stream.
struct Records {
    struct One {
        RecordKind kind;
        std::uint32_t level;
        std::string data;
    };
    std::vector<One> list;

    friend Records operator+(Records left, const Records& right) {
        left.list.insert(left.list.end(), right.list.begin(), right.list.end());
        return left;
    }

    // Each header packs the kind from bit 0, the level from bit 10 and the size from bit 20: level
    // 1 with 6 bytes gives 0x600400 | kind. A size field of 0xFFF announces a separate 32-bit
    // size, so data of exactly 4095 bytes needs that too.
    std::string stream() const {
        std::string bytes;
        for (const auto& [kind, level, data] : list) {
            const auto size = static_cast<std::uint32_t>(data.size());
            write_little_endian(static_cast<std::uint32_t>(kind) | level << 10 | std::min(size, 0xFFFU) << 20, bytes);
            if (size >= 0xFFF) write_little_endian(size, bytes);
            bytes += data;
        }
        return bytes;
    }
};

// Children move one level down each time a parent is put around them, so a record built at level 0
// stands at level 2 under its grandparent. Callers therefore never set levels themselves.
inline Records raw(RecordKind kind, std::string data, Records children = {}) {
    for (Records::One& child : children.list) ++child.level;
    return Records{{{kind, 0, std::move(data)}}} + children;
}
Records one(RecordKind kind, auto layout, Records children = {}) {
    return raw(kind, bytes_of(layout), std::move(children));
}

/// A control character with the seven units behind it.
inline std::u16string wide(char16_t code, std::string_view id = "") {
    // The low half of the id comes first, so its four bytes lie in the text as a little-endian
    // number. The code is repeated as the eighth unit.
    return {code, static_cast<char16_t>(id_of(id)), static_cast<char16_t>(id_of(id) >> 16), 0, 0, 0, 0, code};
}
inline const std::u16string anchor = wide(11);
// Both marks count in text positions: two units of text inside a field take 8 + 2 + 8 = 18 units.
inline std::u16string in_field(std::string_view id, const std::u16string& text) { return wide(3, id) + text + wide(4); }

// Adds the closing '\r' itself, so callers leave it out. The text record precedes the other
// children, all one level below the header.
inline Records paragraph(const std::u16string& text, const Records& children = {}) {
    return one(RecordKind::ParaHeader, record::ParaHeader{}, raw(RecordKind::ParaText, utf16(text + u'\r')) + children);
}
// The paragraphs follow the list header on its own level; they are not its children.
inline Records text_list(const Records& paragraphs) {
    return one(RecordKind::ListHeader, record::ListHeader{}) + paragraphs;
}
inline Records lines_from(std::initializer_list<std::uint32_t> positions) {
    std::string data;
    for (const std::uint32_t position : positions)
        data += bytes_of(record::ParaLineSeg{.textpos = position, .vertsize = 1000});
    return raw(RecordKind::ParaLineSeg, data);
}

Records control_header(std::string_view id, auto layout, Records children = {}) {
    return raw(RecordKind::CtrlHeader, bytes_of(id_of(id), layout), std::move(children));
}
inline Records named(std::string name) { return one(RecordKind::CtrlData, record::ControlName{std::move(name)}); }
inline Records field(std::string_view id, std::string command, Records children = {}) {
    return control_header(id, record::FieldHeader{std::move(command)}, std::move(children));
}

inline constexpr record::ObjectHeader in_line{.attribute = 1, .width = 1000, .height = 500};

inline Records cell(record::Hwp5Cell header, const Records& paragraphs) {
    return one(RecordKind::ListHeader, header) + paragraphs;
}
// A caption must stand before the Table record and the cells behind it: all three share one level,
// and a cell begins with a ListHeader just as a text list does.
inline Records table(const Records& cells, record::TableRecord body = {}, const Records& caption = {}) {
    return control_header("tbl ", in_line, caption + one(RecordKind::Table, body) + cells);
}
inline Records component(record::ShapeComponent shape, Records children) {
    // Guarantees at least one set of matrices, default-initialized, while sets given by the caller
    // stay as they are.
    if (shape.matrices.empty()) shape.matrices.resize(1);
    return one(RecordKind::ShapeComponent, shape, std::move(children));
}
inline Records drawing(std::string_view id, Records children, record::ObjectHeader header = in_line,
                       const Records& caption = {}) {
    return control_header("gso ", header, caption + component({.id = id_of(id)}, std::move(children)));
}
inline const Records rectangle = one(RecordKind::ShapeComponentRectangle, record::ShapeComponentRectangle{});
inline Records picture(std::uint16_t item) {
    return one(RecordKind::ShapeComponentPicture, record::ShapeComponentPicture{.picture = {.bin_item = item}});
}

inline const std::string chart_xml =
    "<chartSpace><chart><plotArea><barChart><ser><cat><pt/></cat></ser></barChart></plotArea></chart></chartSpace>";

// ---- Files

/// By their paths, such as "BodyText/Section0".
using Streams = std::map<std::string, std::string>;

/// The sectors of one size with their table, each chain in one piece.
struct Chains {
    static constexpr std::uint32_t end = 0xFFFFFFFE, none = 0xFFFFFFFF;
    std::size_t sector_size;
    // Entry n of the table, four bytes wide, belongs to sector n of the bytes, so both always
    // cover the same number of sectors.
    std::string bytes{}, table{};

    // Returns the first sector of the new chain. With 512-byte sectors, 1000 bytes added at sector
    // 3 take sectors 3 and 4: the table gains 4 and `end`, and the bytes are padded to 5 * 512.
    // Empty content takes no sector and gets `end`.
    std::uint32_t add(std::string_view content) {
        if (content.empty()) return end;
        const auto first = static_cast<std::uint32_t>(table.size() / 4);
        const auto behind = static_cast<std::uint32_t>(first + (content.size() + sector_size - 1) / sector_size);
        for (std::uint32_t next = first + 1; next <= behind; ++next) table += bytes_of(next == behind ? end : next);
        bytes.append(content).resize(behind * sector_size);
        return first;
    }
};

/// The directory comes first, so that entry n stands at 512 + 128 n; then the streams; the table comes last.
inline std::string compound_file(const Streams& streams) {
    struct Entry {
        std::string name;
        std::uint8_t type;
        std::uint32_t right = Chains::none, child = Chains::none, first = Chains::end;
        std::string_view content{};
    };
    std::vector<Entry> entries{{"Root Entry", 5}};
    std::map<std::string, std::uint32_t> storages{{"", 0}};
    const auto add = [&](std::uint32_t storage, Entry entry) {
        // The new entry becomes the child of its storage and points right to the previous child,
        // so the entries of a storage form a list with the newest first. Entries are named by
        // index because push_back may move them.
        entry.right = std::exchange(entries[storage].child, static_cast<std::uint32_t>(entries.size()));
        entries.push_back(entry);
        return entries[storage].child;
    };
    for (const auto& [path, content] : streams) {
        // Without a slash, find() gives npos and adding 1 wraps to 0, so the whole path is the
        // name and the storage is "", the root. "BodyText/Section0" gives 9, hence storage
        // "BodyText" and name "Section0".
        const std::size_t name = path.find('/') + 1;
        const std::string storage = path.substr(0, std::max<std::size_t>(name, 1) - 1);
        if (!storages.contains(storage)) storages[storage] = add(0, {storage, 1});
        add(storages[storage], {.name = path.substr(name), .type = 2, .content = content});
    }

    Chains large{512}, small{64};
    // Reserves the directory as zeros at sector 0; its entries can be filled in only once the
    // first sector of each stream is known.
    large.add(std::string(128 * entries.size(), '\0'));
    // Streams below 4096 bytes, the limit also given in the header, go to the 64-byte sectors.
    // Those sectors together then become the content of the root entry, so this loop has to finish
    // first.
    for (Entry& entry : entries) entry.first = (entry.content.size() < 4096 ? small : large).add(entry.content);
    entries[0].content = small.bytes;
    entries[0].first = large.add(small.bytes);
    const std::uint32_t small_table = large.add(small.table);
    for (std::size_t i = 0; i < entries.size(); ++i) {
        const Entry& entry = entries[i];
        std::string bytes = utf16(std::u16string(entry.name.begin(), entry.name.end()));
        bytes.resize(64);
        // Together with the 64 bytes of the name this makes 128. The name length counts bytes
        // including the closing zero: "FileHeader" gives 22.
        bytes += bytes_of(static_cast<std::uint16_t>(2 * entry.name.size() + 2), entry.type, '\1', Chains::none,
                          entry.right, entry.child, std::array<char, 36>{}, entry.first, entry.content.size());
        large.bytes.replace(128 * i, 128, bytes);
    }

    // The header lists 109 sectors of the table, and each further sector of that list 127.
    std::string list;
    // The table lies right behind the data, so its first sector has this number. After the loop,
    // `next` is the sector behind the table.
    auto next = static_cast<std::uint32_t>(large.bytes.size() / 512);
    const auto table_sectors = static_cast<std::uint32_t>((large.table.size() + 511) / 512);
    for (std::uint32_t i = 0; i < table_sectors; ++i) list += bytes_of(next++);
    large.table.resize(512 * table_sectors, '\xFF');
    // Rounds up to 436 bytes plus whole pieces of 508: 109 numbers stay at 436, while 110 numbers
    // (440 bytes) give 944.
    list.resize(436 + (list.size() + 71) / 508 * 508, '\xFF');
    std::string file(CompoundFile::signature);
    file += bytes_of(std::array<char, 16>{}, std::array<std::uint16_t, 10>{62, 3, 0xFFFE, 9, 6}, table_sectors, 0U, 0U,
                     4096U, small_table, 1U, next, 0U);
    // The fields before this fill 76 bytes, so with the 436 of the list the header takes 512 and
    // sector n begins at 512 * (n + 1).
    file += list.substr(0, 436) + large.bytes + large.table;
    for (std::size_t place = 436; place < list.size(); place += 508) file += list.substr(place, 508) + bytes_of(++next);
    return file;
}

inline std::string file_header(std::uint32_t flags = 0, std::uint32_t version = 0x05010000) {
    std::string bytes = "HWP Document File";
    bytes.resize(32);
    // 32 bytes of padded signature, 4 of version, 4 of flags and 216 zeros make 256. The version
    // comes first in the file, though it is the second parameter.
    return bytes + bytes_of(version, flags, std::array<char, 216>{});
}

/// A file of one section, not compressed. `streams` come in addition, or in place of the usual ones.
inline std::string hwp5_file(const Records& body, const Records& doc_info = {}, Streams streams = {}) {
    // insert() leaves existing keys alone, which is what lets a caller's stream win over the usual
    // one.
    streams.insert(
        {{"FileHeader", file_header()}, {"DocInfo", doc_info.stream()}, {"BodyText/Section0", body.stream()}});
    return compound_file(streams);
}

}  // namespace quirebox::hwp5
