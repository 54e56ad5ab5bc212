#include "base/files/folder_lock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <chrono>
#include <thread>

using namespace std::chrono_literals;

// A process that was killed keeps its lock until its memory is free, which may take a second.
constexpr std::chrono::milliseconds Patience = 3s, BetweenTries = 50ms;

FolderLock::FolderLock(const std::filesystem::path& folder) {
    std::error_code ignored;
    std::filesystem::create_directories(folder, ignored);
    // Close on exec: a browser that the game starts must not inherit the lock.
    descriptor = ::open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    const auto end = std::chrono::steady_clock::now() + Patience;
    const auto isTaken = [this] { return ::flock(descriptor, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK; };
    while ((isHeldElsewhere = descriptor >= 0 && isTaken()) && std::chrono::steady_clock::now() < end) {
        std::this_thread::sleep_for(BetweenTries);
    }
}

FolderLock::~FolderLock() {
    if (descriptor >= 0) ::close(descriptor);
}
