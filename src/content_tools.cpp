#include "content_tools.h"

#include "app/config/configs.h"
#include "app/config/remote_values.h"
#include "content.h"
#include "engine/frame/folders.h"

int PrintConfigs(const Folders& folders, std::string_view name) {
    Configs configs;
    AddConfigs(configs);
    Problems problems;
    configs.Read(folders.Content / "config", problems);
    configs.Refresh(ReadRemoteValues(folders.Data / "remote.json"));

    for (const std::string_view each : name == "all" ? configs.Names() : std::vector{name}) {
        std::fputs(configs.Describe(each).c_str(), stdout);
    }
    for (const std::string& problem : problems.Lines()) std::fprintf(stderr, "%s\n", problem.c_str());
    return problems.Any();
}
