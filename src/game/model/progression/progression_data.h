// A mode of a progression and its equivalent on the default one. At night, for example, ClassicNight stands for
// Classic.
#pragma once

#include "base/records/asset_ref.h"
#include "game/model/modes/game_mode.h"

#include <vector>

struct WorldData;

struct ProgressionGameMode {
    GameMode Mode = GameMode::Classic;
    GameMode EquivalentOnDefaultProgression = GameMode::Classic;
};

struct ProgressionEntry {
    ::ProgressionType ProgressionType = ::ProgressionType::Default;
    std::vector<ProgressionGameMode> ModesOnProgression;
    // the default progression uses the master configuration's worlds
    std::vector<AssetRef<WorldData>> WorldsOnProgression;
};

struct TrovaraProgressionConfig {
    std::vector<ProgressionEntry> ProgressionsData;  // the first is the main one
};

template <class F>
void Fields(F& f, ProgressionGameMode& m) {
    f("Mode", m.Mode);
    f("EquivalentOnDefaultProgression", m.EquivalentOnDefaultProgression);
}
template <class F>
void Fields(F& f, ProgressionEntry& e) {
    f("ProgressionType", e.ProgressionType);
    f("ModesOnProgression", e.ModesOnProgression);
    f("WorldsOnProgression", e.WorldsOnProgression);
}
template <class F>
void Fields(F& f, TrovaraProgressionConfig& c) {
    f("ProgressionsData", c.ProgressionsData);
}
