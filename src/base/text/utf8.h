// Letters of a text in UTF-8, which take one byte or more.
#pragma once

#include <algorithm>
#include <string_view>

// Whether the byte belongs to the letter that an earlier one has begun.
constexpr bool ContinuesLetter(char byte) { return (byte & 0xC0) == 0x80; }

constexpr std::size_t CountLetters(std::string_view text) {
    return text.size() - static_cast<std::size_t>(std::ranges::count_if(text, ContinuesLetter));
}
