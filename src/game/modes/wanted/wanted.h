// Wanted: after enough finds a poster announces a runaway, which hides on whichever classic map is played.
#pragma once

#include "ecs/feature.h"
#include "engine/canvas/widget.h"
#include "game/model/products/consumable_data.h"
#include "game/modes/wanted/quest_rules.h"

class AssetFiles;
class CollectableView;
class Problems;
class Registry;

struct WantedQuestData {
    std::string Id;                 // used in saves
    AssetRef<::ItemData> ItemData;  // the runaway on the map, and its name
    AssetRef<Picture> Portrait;
    std::string Story;       // the key of a text
    AssetRef<Picture> Logo;  // a sponsor's; may be empty
};

struct WantedConfig : QuestRotationConfig<WantedQuestData> {
    int SecondsToSkip = 0;  // of gameplay on maps where the runaway hides
    std::vector<ProductReward> PossibleRewards;
};

struct WantedActiveQuest {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "WantedActiveQuest",
                                  .Unique = true,
                                  .Events = {{On::Added, 271}, {On::Removed, 272}}};
    const WantedQuestData* Quest = nullptr;
    const MapData* SpawnMapData = nullptr;
    CollectableView* NullableWantedCharacterCollectable = nullptr;  // null while the runaway is on no map
};
struct WantedQuestActiveSeconds {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "WantedQuestActiveSeconds", .Unique = true};
    int Value = 0;
};
// Makes the poster on the HUD call for attention, until the player has opened it.
struct WantedQuestSkippable {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "WantedQuestSkippable", .Unique = true, .Events = {{On::Added, 274}}};
};
struct WantedCollectedItemsLeftForNextQuest {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "WantedCollectedItemsLeftForNextQuest", .Unique = true};
    int Value = 0;
};

enum class WantedResultType { Completed, Skipped };

// That of a completed quest stays until the player has seen the reward.
struct WantedQuestResult {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "WantedQuestResult", .Unique = true, .Events = {{On::Added, 273}}};
    WantedResultType ResultType = {};
    const WantedQuestData* QuestData = nullptr;
    const ProductReward* Reward = nullptr;  // null if the quest was skipped
};

// These mark the runaway on the map, its flight to the poster, and the popup with the poster.
struct WantedCollectableItem {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "WantedCollectableItem"};
    const WantedQuestData* QuestData = nullptr;
};
struct WantedFlyingElement {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "WantedFlyingElement"};
};
struct WantedProgressPopup {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "WantedProgressPopup"};
};
// The poster on the HUD.
struct WantedUIWidget {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "WantedUIWidget", .Unique = true};
    Widget Value;
};

namespace WantedService {

// Starts a sponsor's quest that the player has not had yet, or else the next regular one. It does nothing while a quest
// is active, or unless a supported map is played.
bool TryStartNextWantedQuest();

bool CanSkipQuest();
void DeactivateNotification();
void OpenPoster();
int CompletedQuestsCount();

}  // namespace WantedService

class WantedFeature : public Feature {
public:
    WantedFeature();
};

void RegisterWanted(Registry& registry);
void CheckWanted(const AssetFiles& assets, const std::string& file, const std::string& sponsorshipFile,
                 Problems& problems);

template <class F>
void Fields(F& f, WantedQuestData& q) {
    f("Id", q.Id);
    f("ItemData", q.ItemData);
    f("Portrait", q.Portrait);
    f("Story", q.Story);
    f("Logo", q.Logo);
}
template <class F>
void Fields(F& f, WantedConfig& c) {
    RotationFields(f, c);
    f("SecondsToSkip", c.SecondsToSkip).Remote();
    f("PossibleRewards", c.PossibleRewards);
}
