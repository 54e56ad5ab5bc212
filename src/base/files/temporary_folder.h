// A new folder that goes with all that is in it: for tests, and for games that are nobody's.
#pragma once

#include <filesystem>

class TemporaryFolder {
public:
    TemporaryFolder();  // fails where none can be made
    ~TemporaryFolder();
    TemporaryFolder(const TemporaryFolder&) = delete;
    TemporaryFolder& operator=(const TemporaryFolder&) = delete;

    std::filesystem::path Path;
};
