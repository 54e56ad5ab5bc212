#include "base/records/problems.h"

std::string Problems::Text() const {
    std::string text;
    for (const std::string& line : lines) text.append(text.empty() ? "" : "\n").append(line);
    return text;
}

void Problems::AddLine(std::string_view file, int line, std::string_view message) {
    std::string place(file);
    if (line > 0) place += file.empty() ? fmt::format("line {}", line) : fmt::format(":{}", line);
    lines.push_back(place.empty() ? std::string(message) : fmt::format("{}: {}", place, message));
}
