// What a pass keeps between runs. The values lie directly in the device's Store, under keys made from the pass's id.
// They have their own systems, because each pass is an entity that begins later, and most values are checked when
// restored.
#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

#include "ecs/entity.h"
#include "ecs/feature.h"

// Puts all stored values on a pass and its rewards. One that is out of range is clamped or taken as missing.
void RestoreBattlePass(BattlePassEntity pass);

// The dates of a pass that may have ended, in Unix seconds. Nothing if it has never begun.
struct StoredDates {
    std::int64_t Start = 0, End = 0;
};
std::optional<StoredDates> DatesOfBattlePass(std::string_view id);

void SaveActivity(BattlePassEntity pass);
void SaveRewardState(BattlePassEntity reward);
void ClearDevicePrefs();  // for testers: forgets only that the main screens were seen

// Stores each value that has changed. It stands last, so that a change is in the save of its own frame.
class BattlePassUserDataFeature : public Feature {
public:
    BattlePassUserDataFeature();
};
