// The whole game, without a window, for tests.
#pragma once

#include <optional>
#include <string>

#include "base/files/temporary_folder.h"
#include "engine/canvas/interface.h"
#include "engine/frame/engine.h"
#include "game/map/map_records.h"
#include "program/lists.h"
#include "program/whole_game.h"

struct TestGame {
    explicit TestGame(const std::string& data) : TestGame(FoldersFor(data)) {}
    explicit TestGame(Folders folders)
        : Runs({.Folders = std::move(folders), .Output = EngineOptions::OutputKind::Nothing, .Scripted = true}) {
        Started.emplace(Runs);
    }
    static Folders FoldersFor(const std::string& data) {
        Folders folders = FindFolders();
        folders.Data = data;
        return folders;
    }

    // Runs frames until `happened` returns true. Returns false after 30 seconds of game time.
    template <class F>
    bool RunUntil(F happened) {
        for (int frame = 0; frame < 1800; ++frame) {
            if (happened()) return true;
            Runs.Frame();
        }
        return false;
    }

    // Runs until the map on which a player begins is ready.
    bool RunUntilPlaying() {
        return RunUntil([] { return Maybe<GameContext>() && Game().Has<MapPopulated>(); });
    }

    Engine Runs;
    std::optional<WholeGame> Started;
};
