// What JSON trees are made of: texts in 16 bytes and lists in 8. The tree of a large document has
// millions of them, and their size decides how fast it is built, walked and freed.
#pragma once

#include <algorithm>
#include <array>
#include <concepts>
#include <cstdint>
#include <cstdlib>
#include <cstring>
#include <initializer_list>
#include <memory>
#include <new>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>

namespace quirebox {

/// Far quicker than std::swap, which the compiler does piece by piece.
template <class T>
void swap_as_bytes(T& left, T& right) {
    std::array<unsigned char, sizeof(T)> held;
    std::memcpy(&held, static_cast<void*>(&left), sizeof(T));
    std::memcpy(static_cast<void*>(&left), static_cast<void*>(&right), sizeof(T));
    std::memcpy(static_cast<void*>(&right), &held, sizeof(T));
}

/// A text that never changes. Up to 15 bytes of it stand in place.
class CompactText {
public:
    CompactText() = default;
    CompactText(const char* text) : CompactText(std::string_view(text)) {}
    CompactText(const std::string& text) : CompactText(std::string_view(text)) {}
    CompactText(std::string_view text) {
        char* copy = bytes_;
        if (text.size() > UINT32_MAX) throw std::length_error("a text of more than 4 GiB in a JSON tree");
        if (text.size() > max_in_place) refer(copy = new char[text.size()], text.size(), owned);
        else form_ = static_cast<std::uint8_t>(text.size());
        std::copy(text.begin(), text.end(), copy);
    }

    /// Only refers to a text that lives as long as the program, such as the name of a field.
    static CompactText lasting(std::string_view text) {
        CompactText result;
        result.refer(text.data(), text.size(), borrowed);
        return result;
    }

    CompactText(const CompactText& other)
        : CompactText(other.form_ == borrowed ? lasting(other) : CompactText(std::string_view(other))) {}
    CompactText(CompactText&& other) noexcept { swap_as_bytes(*this, other); }
    CompactText& operator=(CompactText other) noexcept { return swap_as_bytes(*this, other), *this; }
    ~CompactText() {
        if (form_ == owned) delete[] data();
    }

    const char* data() const { return form_ <= max_in_place ? bytes_ : stored<const char*>(0); }
    std::size_t size() const { return form_ <= max_in_place ? form_ : stored<std::uint32_t>(8); }
    operator std::string_view() const { return {data(), size()}; }
    friend bool operator==(const CompactText& left, const std::convertible_to<std::string_view> auto& right) {
        return std::string_view(left) == std::string_view(right);
    }

    /// The last byte of a text is at most this. A Json that holds something else has a larger one.
    static constexpr std::uint8_t max_form = 17;

private:
    static constexpr std::uint8_t max_in_place = 15, borrowed = 16, owned = max_form;

    void refer(const char* data, std::size_t size, std::uint8_t form) {
        const auto short_size = static_cast<std::uint32_t>(size);
        std::memcpy(bytes_, &data, sizeof data);
        std::memcpy(bytes_ + 8, &short_size, sizeof short_size);
        form_ = form;
    }
    template <class T>
    T stored(std::size_t place) const {
        T value;
        std::memcpy(&value, bytes_ + place, sizeof value);
        return value;
    }

    alignas(8) char bytes_[max_in_place] = {};
    std::uint8_t form_ = 0;  ///< the size of a text in place, or how another one is held
};

/// An array that grows. Its elements are moved as bytes, so they may not hold their own address.
template <class T>
class CompactList {
public:
    using value_type = T;

    CompactList() = default;
    CompactList(std::initializer_list<T> items) : CompactList() { append(items.begin(), items.size()); }
    CompactList(const CompactList& other) : CompactList() { append(other.begin(), other.size()); }
    CompactList(CompactList&& other) noexcept : head_(std::exchange(other.head_, nullptr)) {}
    CompactList& operator=(CompactList other) noexcept { return std::swap(head_, other.head_), *this; }
    ~CompactList() {
        std::destroy(begin(), end());
        std::free(head_);
    }

    std::size_t size() const { return head_ ? head_->size : 0; }
    bool empty() const { return size() == 0; }
    T* begin() { return head_ ? reinterpret_cast<T*>(head_ + 1) : nullptr; }
    T* end() { return begin() + size(); }
    const T* begin() const { return const_cast<CompactList*>(this)->begin(); }
    const T* end() const { return begin() + size(); }
    T& operator[](std::size_t place) { return begin()[place]; }
    const T& operator[](std::size_t place) const { return begin()[place]; }
    T& front() { return *begin(); }
    const T& front() const { return *begin(); }
    T& back() { return end()[-1]; }
    const T& back() const { return end()[-1]; }

    void reserve(std::size_t capacity) {
        if (head_ ? capacity <= head_->capacity : capacity == 0) return;
        auto* moved = static_cast<Head*>(std::realloc(head_, sizeof(Head) + capacity * sizeof(T)));
        if (!moved) throw std::bad_alloc();
        if (!head_) moved->size = 0;
        head_ = moved;
        head_->capacity = capacity;
    }
    T& push_back(T item) {
        if (!head_ || head_->size == head_->capacity) reserve(std::max<std::size_t>(4, 2 * size()));
        T* place = new (end()) T(std::move(item));
        ++head_->size;
        return *place;
    }
    /// Removes the elements from `first` on.
    void truncate(std::size_t first) {
        std::destroy(begin() + first, end());
        if (head_) head_->size = first;
    }
    /// Cuts the elements from `first` on off into a list of their own.
    CompactList split(std::size_t first) {
        CompactList tail;
        if (first >= size()) return tail;
        const std::size_t count = size() - first;
        tail.reserve(count);
        std::memcpy(static_cast<void*>(tail.begin()), static_cast<const void*>(begin() + first), count * sizeof(T));
        tail.head_->size = count;
        head_->size = first;
        return tail;
    }

    friend bool operator==(const CompactList& left, const CompactList& right) {
        return std::equal(left.begin(), left.end(), right.begin(), right.end());
    }

private:
    struct alignas(16) Head {
        std::size_t size, capacity;
    };

    void append(const T* items, std::size_t count) {
        reserve(count);
        for (std::size_t i = 0; i < count; ++i) push_back(items[i]);
    }

    Head* head_ = nullptr;  ///< the elements follow it
};

}  // namespace quirebox
