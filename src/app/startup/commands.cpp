#include "app/startup/commands.h"

#include <nlohmann/json.hpp>

#include "app/startup/loader_collection.h"
#include "app/systems/app_systems.h"
#include "base/core/the.h"
#include "engine/script/script_player.h"

void AddStartCommands(ScriptPlayer& player) {
    player.AddPrint("loaders", [] {
        const LoaderCollection& loaders = The<LoaderCollection>();
        return nlohmann::ordered_json{{"order", loaders.Started()}, {"failed", loaders.Failed()}}.dump();
    });
    player.AddPrint("systems", [] { return nlohmann::json{{"order", The<AppSystems>().Order()}}.dump(); });
    player.AddCommand("fail-loader", [](ScriptCall& call) {
        The<LoaderCollection>().FailNext(call.Word(0, "the loader"));
        return true;
    });
}
