// What the game asked of the world outside: of the phone, of shops, ads and servers. Where a stand-in answers, it
// writes a line for each call, which people and tests can read.
#pragma once

#include <fmt/core.h>

#include <filesystem>
#include <fstream>
#include <string>
#include <vector>

class Journal {
public:
    Journal() = default;                                  // keeps its lines only while the game runs
    explicit Journal(const std::filesystem::path& file);  // goes on in it, or begins anew once it is long

    // journal.Write("vibrate {} ms", 20)
    template <class... Args>
    void Write(fmt::format_string<Args...> text, const Args&... args) {
        Add(fmt::vformat(text, fmt::make_format_args(args...)));
    }

    const std::vector<std::string>& Lines() const { return lines; }  // the latest of this run
    std::size_t Forgotten() const { return forgotten; }              // how many came before these

private:
    void Add(std::string line);

    std::ofstream file;
    std::vector<std::string> lines;
    std::size_t forgotten = 0;
};
