/*
 * Reads the command line and runs what it asks for: help, a print, the content check, the gallery,
 * the editor or the whole game. Play first settles the data folder, then locks it, and only then
 * builds the engine, since the engine works with that folder. A script player is attached before
 * the chosen program runs. The exit code is 1 if the data is in use and 2 after an exception;
 * otherwise it comes from the tool or the engine.
 */
#include <cstdio>
#include <cstdlib>
#include <optional>
#include <random>

#include "base/core/log.h"
#include "base/files/folder_lock.h"
#include "base/files/temporary_folder.h"
#include "ecs/places.h"
#include "editor/editor_app.h"
#include "engine/frame/command_line.h"
#include "engine/frame/engine.h"
#include "engine/scene/templates.h"
#include "engine/script/script_player.h"
#include "gallery/gallery.h"
#include "program/content_tools.h"
#include "program/lists.h"
#include "program/whole_game.h"
#include "services/ads/loaders.h"
#include "ui/commands.h"

namespace {

EngineOptions::OutputKind ViewFor(const CommandLine& line, const Script& script) {
    if (!line.Headless) return EngineOptions::OutputKind::Window;
    // Without a window, pictures are drawn only for a script with a command that looks at them.
    const bool draws = script.Uses("picture") || script.Uses("check-visibility");
    return draws ? EngineOptions::OutputKind::Pictures : EngineOptions::OutputKind::Nothing;
}

int Play(const CommandLine& line) {
    if (line.Verbose) SetLogLevel(LogLevel::Trace);
    const bool scripted = !line.Script.empty();
    const Script script = scripted ? ReadScript(line.Script) : Script{};
    // Dates on the screen must not depend on where the machine stands.
    if (scripted) setenv("TZ", "UTC", 1);

    Folders folders = FindFolders();
    // Declared before the lock and the engine, so it is destroyed after both and the folder
    // outlasts their use of it.
    std::optional<TemporaryFolder> newPlayer;  // of a run that names no folder and is no player's
    folders.Designs = line.Designs;
    if (!line.Data.empty()) {
        folders.Data = line.Data;
    } else if (scripted || line.CheckContent) {
        folders.Data = newPlayer.emplace().Path;
    }
    // The editor has its own data, so that it can run beside the game.
    if (line.Editor) folders.Data /= "editor";
    if (!line.PrintConfig.empty()) return PrintConfigs(folders, line.PrintConfig);  // only reads, also beside the game
    // Two copies of the game would overwrite each other's saves.
    const FolderLock dataLock(folders.Data);
    if (dataLock.IsHeldElsewhere()) {
        std::fprintf(stderr, "trovara: the game is already running with the data in %s\n", folders.Data.c_str());
        return 1;
    }
    if (line.CheckContent) return CheckContent(folders);

    // A script gets the same seed on each run, so that it can be repeated. Otherwise the shift
    // drops one bit, which keeps the number from being negative as an int: 4294967295 becomes
    // 2147483647. A seed on the command line replaces either.
    const int seed = scripted ? 1 : static_cast<int>(std::random_device()() >> 1);
    Engine engine({.Folders = folders,
                   .Output = ViewFor(line, script),
                   .Scripted = scripted,
                   .Seed = line.Seed.value_or(seed),
                   .IsDesktopTool = line.Editor});
    std::optional<ScriptPlayer> player;
    if (scripted) {
        player.emplace(engine, script,
                       line.Pictures.empty() ? folders.Generated.parent_path() / "script-pictures" : line.Pictures);
    }

    if (line.Gallery) {
        AddAllThings(The<Templates>());
        Gallery gallery(engine);
        // The lambda refers to the local gallery, which is still alive while Run below asks for
        // prints.
        if (player) player->AddPrint("gallery", [&] { return gallery.Print(); });
        return engine.Run();
    }
    // Lives until Play returns, and is made before the editor or the game so that they are built
    // with it in place.
    std::optional<Provided<UseDebugAds>> debugAds;
    if (line.DebugAds) debugAds.emplace();
    if (line.Editor) {
        const LevelEditorAppController editor(engine, ListsForEditor());
        if (player) {
            AddInterfaceCommands(*player);
            AddEditorCommands(*player);
        }
        return engine.Run();
    }
    WholeGame game(engine);
    if (player) AddAllCommands(*player);
    return engine.Run();
}

}  // namespace

int main(int count, char** words) {
    try {
        // The first word is the program's own name and is left out.
        const CommandLine line = ReadCommandLine({words + 1, words + count});
        if (line.Help) {
            std::fputs(CommandLineHelp().c_str(), stdout);
            return 0;
        }
        if (line.PrintPlaces) {
            std::fputs(ecs::PlacesText(ecs::UsedRows()).c_str(), stdout);
            return 0;
        }
        return Play(line);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "trovara: %s\n", error.what());
        return 2;
    }
}
