// What can be tuned of the jumble: its board, its clock, its score and how its stages grow.
#pragma once

#include <vector>

#include "base/math/curve.h"
#include "base/math/math.h"
#include "base/records/asset_ref.h"

struct GameModeData;

struct JumbleCategoryDifficultyAtStage {
    int StageIndex = 0;                        // the last stage to which the row applies
    float IdealNormalizedAmountToCollect = 0;  // the share of a category's items that is asked for
};

struct TrovaraJumbleConfig {
    bool IsJumbleEnabled = false;
    AssetRef<GameModeData> JumbleMode;

    int JumblePixelSizeReference = 0;  // packing pixels per world unit
    Vec2 JumbleBoardSize;              // in world units; a landscape screen has it lying on its side
    float JumbleItemScaleMultiplier = 0;
    float JumbleItemMinRectSize = 0, JumbleItemMaxRectSize = 0;  // of an item's width, in packing pixels
    int JumbleItemPadding = 0;

    // All times are in seconds.
    int JumbleInitialTimer = 0;  // also the most that the timer can hold
    int JumbleTimerPenaltyWrongTap = 0;
    int JumbleBonusTimerItemCollected = 0;
    std::vector<int> JumbleBonusTimerAtNewStageProgression;  // by the finished stage; the last entry repeats
    int JumbleTimerSecondsToAddWithBooster = 0;

    int JumbleScorePerItemCollected = 0;
    Curve BetterThanXPercentCurve;  // from the normalised score to a percentage
    int MinScoreForMinPercentage = 0, MaxScoreForMaxPercentage = 0;

    int JumbleReshuffleStageInterval = 0;  // 0 means never
    int JumbleTwoStepsPerStageUnlockAtStageIndex = 0;
    int JumbleTwoRequirementStageIndexUnlockThreshold = 0;
    int JumbleItemNameRequirementTypeStageIndexUnlockThreshold = 0;
    int JumbleItemNameWeightedChance = 0, JumbleCategoryWeightedChance = 0;
    std::vector<::JumbleCategoryDifficultyAtStage> JumbleCategoryDifficultyAtStage;

    int JumbleInterstitialTimeInterval = 0;  // 0 means no interstitials
    int JumbleAnnouncementPopupUnlockItemCollected = 0;
    int JumbleAnnouncementPopupForExistingUserAfterCollectedAmount = 0;
    std::vector<int> JumbleStarRewardScores;
};

template <class F>
void Fields(F& f, JumbleCategoryDifficultyAtStage& d) {
    f("StageIndex", d.StageIndex);
    f("IdealNormalizedAmountToCollect", d.IdealNormalizedAmountToCollect);
}

template <class F>
void Fields(F& f, TrovaraJumbleConfig& c) {
    f("IsJumbleEnabled", c.IsJumbleEnabled).Under("Config").Remote();
    f("JumbleMode", c.JumbleMode);
    f("JumblePixelSizeReference", c.JumblePixelSizeReference).Under("Board");
    f("JumbleBoardSize", c.JumbleBoardSize);
    f("JumbleItemScaleMultiplier", c.JumbleItemScaleMultiplier).Under("Items");
    f("JumbleItemMinRectSize", c.JumbleItemMinRectSize);
    f("JumbleItemMaxRectSize", c.JumbleItemMaxRectSize);
    f("JumbleItemPadding", c.JumbleItemPadding);
    f("JumbleInitialTimer", c.JumbleInitialTimer).Under("Timer").Remote().Positive();
    f("JumbleTimerPenaltyWrongTap", c.JumbleTimerPenaltyWrongTap).Remote().NotNegative();
    f("JumbleBonusTimerItemCollected", c.JumbleBonusTimerItemCollected).Remote().NotNegative();
    f("JumbleBonusTimerAtNewStageProgression", c.JumbleBonusTimerAtNewStageProgression);
    f("JumbleTimerSecondsToAddWithBooster", c.JumbleTimerSecondsToAddWithBooster);
    f("JumbleScorePerItemCollected", c.JumbleScorePerItemCollected).Under("Score").Remote().NotNegative();
    f("BetterThanXPercentCurve", c.BetterThanXPercentCurve);
    f("MinScoreForMinPercentage", c.MinScoreForMinPercentage);
    f("MaxScoreForMaxPercentage", c.MaxScoreForMaxPercentage);
    f("JumbleReshuffleStageInterval", c.JumbleReshuffleStageInterval).Under("Progression");
    f("JumbleTwoStepsPerStageUnlockAtStageIndex", c.JumbleTwoStepsPerStageUnlockAtStageIndex);
    f("JumbleTwoRequirementStageIndexUnlockThreshold", c.JumbleTwoRequirementStageIndexUnlockThreshold);
    f("JumbleItemNameRequirementTypeStageIndexUnlockThreshold",
      c.JumbleItemNameRequirementTypeStageIndexUnlockThreshold);
    f("JumbleItemNameWeightedChance", c.JumbleItemNameWeightedChance);
    f("JumbleCategoryWeightedChance", c.JumbleCategoryWeightedChance);
    f("JumbleCategoryDifficultyAtStage", c.JumbleCategoryDifficultyAtStage);
    f("JumbleInterstitialTimeInterval", c.JumbleInterstitialTimeInterval).Under("Interstitial").Remote();
    f("JumbleAnnouncementPopupUnlockItemCollected", c.JumbleAnnouncementPopupUnlockItemCollected)
        .Under("Announcement")
        .Remote();
    f("JumbleAnnouncementPopupForExistingUserAfterCollectedAmount",
      c.JumbleAnnouncementPopupForExistingUserAfterCollectedAmount);
    f("JumbleStarRewardScores", c.JumbleStarRewardScores).Under("Star Reward Scores");
}
