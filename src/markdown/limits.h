// How much Markdown may ask for. A few bytes of it can stand for many: a reference for a long address or a whole note,
// a short row for all the cells that it lacks.
#pragma once

#include <cstddef>
#include <cstdint>
#include <string_view>

namespace quirebox::md {

inline constexpr std::size_t max_depth = 128;    ///< of quotes, lists, marks and HTML elements in one another
inline constexpr std::size_t max_columns = 256;  ///< of a table that is not HTML
inline constexpr std::uint8_t deepest_list_level = 9;

/// Throws MdError for a text that is too large to be read.
void check_text_size(std::size_t size);

/// Throws MdError when there is more of something than its limit.
void check_limit(std::uint64_t count, std::uint64_t limit, std::string_view what);

/// Does so for a sum.
class Counter {
public:
    Counter(std::string_view what, std::uint64_t limit) : what_(what), limit_(limit) {}
    void add(std::uint64_t amount) { check_limit(count_ += amount, limit_, what_); }

private:
    std::string_view what_;
    std::uint64_t limit_, count_ = 0;
};

/// For one text.
struct Budget {
    Counter copied_bytes{"bytes in what references repeat and tables leave out", 64 * 1024 * 1024};
    Counter cells{"table cells", 1024 * 1024};
    Counter runs{"pieces of text", 2 * 1024 * 1024};  ///< a package has no room for many more
};

/// About what a run costs besides its text, a cell besides its runs, and an object such as a picture.
inline constexpr std::uint64_t run_bytes = 256, cell_bytes = 512, object_bytes = 2048;

}  // namespace quirebox::md
