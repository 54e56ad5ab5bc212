#include "engine/device/journal.h"

void Journal::Add(std::string line) {
    if (file.is_open()) file << line << std::endl;  // at once: the game may be killed
    lines.push_back(std::move(line));
}
