// A temporary folder that the destructor deletes with its contents. For tests and for runs without a data folder.
#pragma once

#include <filesystem>

class TemporaryFolder {
public:
    TemporaryFolder();  // throws if it cannot be created
    ~TemporaryFolder();
    TemporaryFolder(const TemporaryFolder&) = delete;
    TemporaryFolder& operator=(const TemporaryFolder&) = delete;

    std::filesystem::path Path;
};
