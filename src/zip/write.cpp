#include "zip/write.h"

#include <libdeflate.h>
#include <zip.h>

#include <algorithm>
#include <cstdint>
#include <cstring>
#include <deque>
#include <memory>
#include <utility>

#include "foundation/large_text.h"
#include "zip/error.h"

namespace quirebox {
namespace {

[[noreturn]] void fail(std::string reason) { throw ZipError(ZipError::UnwritableArchive, {std::move(reason)}); }

/// Deflated data as a source for libzip, which takes it as it is because the source states its method.
class DeflatedSource {
public:
    explicit DeflatedSource(std::string_view data)
        : size_(data.size()), checksum_(libdeflate_crc32(0, data.data(), data.size())) {
        constexpr int level = 6;
        const std::unique_ptr<libdeflate_compressor, decltype(&libdeflate_free_compressor)> codec(
            libdeflate_alloc_compressor(level), libdeflate_free_compressor);
        if (!codec) throw std::bad_alloc();
        const std::size_t room = libdeflate_deflate_compress_bound(codec.get(), data.size());
        reserve_large(bytes_, room);
        bytes_.resize_and_overwrite(room, [&](char* packed, std::size_t) {
            return libdeflate_deflate_compress(codec.get(), data.data(), data.size(), packed, room);
        });
    }

    static zip_int64_t serve(void* self, void* out, zip_uint64_t length, zip_source_cmd_t command) {
        return static_cast<DeflatedSource*>(self)->serve(out, length, command);
    }

private:
    zip_int64_t serve(void* out, zip_uint64_t length, zip_source_cmd_t command) {
        switch (command) {
            case ZIP_SOURCE_OPEN: position_ = 0; return 0;
            case ZIP_SOURCE_READ: {
                const std::size_t count = std::min<std::size_t>(length, bytes_.size() - position_);
                std::memcpy(out, bytes_.data() + position_, count);
                position_ += count;
                return static_cast<zip_int64_t>(count);
            }
            case ZIP_SOURCE_STAT: {
                auto& entry = *static_cast<zip_stat_t*>(out);
                zip_stat_init(&entry);
                entry.size = size_;
                entry.comp_size = bytes_.size();
                entry.crc = checksum_;
                entry.comp_method = ZIP_CM_DEFLATE;
                entry.encryption_method = ZIP_EM_NONE;
                entry.valid = ZIP_STAT_SIZE | ZIP_STAT_COMP_SIZE | ZIP_STAT_CRC | ZIP_STAT_COMP_METHOD |
                              ZIP_STAT_ENCRYPTION_METHOD;
                return sizeof entry;
            }
            case ZIP_SOURCE_SUPPORTS:
                return zip_source_make_command_bitmap(ZIP_SOURCE_OPEN, ZIP_SOURCE_READ, ZIP_SOURCE_CLOSE,
                                                      ZIP_SOURCE_STAT, ZIP_SOURCE_FREE, -1);
            default: return 0;
        }
    }

    std::string bytes_;
    std::size_t size_, position_ = 0;
    std::uint32_t checksum_;
};

class Writer {
public:
    Writer() : output_(nullptr, zip_source_free), archive_(nullptr, zip_discard) {
        zip_error_t error;
        zip_error_init(&error);
        output_.reset(zip_source_buffer_create(nullptr, 0, 0, &error));
        if (!output_) throw std::bad_alloc();
        archive_.reset(zip_open_from_source(output_.get(), ZIP_TRUNCATE, &error));
        if (!archive_) fail(zip_error_strerror(&error));
        zip_source_keep(output_.get());
    }

    void add(const std::string& name, std::string_view data, bool deflated) {
        if (deflated)
            add(name, zip_source_function(archive_.get(), DeflatedSource::serve, &deflated_.emplace_back(data)),
                ZIP_CM_DEFLATE);
        else add(name, zip_source_buffer(archive_.get(), data.data(), data.size(), 0), ZIP_CM_STORE);
    }

    void copy(zip_t* from, const zip_stat_t& entry) {
        add(entry.name, zip_source_zip(archive_.get(), from, entry.index, ZIP_FL_COMPRESSED, 0, -1), entry.comp_method);
    }

    /// libzip reads all sources only now.
    std::string finish() {
        // It has no archive without entries: an end record alone.
        if (zip_get_num_entries(archive_.get(), 0) == 0) return "PK\5\6" + std::string(18, '\0');
        if (zip_close(archive_.get()) != 0) fail(zip_strerror(archive_.get()));
        archive_.release();
        zip_stat_t whole;
        std::string bytes;
        if (zip_source_stat(output_.get(), &whole) != 0 || zip_source_open(output_.get()) != 0)
            fail(zip_error_strerror(zip_source_error(output_.get())));
        bytes.resize_and_overwrite(whole.size, [&](char* data, std::size_t) {
            return static_cast<std::size_t>(std::max<zip_int64_t>(0, zip_source_read(output_.get(), data, whole.size)));
        });
        zip_source_close(output_.get());
        if (bytes.size() != whole.size) fail("the archive cannot be read back");
        return bytes;
    }

private:
    void add(const std::string& name, zip_source_t* source, std::int32_t method) {
        const zip_int64_t place = source ? zip_file_add(archive_.get(), name.c_str(), source, ZIP_FL_ENC_UTF_8) : -1;
        if (place < 0) {
            zip_source_free(source);
            fail("entry '" + name + "': " + zip_strerror(archive_.get()));
        }
        constexpr std::uint32_t regular_file = 0100644u << 16;
        constexpr std::uint16_t first_of_january_1980 = 1 << 5 | 1;
        if (zip_set_file_compression(archive_.get(), place, method, 0) != 0 ||
            zip_file_set_dostime(archive_.get(), place, 0, first_of_january_1980, 0) != 0 ||
            zip_file_set_external_attributes(archive_.get(), place, 0, ZIP_OPSYS_UNIX, regular_file) != 0)
            fail("entry '" + name + "': " + zip_strerror(archive_.get()));
    }

    std::deque<DeflatedSource> deflated_;  // libzip keeps their addresses
    std::unique_ptr<zip_source_t, decltype(&zip_source_free)> output_;
    std::unique_ptr<zip_t, decltype(&zip_discard)> archive_;
};

}  // namespace

std::string write_archive(std::span<const NewEntry> entries) {
    Writer writer;
    for (const NewEntry& entry : entries) writer.add(entry.name, entry.data, entry.deflated);
    return writer.finish();
}

std::string replace_entries(const Archive& archive, const std::map<std::string, std::string>& contents) {
    for (const auto& [name, content] : contents)
        if (!archive.holds(name)) throw ZipError(ZipError::MissingEntry, {name});
    Writer writer;
    for (std::size_t i = 0; i < archive.names().size(); ++i) {
        zip_stat_t entry;
        if (zip_stat_index(archive.handle_.get(), i, 0, &entry) != 0) fail(zip_strerror(archive.handle_.get()));
        const auto content = contents.find(entry.name);
        if (content == contents.end()) writer.copy(archive.handle_.get(), entry);
        else writer.add(entry.name, content->second, entry.comp_method != ZIP_CM_STORE);
    }
    return writer.finish();
}

}  // namespace quirebox
