// A script is a text file that plays the game: one command per line, quotes around words with spaces, # for comments.
#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

#include "base/core/error.h"

struct ScriptError : Error {
    using Error::Error;
};

struct ScriptLine {
    std::vector<std::string> Words;
    int Number = 0;
};

struct Script {
    std::filesystem::path File;
    std::vector<ScriptLine> Lines;

    bool Uses(std::string_view command) const;
    std::string Place(const ScriptLine& line) const;  // "tour.txt:12"
};

// Both throw a ScriptError that names the file and line.
Script ReadScript(const std::filesystem::path& file);
Script ParseScript(std::string_view text, const std::filesystem::path& file);
