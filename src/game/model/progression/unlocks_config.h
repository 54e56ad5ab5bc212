// When further modes and the next map become available. A section of content/config/Trovara.json.
#pragma once

// Each early unlock pairs a switch with a number of finds, completed rounds included. The number
// is read only while the switch is on, and at 0 the switch alone is enough, provided there is a
// classic map.
struct UnlocksConfig {
    bool EarlierUnlockModesEnabled = false;
    int EarlierUnlockModesItemsCollectedRequirement = 0;
    bool EarlierUnlockNextMapEnabled = false;
    int EarlierNextMapItemsCollectedRequirement = 0;

    bool EliteHuntEnabled = false;
    int EliteHuntVersion = 0;
    // Completed worlds of the default progression needed before the feature counts as unlocked.
    int EliteHuntUnlockMapsCount = 0;
};

template <class F>
void Fields(F& f, UnlocksConfig& c) {
    f("EarlierUnlockModesEnabled", c.EarlierUnlockModesEnabled).Under("Game Modes").Remote();
    f("EarlierUnlockModesItemsCollectedRequirement", c.EarlierUnlockModesItemsCollectedRequirement).Remote();
    f("EarlierUnlockNextMapEnabled", c.EarlierUnlockNextMapEnabled).Remote();
    f("EarlierNextMapItemsCollectedRequirement", c.EarlierNextMapItemsCollectedRequirement).Remote();
    f("EliteHuntEnabled", c.EliteHuntEnabled).Under("Experiments").Remote();
    f("EliteHuntVersion", c.EliteHuntVersion).Remote();
    f("EliteHuntUnlockMapsCount", c.EliteHuntUnlockMapsCount).Remote();
}
