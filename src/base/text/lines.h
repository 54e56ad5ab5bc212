#pragma once

#include <algorithm>
#include <string_view>

// Takes the next line off the text and returns it without its end.
inline std::string_view TakeLine(std::string_view& text) {
    const std::size_t end = std::min(text.find('\n'), text.size());
    const std::string_view line = text.substr(0, end);
    text.remove_prefix(std::min(end + 1, text.size()));
    return line;
}

// The number of the line, counted from 1, that holds text[at]. Beyond the end it is the last line.
inline int LineNumber(std::string_view text, std::size_t at) {
    return 1 + static_cast<int>(std::ranges::count(text.substr(0, at), '\n'));
}
