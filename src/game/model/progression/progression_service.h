// Queries about progressions: the orders in which worlds unlock, and the modes played on each.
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

// The progression that contains a mode; the last one if there are several. Both fields are null if there is none.
struct ProgressionPlace {
    const ProgressionEntry* Progression = nullptr;
    const ProgressionGameMode* Mode = nullptr;
};
ProgressionPlace PlaceOnProgressions(GameMode mode);
ProgressionType ProgressionTypeOrDefault(GameMode mode);
bool IsModeOnMainProgression(GameMode mode);

// For example, ClassicNight is equivalent to Classic.
bool IsModeOrEquivalent(GameMode mode, GameMode onDefaultProgression);

// These convert a mode to another progression and back. Without an equivalent they log an error and return Classic.
GameMode EquivalentOnProgression(GameMode onDefaultProgression, ProgressionType type);
GameMode EquivalentOnDefaultProgression(GameMode mode, ProgressionType type);
