/*
 * Writes each line to the file, if one is open, and to a list in memory.
 */
#include "engine/device/journal.h"

static std::ios::openmode ModeFor(const std::filesystem::path& file) {
    constexpr std::uintmax_t Long = 4 << 20;
    std::error_code isNew;
    // A missing file gives an error here, and append mode then creates it.
    const std::uintmax_t size = std::filesystem::file_size(file, isNew);
    return !isNew && size > Long ? std::ios::trunc : std::ios::app;
}

Journal::Journal(const std::filesystem::path& file) : file(file, ModeFor(file)) {}

void Journal::Add(std::string line) {
    if (file.is_open()) file << line << std::endl;  // flushed, since the game may be killed
    constexpr std::size_t Kept = 2000;
    // At 4000 lines the oldest 2000 go together, so the rest move down once per 2000 calls.
    if (lines.size() == 2 * Kept) {
        lines.erase(lines.begin(), lines.begin() + Kept);
        droppedCount += Kept;
    }
    lines.push_back(std::move(line));
}
