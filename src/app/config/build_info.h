// From which state of the code the program was built.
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
    f("FendralVersion", b.FendralVersion), f("GitBranch", b.GitBranch), f("GitCommitSHA", b.GitCommitSHA);
    f("BuildTimestampTicks", b.BuildTimestampTicks);
}

BuildInfo ReadBuildInfo();  // lies beside the program; empty where it does not

// As testers see it.
struct BuildInfoRow {
    std::string Title, Value;
};
std::vector<BuildInfoRow> Describe(const BuildInfo& build);
