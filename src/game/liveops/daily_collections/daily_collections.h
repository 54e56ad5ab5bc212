// The daily set: after a few finds on each new day, several things of one kind appear on the classic map in play. They
// follow the player to other maps, and a set that was begun is finished before the next one starts.
#pragma once

#include "ecs/feature.h"
#include "game/model/products/consumable_data.h"
#include "game/modes/wanted/quest_rules.h"

class AssetFiles;
class Problems;
class Registry;

struct DailyCollectionQuestData {
    std::string ID;  // must be the item's, because a find flies to the card with that id
    AssetRef<::ItemData> ItemData;
    int Amount = 0;
    std::vector<ProductReward> Rewards;
};

struct TrovaraDailyCollectionsConfig : QuestRotationConfig<DailyCollectionQuestData> {};

// The numbers are saved. Completed comes before WaitingNextDay: the reward is paid, but the player has not seen it.
enum class DailyCollectionState { WaitingItemCollection, ActiveWaitingForSpawn, Active, WaitingNextDay, Completed };

// Absent until the feature is unlocked.
struct DailyCollectionsState {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "DailyCollectionsState", .Unique = true};
    DailyCollectionState Value = {};
};
struct DailyCollectionsLeftToCollectForNextQuest {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "DailyCollectionsLeftToCollectForNextQuest", .Unique = true};
    int Value = 0;
};
// Present from the start of a set until the day after it.
struct DailyCollectionsActiveQuest {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "DailyCollectionsActiveQuest",
                                  .Unique = true,
                                  .Events = {{On::Added, 52}, {On::Removed, 53}}};
    const DailyCollectionQuestData* QuestData = nullptr;
    int TotalToCollectAmount = 0, CollectedAmount = 0;
};
struct DailyCollectionsShowTutorialTooltip {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "DailyCollectionsShowTutorialTooltip",
                                  .Unique = true,
                                  .Events = {{On::Added, 54}, {On::Removed, 55}}};
};

// These mark a thing of the set on the map, and the popup with the reward.
struct DailyCollectionsCollectableItem {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "DailyCollectionsCollectableItem"};
    const ::ItemData* ItemData = nullptr;
};
struct DailyCollectionsCompletedPopup {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "DailyCollectionsCompletedPopup"};
};

namespace DailyCollectionsService {

bool IsDailyCollectionsEnabled();  // by the configuration, or by any purchase
bool AreDailyCollectionItemsSpawnableOnPlayingMap();
DailyCollectionState GetState();
void MarkRewardSeen();

}  // namespace DailyCollectionsService

class DailyCollectionsFeature : public Feature {
public:
    DailyCollectionsFeature();
};

inline constexpr const char* DailyCollectionCardTemplate = "CollectableGroupProgressView_DailyCollectionItem";

void RegisterDailyCollections(Registry& registry);
void CheckDailySets(const AssetFiles& assets, Problems& problems);

template <class F>
void Fields(F& f, DailyCollectionQuestData& q) {
    f("ID", q.ID);
    f("ItemData", q.ItemData);
    f("Amount", q.Amount);
    f("Rewards", q.Rewards);
}
template <class F>
void Fields(F& f, TrovaraDailyCollectionsConfig& c) {
    RotationFields(f, c);
}
