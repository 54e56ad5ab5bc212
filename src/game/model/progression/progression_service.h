// The orders in which worlds open, and the modes that are played on each.
#pragma once

#include "game/model/modes/game_mode.h"

#include <string_view>
#include <vector>

struct ProgressionEntry;
struct ProgressionGameMode;
struct WorldData;

std::vector<ProgressionType> AllProgressionTypes();           // as configured; the first is the main one
const ProgressionEntry* ProgressionOf(ProgressionType type);  // null where it is not configured
std::vector<const WorldData*> WorldsOnProgression(ProgressionType type);
std::vector<GameMode> ModesOnProgression(ProgressionType type);
const WorldData* FindWorld(std::string_view id);

// The place of a mode on the progressions; of several, the last. Both null where it has none.
struct ProgressionPlace {
    const ProgressionEntry* Progression = nullptr;
    const ProgressionGameMode* Mode = nullptr;
};
ProgressionPlace PlaceOnProgressions(GameMode mode);
ProgressionType ProgressionTypeOrDefault(GameMode mode);
bool IsModeOnMainProgression(GameMode mode);

// ClassicNight is Classic at night.
bool IsModeOrEquivalent(GameMode mode, GameMode onDefaultProgression);

// The same mode on another progression, and back. Classic, and an error line, where there is none.
GameMode EquivalentOnProgression(GameMode onDefaultProgression, ProgressionType type);
GameMode EquivalentOnDefaultProgression(GameMode mode, ProgressionType type);
