// What the runaways, the daily set and the album have in common: when they unlock, and how their quests take turns.
#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "base/records/asset_ref.h"
#include "game/map/map_service.h"
#include "game/map/progress/find_counters.h"

struct UnlockByFindsConfig {
    bool IsEnabled = false;
    int UnlockItemsCollected = 0;
    int UnlockItemsCollectedForExistingUser = 0;  // more finds, for a player who is past that total already

    void StartUnlock(const FindsCountdown& unlock) const {
        unlock.StartUnlock(UnlockItemsCollected, UnlockItemsCollectedForExistingUser);
    }
};

template <class Quest>
struct QuestRotationConfig : UnlockByFindsConfig {
    int ItemsToCollectForNextQuest = 0;
    std::vector<GameMode> SupportedGameModes;
    std::vector<AssetRef<Quest>> Quests;  // they come in turn

    bool SupportsCurrentMap() const { return std::ranges::any_of(SupportedGameModes, IsPlayerOnMapOfMode); }

    // The quest after this one, round and round. The first one follows null.
    const Quest& After(const Quest* quest) const {
        const auto found = std::ranges::find(Quests, quest, &AssetRef<Quest>::Get);
        return Quests.end() - found > 1 ? *found[1] : *Quests.front();
    }
};

template <class F>
void UnlockFields(F& f, UnlockByFindsConfig& c) {
    f("IsEnabled", c.IsEnabled).Remote();
    f("UnlockItemsCollected", c.UnlockItemsCollected).Remote();
    f("UnlockItemsCollectedForExistingUser", c.UnlockItemsCollectedForExistingUser).Remote();
}
template <class F, class Quest>
void RotationFields(F& f, QuestRotationConfig<Quest>& c) {
    UnlockFields(f, c);
    f("ItemsToCollectForNextQuest", c.ItemsToCollectForNextQuest).Remote();
    f("SupportedGameModes", c.SupportedGameModes);
    f("Quests", c.Quests);
}
