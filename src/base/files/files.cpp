/*
 * Reads and replaces whole files through POSIX descriptors. Both functions hold theirs in a File,
 * which closes it on each way out. Writing goes to a second file that takes the old one's place
 * only after its text is complete and flushed.
 */
#include "base/files/files.h"

#include <fcntl.h>
#include <unistd.h>

#include <cstdio>
#include <utility>

namespace {

class File {
public:
    File(const std::string& path, int flags) : handle(::open(path.c_str(), flags | O_CLOEXEC, 0644)) {}
    ~File() { Close(); }
    File(const File&) = delete;
    File& operator=(const File&) = delete;

    int Handle() const { return handle; }
    bool Close() {
        // Clears the handle first, so the destructor does not close the same descriptor again
        // after an explicit Close.
        const int closing = std::exchange(handle, -1);
        return closing < 0 || ::close(closing) == 0;
    }

private:
    int handle;
};

}  // namespace

std::optional<std::string> ReadFile(const std::string& path) {
    const File file(path, O_RDONLY);
    if (file.Handle() < 0) return std::nullopt;
    std::string text;
    char part[65536];
    while (true) {
        const ssize_t count = ::read(file.Handle(), part, sizeof part);
        // An error midway drops what was read so far.
        if (count < 0) return std::nullopt;
        if (count == 0) return text;
        text.append(part, static_cast<std::size_t>(count));
    }
}

bool WriteFile(const std::string& path, std::string_view text) {
    // In the same folder, since rename cannot cross file systems.
    const std::string fresh = path + ".new";
    File file(fresh, O_WRONLY | O_CREAT | O_TRUNC);
    if (file.Handle() < 0) return false;
    while (!text.empty()) {
        const ssize_t count = ::write(file.Handle(), text.data(), text.size());
        // The remaining text then fails the check below, which leads to the unlink.
        if (count <= 0) break;
        text.remove_prefix(static_cast<std::size_t>(count));
    }
    // Flush before the rename, or a power loss could leave neither the old nor the new file.
    if (text.empty() && ::fsync(file.Handle()) == 0 && file.Close() && std::rename(fresh.c_str(), path.c_str()) == 0) {
        return true;
    }
    ::unlink(fresh.c_str());
    return false;
}
