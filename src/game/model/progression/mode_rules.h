// What a mode with a configuration of its own tells the lower floors, which know no such mode by name. Its feature
// hands the rules in once, in a system's Initialise:
//
//     SetModeRules(GameMode::Journey, {.TotalSeconds = SecondsOfDay, .TimeoutPopup = "JourneyModeTimeoutPopup"});
//
// What a tap finds is a CollectRule (game/map/collect_rule.h).
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "game/model/modes/game_mode.h"

enum class UiTab;

// An empty member leaves the answer to game_mode_rules.h.
struct ModeRules {
    std::function<float()> TotalSeconds = {};  // asked each time a map is populated
    std::function<int()> SecondsToAdd = {};    // by an hourglass
    std::string TimeoutPopup = {};
    std::optional<UiTab> HomeTab = {};  // where leaving the map leads
};

void SetModeRules(GameMode mode, ModeRules rules);
const ModeRules& RulesOfMode(GameMode mode);
