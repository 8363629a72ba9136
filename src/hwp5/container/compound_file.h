// Compound files (OLE2): a small file system of storages and streams, kept in chains of sectors.
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "foundation/message.h"

namespace quirebox::hwp5 {

struct CompoundFileError : Failure {
    using Failure::Failure;
};

class CompoundFile {
public:
    static constexpr std::string_view signature = "\xD0\xCF\x11\xE0\xA1\xB1\x1A\xE1";

    struct Entry {
        std::string name;
        bool is_stream = false;
        std::uint32_t index = 0, first_sector = 0;
        std::uint64_t size = 0;
    };

    /// The bytes must outlive this object. Throws CompoundFileError.
    explicit CompoundFile(std::string_view bytes);
    CompoundFile(const CompoundFile&) = delete;

    /// The entry at a path such as "/BodyText/Section0", in any case; null when there is none.
    const Entry* find(std::string_view path) const;
    /// The streams directly in a storage, in the order of their names; none when there is no such storage.
    std::vector<const Entry*> streams_in(std::string_view storage) const;

    /// No sector is handed out twice, so all streams together are no larger than the file, and each can be read once.
    /// Throws CompoundFileError.
    std::string read(const Entry& stream);

private:
    /// Sectors of one size, and the table that names the next of each.
    struct Sectors {
        std::string_view bytes;
        std::size_t size = 0;
        std::string table;
        std::vector<bool> taken;

        Sectors() = default;
        Sectors(std::string_view bytes, std::size_t size);
        std::string_view take(std::uint32_t sector);
        /// Without a length, up to the end of the chain.
        std::string take_chain(std::uint32_t sector, std::optional<std::uint64_t> length = {});
    };

    void read_sector_table(std::string_view header);
    void read_directory(std::string_view directory, bool has_long_sizes);

    Sectors large_, small_;
    std::string small_bytes_;
    /// By the index of their storage and their name in upper case.
    std::map<std::pair<std::uint32_t, std::string>, Entry> entries_;
};

}  // namespace quirebox::hwp5
