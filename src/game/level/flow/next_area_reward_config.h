// The booster that the player gets for opening an area. A section of content/config/Trovara.json.
#pragma once

// The probabilities are used as weights and need not add up to 100. With 30 for the magnifier and
// 10 each for the others, the magnifier comes in 3 of 5 draws, or in 3 of 4 while the compass is
// locked.
struct NextAreaRewardConfig {
    bool UnlockNextAreaPopupRewardEnabled = false;
    int UnlockNextAreaPopupRewardBoosterAmount = 0;
    int UnlockNextAreaPopupRewardMagnifierProbability = 0;
    int UnlockNextAreaPopupRewardCompassProbability = 0;
    int UnlockNextAreaPopupRewardHourglassProbability = 0;
};

// The strings are the keys in the configuration, so renaming a member must leave them as they are.
template <class F>
void Fields(F& f, NextAreaRewardConfig& c) {
    f("UnlockNextAreaPopupRewardEnabled", c.UnlockNextAreaPopupRewardEnabled).Under("Unlock Next Area Popup").Remote();
    f("UnlockNextAreaPopupRewardBoosterAmount", c.UnlockNextAreaPopupRewardBoosterAmount).Remote().NotNegative();
    f("UnlockNextAreaPopupRewardMagnifierProbability", c.UnlockNextAreaPopupRewardMagnifierProbability).Remote();
    f("UnlockNextAreaPopupRewardCompassProbability", c.UnlockNextAreaPopupRewardCompassProbability).Remote();
    f("UnlockNextAreaPopupRewardHourglassProbability", c.UnlockNextAreaPopupRewardHourglassProbability).Remote();
}
