#include "engine/frame/folders.h"

#include <cstdlib>

#include "base/core/error.h"

namespace {

std::filesystem::path DataFolder() {
    const auto variable = [](const char* name) {
        const char* value = std::getenv(name);
        return std::filesystem::path(value ? value : "");
    };
    if (const auto data = variable("XDG_DATA_HOME"); data.is_absolute()) return data / "trovara";
    if (const auto home = variable("HOME"); home.is_absolute()) return home / ".local/share/trovara";
    return std::filesystem::temp_directory_path() / "trovara";
}

}  // namespace

Folders FindFolders() {
    const std::filesystem::path program = std::filesystem::read_symlink("/proc/self/exe");
    // Require both folders, because the build folder also has a 'content' folder, with the generated files.
    for (auto folder = program.parent_path(); folder != folder.root_path(); folder = folder.parent_path()) {
        for (const char* made : {"build/content", "made"}) {  // of a checkout and of an installed game
            if (std::filesystem::exists(folder / "content") && std::filesystem::exists(folder / made)) {
                return {folder / "content", folder / made, DataFolder()};
            }
        }
    }
    Fail("{}: no folder above it holds 'content' and 'build/content'; ./play makes what is missing", program.string());
}
