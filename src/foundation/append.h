// Puts texts together from many small pieces.
#pragma once

#include <charconv>
#include <concepts>
#include <cstddef>
#include <string>
#include <string_view>

namespace quirebox {

/// A text, a literal or a whole number: the room it may need, and how it is written there.
struct TextPiece {
    static constexpr std::size_t longest_number = 20;

    static std::size_t room_for(std::string_view text) { return text.size(); }
    static std::size_t room_for(std::integral auto) { return longest_number; }
    template <std::size_t Size>
    static constexpr std::size_t room_for(const char (&)[Size]) {
        return Size - 1;
    }

    static char* write(std::string_view text, char* place) { return place + text.copy(place, text.size()); }
    static char* write(std::integral auto number, char* place) {
        return std::to_chars(place, place + longest_number, +number).ptr;
    }
    template <std::size_t Size>
    static char* write(const char (&literal)[Size], char* place) {
        return write(std::string_view(literal, Size - 1), place);
    }
};

/// Appends all pieces at once, which takes a fraction of the time that one by one does. No piece may be a part of
/// `text` unless that has the room.
template <class... Pieces>
void append(std::string& text, const Pieces&... pieces) {
    const std::size_t size = text.size();
    text.resize_and_overwrite(size + (TextPiece::room_for(pieces) + ...), [&](char* data, std::size_t) {
        char* end = data + size;
        ((end = TextPiece::write(pieces, end)), ...);
        return end - data;
    });
}

}  // namespace quirebox
