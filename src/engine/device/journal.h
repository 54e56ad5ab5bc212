// A log of the game's calls to the outside: the phone, stores, ads and servers. Stand-ins write one line per call, for
// people and tests to read.
#pragma once

#include <fmt/core.h>

#include <filesystem>
#include <fstream>
#include <string>
#include <vector>

class Journal {
public:
    Journal() = default;                                  // in memory only
    explicit Journal(const std::filesystem::path& file);  // appends to the file, or starts it over if it is too long

    // journal.Write("vibrate {} ms", 20)
    template <class... Args>
    void Write(fmt::format_string<Args...> text, const Args&... args) {
        Add(fmt::vformat(text, fmt::make_format_args(args...)));
    }

    const std::vector<std::string>& Lines() const { return lines; }  // the most recent lines of this run
    std::size_t DroppedCount() const { return droppedCount; }        // the number of older lines dropped from Lines

private:
    void Add(std::string line);

    std::ofstream file;
    std::vector<std::string> lines;
    std::size_t droppedCount = 0;
};
