/*
 * Moves a growing string into fresh memory that is marked for huge pages before its first byte is
 * written.
 */
#include "foundation/large_text.h"

#include <sys/mman.h>

#include <cstdint>
#include <utility>

namespace quirebox {

void use_huge_pages(void* memory, std::size_t size) {
    constexpr std::uintptr_t huge_page = 2 << 20;
    const auto address = reinterpret_cast<std::uintptr_t>(memory);
    // The start is rounded up and the end down, so that advice covers only whole 2 MiB pages
    // inside the memory.
    const std::uintptr_t begin = (address + huge_page - 1) / huge_page * huge_page;
    const std::uintptr_t end = (address + size) / huge_page * huge_page;
    if (begin < end) madvise(reinterpret_cast<void*>(begin), end - begin, MADV_HUGEPAGE);
}

void reserve_large(std::string& text, std::size_t size) {
    if (size <= text.capacity()) return;
    std::string larger;
    larger.reserve(size);
    use_huge_pages(larger.data(), size);
    text = std::move(larger.append(text));
}

}  // namespace quirebox
