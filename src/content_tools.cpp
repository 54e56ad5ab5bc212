/*
 * Reads the listed content, applies the values from remote.json over it and prints the
 * configurations as they then stand.
 */
#include "content_tools.h"

#include "app/assets/asset_files.h"
#include "app/config/configs.h"
#include "app/config/loaders.h"
#include "app/config/remote_values.h"
#include "engine/frame/folders.h"
#include "lists.h"

int PrintConfigs(const Folders& folders, std::string_view name) {
    AssetFiles assets;
    Configs configs;
    AddAllAssets(assets);
    AddAllConfigs(configs);
    Problems problems;
    ReadContent(folders, assets, configs, problems);
    configs.Refresh(ReadRemoteValues(folders.Data / "remote.json"));

    // The name "all" selects every registered configuration.
    for (const std::string_view each : name == "all" ? configs.Names() : std::vector{name}) {
        std::fputs(configs.Describe(each).c_str(), stdout);
    }
    // Problems go to stderr, which keeps them out of redirected output.
    for (const std::string& problem : problems.Lines()) std::fprintf(stderr, "%s\n", problem.c_str());
    // Nonzero if there were problems, even though the configurations were printed.
    return problems.Any();
}
