// What is authored for the hunt frenzy. A quest is a series of stages, which the code and the saves call events.
#pragma once

#include <string>
#include <vector>

#include "base/math/math.h"
#include "base/records/asset_ref.h"
#include "game/model/items/item_data.h"
#include "game/model/products/weighted_amount.h"

class View;
struct HuntFrenzyQuestData;

// The difficulty of a stage. The stage's position in its quest selects it.
struct HuntFrenzyEventConfigurationData {
    float EventDurationInSeconds = 0;
    int TotalItemsToCollect = 0;
};

struct HuntFrenzyEventData {
    std::string ID;  // unique over all quests; used in saved keys
    AssetRef<HuntFrenzyQuestData> QuestData;
    AssetRef<::ItemData> ItemData;

    const HuntFrenzyEventConfigurationData& EventConfiguration() const;
    int TotalItemsToCollect() const { return EventConfiguration().TotalItemsToCollect; }
    float EventDurationInSeconds() const;  // on the map in play
    int GetAmountOfItemsToSpawn() const;

    bool IsStarted() const;
    bool IsCompleted() const;
    bool IsStartedAndUncompleted() const { return IsStarted() && !IsCompleted(); }
};

struct HuntFrenzyQuestData {
    std::string ID;
    std::vector<HuntFrenzyEventData> EventsData;

    bool IsQuestCompleted() const;  // also true without events
    bool IsQuestStarted() const;
    bool IsQuestStartedAndUncompleted() const { return IsQuestStarted() && !IsQuestCompleted(); }
    int TryGetIndexOf(const HuntFrenzyEventData& event) const;    // -1 if it is not in this quest
    const HuntFrenzyEventData* GetFirstUncompletedEvent() const;  // logs an error and returns null if there is none
};

struct HuntFrenzyQuestReward {
    std::vector<ProductRewardRandomWeighted> HuntFrenzyQuestRewards;
};

struct TrovaraHuntFrenzyConfig {
    bool IsHuntFrenzyFeatureEnabled = false;
    std::vector<AssetRef<HuntFrenzyQuestData>> HuntFrenzyQuests;
    bool IsHuntFrenzyOnHardMode = false;
    bool DoubleChestRewardRVEnabled = false;
    int HuntFrenzyInitialEventStartAtCollectedAmount = 0, HuntFrenzyNextEventsStartAtCollectedAmount = 0;
    float HuntFrenzyExtraItemsSpawnMultiplier = 1;           // copies on the map for each item that is required
    float HuntFrenzyWidgetVisibleDurationOnEventFailed = 0;  // seconds
    int HuntFrenzyQuestRewardsVersion = 0;                   // an index into HuntFrenzyQuestRewards
    std::vector<HuntFrenzyQuestReward> HuntFrenzyQuestRewards;
    std::vector<HuntFrenzyEventConfigurationData> EventConfigurationStepsEasy, EventConfigurationStepsHard;
    std::vector<int> EventDurationUnlockedAreasReduction;  // in percent, for 1, 2, 3 ... unlocked areas
    Color GreenColor, RedColor;
    int AlmostRunOutOfTimeThreshold = 0;  // seconds
    Color AlmostRunOutOfTimeColor;
    float HuntFrenzyPopupProgressCompletedDelay = 0;  // seconds
    AssetRef<::ChestDisplayData> ChestDisplayData;
    AssetRef<View> HuntFrenzyHomeConfirmPopupRef, HuntFrenzyTutorialPopupViewRef;
};

template <class F>
void Fields(F& f, HuntFrenzyEventConfigurationData& c) {
    f("EventDurationInSeconds", c.EventDurationInSeconds);
    f("TotalItemsToCollect", c.TotalItemsToCollect);
}
template <class F>
void Fields(F& f, HuntFrenzyEventData& e) {
    f("ID", e.ID);
    f("QuestData", e.QuestData);
    f("ItemData", e.ItemData);
}
template <class F>
void Fields(F& f, HuntFrenzyQuestData& q) {
    f("ID", q.ID);
    f("EventsData", q.EventsData);
}
template <class F>
void Fields(F& f, HuntFrenzyQuestReward& r) {
    f("HuntFrenzyQuestRewards", r.HuntFrenzyQuestRewards);
}
template <class F>
void Fields(F& f, TrovaraHuntFrenzyConfig& c) {
    f("IsHuntFrenzyFeatureEnabled", c.IsHuntFrenzyFeatureEnabled).Remote();
    f("HuntFrenzyQuests", c.HuntFrenzyQuests);
    f("IsHuntFrenzyOnHardMode", c.IsHuntFrenzyOnHardMode).Remote();
    f("DoubleChestRewardRVEnabled", c.DoubleChestRewardRVEnabled);
    f("HuntFrenzyInitialEventStartAtCollectedAmount", c.HuntFrenzyInitialEventStartAtCollectedAmount).Remote();
    f("HuntFrenzyNextEventsStartAtCollectedAmount", c.HuntFrenzyNextEventsStartAtCollectedAmount).Remote();
    f("HuntFrenzyExtraItemsSpawnMultiplier", c.HuntFrenzyExtraItemsSpawnMultiplier).Remote();
    f("HuntFrenzyWidgetVisibleDurationOnEventFailed", c.HuntFrenzyWidgetVisibleDurationOnEventFailed);
    f("HuntFrenzyQuestRewardsVersion", c.HuntFrenzyQuestRewardsVersion).Remote();
    f("HuntFrenzyQuestRewards", c.HuntFrenzyQuestRewards);
    f("EventConfigurationStepsEasy", c.EventConfigurationStepsEasy);
    f("EventConfigurationStepsHard", c.EventConfigurationStepsHard);
    f("EventDurationUnlockedAreasReduction", c.EventDurationUnlockedAreasReduction);
    f("GreenColor", c.GreenColor).Under("Visuals");
    f("RedColor", c.RedColor);
    f("AlmostRunOutOfTimeThreshold", c.AlmostRunOutOfTimeThreshold);
    f("AlmostRunOutOfTimeColor", c.AlmostRunOutOfTimeColor);
    f("HuntFrenzyPopupProgressCompletedDelay", c.HuntFrenzyPopupProgressCompletedDelay);
    f("ChestDisplayData", c.ChestDisplayData);
    f("HuntFrenzyHomeConfirmPopupRef", c.HuntFrenzyHomeConfirmPopupRef);
    f("HuntFrenzyTutorialPopupViewRef", c.HuntFrenzyTutorialPopupViewRef);
}
