/*
 * Reads the build information from a JSON file beside the running program and formats it as rows
 * of titles and values.
 */
#include "app/config/build_info.h"

#include "base/core/clock.h"
#include "base/files/files.h"
#include "base/records/json.h"

#include <fmt/chrono.h>

#include <filesystem>

BuildInfo ReadBuildInfo() {
    // On Linux this link leads to the running executable, so the working directory does not
    // matter.
    const std::filesystem::path program = std::filesystem::read_symlink("/proc/self/exe");
    const std::string file = program.parent_path() / "fendral-build-info.json";
    BuildInfo build;
    Problems ignored;
    if (const std::optional<std::string> text = ReadFile(file)) ReadJson(*text, build, ignored);
    return build;
}

std::vector<BuildInfoRow> Describe(const BuildInfo& build) {
    const auto orUnknown = [](const std::string& text) { return text.empty() ? "Unknown" : text; };
    // Rounds down to whole seconds, also before 1970, where a plain duration_cast would round up.
    const auto built = std::chrono::floor<std::chrono::seconds>(FromTicks(build.BuildTimestampTicks));
    return {
        {"Fendral Version", orUnknown(build.FendralVersion)},
        {"Git Branch", orUnknown(build.GitBranch)},
        {"Git Commit SHA", orUnknown(build.GitCommitSHA)},
        {"Build Timestamp", fmt::format("{:%a, %d %b %Y %H:%M:%S} GMT", fmt::gmtime(built.time_since_epoch().count()))},
    };
}
