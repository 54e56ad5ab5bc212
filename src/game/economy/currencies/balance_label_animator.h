// How balance labels animate. Read from content/config/CurrencyBalanceLabelAnimationConfig.json.
#pragma once

// Times are in seconds and distances in canvas units.
struct CurrencyBalanceLabelAnimator {
    // The count time also holds for changes without particles, such as a plain set of the balance.
    // The fade time runs on the real clock, and an instant show or hide skips it.
    float LabelCountAnimationDuration = 0.5f, LabelShowHideAnimationDuration = 0.3f;
    // Also limits how far the icon swells, however many flights land together: with the defaults
    // the label stops it at a scale of 1 + 30 * 0.01 = 1.3.
    int FlyingCurrencyMaxAmount = 30;
    float FlyingCurrencyCollectSpawnDuration = 0.5f, FlyingCurrencyCollectFlyDuration = 0.6f;
    float FlyingCurrencyCollectMaxDelay = 0.25f;
    float FlyingCurrencyCollectCurveFactor = 0.25f;  // the sideways bend of the path
    float FlyingCurrencyLabelScaleBump = 0.01f;      // how much each arriving particle enlarges the icon
    float FlyingCurrencyCollectParticleSpread = 200;
    float FlyingCurrencyMaxRotationPerSecond = 400;  // in degrees; negative for no spin
    // Leaves the icon's limit alone, which is taken from FlyingCurrencyMaxAmount for spending as
    // well.
    int FlyingCurrencySpendMaxAmount = 10;
    float FlyingCurrencySpendParticleSpread = 50;
    float FlyingCurrencySpendDuration = 0.5f, FlyingCurrencySpendMaxDelay = 0.3f;
    float FlyingCurrencySpendOffset = 30;  // the upward drift
    float FlyingCurrencySize = 82;
};

// Pairs each member with its key in the config file and leaves the work to the visitor f. A new
// member needs a line here too, or no visitor meets it.
template <class F>
void Fields(F& f, CurrencyBalanceLabelAnimator& a) {
    f("LabelCountAnimationDuration", a.LabelCountAnimationDuration);
    f("LabelShowHideAnimationDuration", a.LabelShowHideAnimationDuration);
    f("FlyingCurrencyMaxAmount", a.FlyingCurrencyMaxAmount);
    f("FlyingCurrencyCollectSpawnDuration", a.FlyingCurrencyCollectSpawnDuration);
    f("FlyingCurrencyCollectFlyDuration", a.FlyingCurrencyCollectFlyDuration);
    f("FlyingCurrencyCollectMaxDelay", a.FlyingCurrencyCollectMaxDelay);
    f("FlyingCurrencyCollectCurveFactor", a.FlyingCurrencyCollectCurveFactor);
    f("FlyingCurrencyLabelScaleBump", a.FlyingCurrencyLabelScaleBump);
    f("FlyingCurrencyCollectParticleSpread", a.FlyingCurrencyCollectParticleSpread);
    f("FlyingCurrencyMaxRotationPerSecond", a.FlyingCurrencyMaxRotationPerSecond);
    f("FlyingCurrencySpendMaxAmount", a.FlyingCurrencySpendMaxAmount);
    f("FlyingCurrencySpendParticleSpread", a.FlyingCurrencySpendParticleSpread);
    f("FlyingCurrencySpendDuration", a.FlyingCurrencySpendDuration);
    f("FlyingCurrencySpendMaxDelay", a.FlyingCurrencySpendMaxDelay);
    f("FlyingCurrencySpendOffset", a.FlyingCurrencySpendOffset);
    f("FlyingCurrencySize", a.FlyingCurrencySize);
}
