/*
 * Puts the place in front of each message and keeps one copy of equal lines, in the order of their
 * first report.
 */
#include "base/records/problems.h"

#include <algorithm>

std::string Problems::Text() const {
    std::string text;
    for (const std::string& line : lines) text.append(text.empty() ? "" : "\n").append(line);
    return text;
}

void Problems::AddLine(std::string_view file, int line, std::string_view message) {
    std::string place(file);
    if (line > 0) place += file.empty() ? fmt::format("line {}", line) : fmt::format(":{}", line);
    std::string text = place.empty() ? std::string(message) : fmt::format("{}: {}", place, message);
    if (std::ranges::find(lines, text) == lines.end()) lines.push_back(std::move(text));
}
