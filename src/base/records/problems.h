// Collects the errors found while reading content or a message, so that all of them can be reported together.
#pragma once

#include <fmt/core.h>

#include <string>
#include <string_view>
#include <vector>

class Problems {
public:
    // Adds "file:line: message", once if it is found several times. Pass line 0 or an empty file name if there is none.
    template <class... Args>
    void Add(std::string_view file, int line, fmt::format_string<Args...> text, const Args&... args) {
        AddLine(file, line, fmt::vformat(text, fmt::make_format_args(args...)));
    }

    bool Any() const { return !lines.empty(); }
    const std::vector<std::string>& Lines() const { return lines; }
    std::string Text() const;  // all lines, joined by newlines

private:
    void AddLine(std::string_view file, int line, std::string_view message);

    std::vector<std::string> lines;
};
