// Memory for the many small things that live and die with one document part.
#pragma once

#include <cstddef>
#include <cstdlib>
#include <memory>
#include <span>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

namespace quirebox {

// Hands out memory by moving a pointer through large chunks, and frees it all at once when the
// arena goes. Values and texts are copied in through create_all, which asks allocate for room;
// add_chunk is called only when the current chunk has too little left. Earlier results keep their
// addresses, since a new chunk does not move the old ones.
class Arena {
public:
    template <class T>
    T* create(const T& value) {
        return create_all(std::span(&value, 1)).data();
    }

    /// Copies the values into a row of their own.
    template <class T>
    std::span<std::remove_const_t<T>> create_all(std::span<T> values) {
        // No destructor is run for what lies here, and allocate aligns no further than this.
        static_assert(std::is_trivially_destructible_v<T> && alignof(T) <= alignment);
        auto* place = static_cast<std::remove_const_t<T>*>(allocate(values.size_bytes()));
        return {place, std::uninitialized_copy(values.begin(), values.end(), place)};
    }

    std::string_view create_text(std::string_view text) {
        const std::span<char> copy = create_all(std::span(text));
        return {copy.data(), copy.size()};
    }

private:
    static constexpr std::size_t alignment = alignof(std::max_align_t);
    struct Free {
        void operator()(void* chunk) const { std::free(chunk); }
    };

    void* allocate(std::size_t size) {
        // Rounding each size keeps next_ aligned for the next caller: with an alignment of 16, 20
        // bytes take 32.
        size = (size + alignment - 1) / alignment * alignment;
        if (size > room_) add_chunk(size);
        room_ -= size;
        return std::exchange(next_, next_ + size);
    }
    void add_chunk(std::size_t size);

    std::vector<std::unique_ptr<std::byte, Free>> chunks_;
    std::byte* next_ = nullptr;
    std::size_t room_ = 0, total_ = 0;
};

}  // namespace quirebox
