// Texts of many megabytes, which come in huge pages: page by page, the first touch of so much memory can cost more than
// the work that fills it.
#pragma once

#include <cstddef>
#include <string>

namespace quirebox {

/// Asks for huge pages wherever one fits into the memory.
void use_huge_pages(void* memory, std::size_t size);

/// As std::string::reserve.
void reserve_large(std::string& text, std::size_t size);

}  // namespace quirebox
