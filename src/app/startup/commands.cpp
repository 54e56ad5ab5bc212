/*
 * Registers script commands, which act, and prints, which return JSON text. The lambdas look up
 * their services when they are called and not when they are registered, so AddStartCommands itself
 * needs none of them to exist. A command that returns false is not done yet; switch-game relies on
 * being called again and carries its progress from call to call in a captured flag.
 */
#include "app/startup/commands.h"

#include <nlohmann/json.hpp>

#include "app/loading/loader_collection.h"
#include "app/loading/performance_service.h"
#include "app/systems/app_systems.h"
#include "app/systems/game_records.h"
#include "app/systems/game_switcher_service.h"
#include "app/systems/safe_area.h"
#include "base/core/the.h"
#include "ecs/contexts.h"
#include "engine/device/device.h"
#include "engine/script/script_player.h"

// Waits for the start-up, requests the switch once, and waits until the game is active.
static ScriptPlayer::Command SwitchGameCommand() {
    return [hasAsked = false](ScriptCall& call) mutable {
        const std::string& name = call.Word(0, "the game");
        // The same closure serves each use of the command, so the flag from an earlier switch has
        // to be cleared on the first frame.
        if (call.Frame == 0) hasAsked = false;
        call.WaitsFor = "the game " + name;
        // A switch that is still pending is left to finish first, whoever requested it.
        if (!Maybe<GameSwitcherService>() || The<AppContext>().Has<RequestGameSwitch>()) return false;
        const AppEntity game = The<AppContext>().FindBy<GameRecord>(name);
        // A game without a record is waited for and does not count as an error.
        if (!game) return false;
        // The first call to get this far sets the flag and goes on to request the switch. Later
        // ones stop here and report whether the game is active, so the request is not repeated.
        if (std::exchange(hasAsked, true)) return game.Has<ActiveGame>();

        std::vector<std::any> parameters;
        // The level is optional: a second argument of 3 passes 3 as the start level, and without
        // one the parameter list stays empty.
        if (call.Count() > 1) {
            parameters.emplace_back(GameSwitcherStartLevelParameter{static_cast<int>(call.Number(1, "the level"))});
        }
        The<GameSwitcherService>().SwitchGame(name, std::move(parameters));
        return false;
    };
}

void AddStartCommands(ScriptPlayer& player) {
    player.AddCommand("switch-game", SwitchGameCommand());
    player.AddPrint("loaders", [] {
        const LoaderCollection& loaders = The<LoaderCollection>();
        // The ordered variant of the JSON type prints the keys in the order in which they are
        // written here.
        return nlohmann::ordered_json{
            {"order", loaders.Started()}, {"loading", loaders.StillLoading()}, {"failed", loaders.Failed()}}
            .dump();
    });
    player.AddPrint("systems", [] {
        const AppSystems& systems = The<AppSystems>();
        return nlohmann::ordered_json{{"initialise", systems.Order(Feature::Initialising)},
                                      {"execute", systems.Order(Feature::Executing)},
                                      {"cleanup", systems.Order(Feature::CleaningUp)},
                                      {"tearDown", systems.Order(Feature::TearingDown)}}
            .dump();
    });
    player.AddPrint("start-up", [] {
        const std::string& report = The<PerformanceService>().Diagram();
        // The report is empty until loading has ended. An empty object keeps the output valid JSON
        // for whoever parses it.
        return report.empty() ? "{}" : report;
    });
    player.AddPrint("entities", [] {
        return nlohmann::ordered_json{{"App", The<AppContext>().Entities().size()},
                                      {"Audio", The<AudioContext>().Entities().size()},
                                      {"Game", Game().Entities().size()}}
            .dump();
    });
    player.AddCommand("notch", [](ScriptCall& call) {
        The<Device>().NotchTop = static_cast<int>(call.Number(0, "the upper inset"));
        The<Device>().NotchBottom = static_cast<int>(call.Number(1, "the lower inset"));
        // Has to follow both assignments, so that the area is updated with the new pair of insets.
        UpdateSafeArea();
        return true;
    });
    player.AddPrint("safe-area", [] {
        const SafeAreaRecord& area = The<AppContext>().Get<SafeAreaRecord>();
        return nlohmann::ordered_json{{"top", area.Top}, {"bottom", area.Bottom}}.dump();
    });
    player.AddCommand("fail-loader", [](ScriptCall& call) {
        // Has to run before the loader starts, since FailNext rejects one that has started, as it
        // does an unknown id.
        The<LoaderCollection>().FailNext(call.Word(0, "the loader"));
        return true;
    });
}
