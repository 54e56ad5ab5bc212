// The darts booster. A section of content/config/Trovara.json.
#pragma once

// BuyDartsWithRv stands with the darts here, but Fields puts it under "Experiments".
struct DartsConfig {
    int DartsTargetsCount = 0;
    float DartsTargetAnimDuration = 0;
    float DartsTargetAnimSpeedMultiplier = 0;
    float DartsNextTargetDelay = 0;
    bool BuyDartsWithRv = false;

    // Read and shown, but without an effect.
    float DartsUnlockCollectCount = 0;
};

template <class F>
void Fields(F& f, DartsConfig& c) {
    f("DartsTargetsCount", c.DartsTargetsCount).Under("Darts").Remote();
    // Carries both marks: a remote value may arrive for it, but it changes nothing in the game.
    f("DartsUnlockCollectCount", c.DartsUnlockCollectCount).Remote().WithoutEffect();
    f("DartsTargetAnimDuration", c.DartsTargetAnimDuration);
    f("DartsTargetAnimSpeedMultiplier", c.DartsTargetAnimSpeedMultiplier);
    f("DartsNextTargetDelay", c.DartsNextTargetDelay);
    // ad_break_config.h uses the heading "Experiments" too, so a new name for it has to be changed
    // in both places.
    f("BuyDartsWithRv", c.BuyDartsWithRv).Under("Experiments").Remote();
}
