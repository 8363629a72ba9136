/*
 * Gets an arena its next chunk from the heap; what was left of the chunk before stays unused.
 */
#include "xml/arena.h"

#include <algorithm>
#include <new>

#include "foundation/large_text.h"

namespace quirebox {

void Arena::add_chunk(std::size_t size) {
    // Chunks grow with use: most parts are small, some need 100 MB.
    constexpr std::size_t huge_page = 2 << 20;
    // With 1 MB handed out so far, the next chunk has 1 MB too; past 4 MB, only a larger request
    // gets a larger chunk.
    size = std::max(size, std::clamp<std::size_t>(total_, 4096, 2 * huge_page));
    const std::size_t unit = size < huge_page ? alignment : huge_page;
    size = (size + unit - 1) / unit * unit;
    std::unique_ptr<std::byte, Free> chunk(static_cast<std::byte*>(std::aligned_alloc(unit, size)));
    if (!chunk) throw std::bad_alloc();
    use_huge_pages(chunk.get(), size);
    next_ = chunk.get();
    room_ = size;
    total_ += size;
    chunks_.push_back(std::move(chunk));
}

}  // namespace quirebox
