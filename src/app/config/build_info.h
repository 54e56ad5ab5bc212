// The version and commit from which the program was built.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

struct BuildInfo {
    std::string FendralVersion, GitBranch, GitCommitSHA;
    std::int64_t BuildTimestampTicks = 0;
};
template <class F>
void Fields(F& f, BuildInfo& b) {
    f("FendralVersion", b.FendralVersion);
    f("GitBranch", b.GitBranch);
    f("GitCommitSHA", b.GitCommitSHA);
    f("BuildTimestampTicks", b.BuildTimestampTicks);
}

BuildInfo ReadBuildInfo();  // reads the file next to the executable; empty if it is missing

// One line of the build information in the debug panel.
struct BuildInfoRow {
    std::string Title, Value;
};
std::vector<BuildInfoRow> Describe(const BuildInfo& build);
