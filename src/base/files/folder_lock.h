// Gives one process a folder for itself. The lock is held by the operating system and is no file, so it ends with the
// process, also with one that is killed.
#pragma once

#include <filesystem>

class FolderLock {
public:
    // Creates the folder if it is missing, and waits a few seconds for a process that holds it and may be ending.
    explicit FolderLock(const std::filesystem::path& folder);
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;
    FolderLock& operator=(const FolderLock&) = delete;

    // False also for a folder that cannot be opened or locked at all: the first write to it reports that.
    bool IsHeldElsewhere() const { return isHeldElsewhere; }

private:
    int descriptor = -1;
    bool isHeldElsewhere = false;
};
