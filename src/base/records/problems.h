// What is wrong with some content or message, gathered while reading goes on, so that all of it can be shown at once.
#pragma once

#include <fmt/core.h>

#include <string>
#include <string_view>
#include <vector>

class Problems {
public:
    // "file:line: message"; line 0 where a file has no lines, an empty file where the text came from none.
    template <class... Args>
    void Add(std::string_view file, int line, fmt::format_string<Args...> text, const Args&... args) {
        AddLine(file, line, fmt::vformat(text, fmt::make_format_args(args...)));
    }

    bool Any() const { return !lines.empty(); }
    const std::vector<std::string>& Lines() const { return lines; }
    std::string Text() const;  // one below the other

private:
    void AddLine(std::string_view file, int line, std::string_view message);

    std::vector<std::string> lines;
};
