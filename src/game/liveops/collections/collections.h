// The album. Once it is unlocked, the first find of a listed kind fills its place. A full set gives a badge and coins.
#pragma once

#include "ecs/feature.h"
#include "game/modes/wanted/quest_rules.h"

class AssetFiles;
class Problems;
struct Picture;
struct WorldData;

struct CollectionQuestItem {
    AssetRef<::ItemData> ItemData;
    AssetRef<::WorldData> WorldData;  // where to look for it
    AssetRef<Picture> Icon;           // of the interface's set, since the item's own is loaded only with its world
};

// One set.
struct CollectionQuest {
    std::string Id;     // used in saved keys
    std::string Name;   // reported to analytics
    std::string Title;  // the key of a text
    AssetRef<Picture> Badge;
    std::vector<CollectionQuestItem> ItemsOnCollection;
};

struct TrovaraCollectionsConfig : UnlockByFindsConfig {
    std::vector<AssetRef<CollectionQuest>> Quests;
};

struct CollectionMapItem {
    const CollectionQuest* Quest = nullptr;
    const CollectionQuestItem* Item = nullptr;
};

struct CollectionsActivated {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "CollectionsActivated", .Unique = true, .Events = {{On::Added, 25}}};
};
// The places of the album that a find on the current map can fill.
struct CollectionItemsAvailableOnMap {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "CollectionItemsAvailableOnMap", .Unique = true, .EndsWithMap = true};
    std::vector<CollectionMapItem> Value;
};
struct CollectionsTotalQuestItemCount {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "CollectionsTotalQuestItemCount", .Unique = true};
    int Value = 0;
};
struct CollectionsTotalUncollectedQuestItemCount {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "CollectionsTotalUncollectedQuestItemCount", .Unique = true};
    int Value = 0;
};
// The album opens at this set, unless another one has a badge to claim.
struct LastCollectionItemCollectedOnQuest {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "LastCollectionItemCollectedOnQuest", .Unique = true};
    const CollectionQuest* Value = nullptr;
};
// On the entity of the album's popup.
struct CollectionsProgressPopupUIView {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "CollectionsProgressPopupUIView"};
};
// On the entity of a banner.
struct CollectionsBanner {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "CollectionsBanner"};
    CollectionMapItem Value;
};

// Opens the album.
struct CollectionsRequestProgressPopup {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "CollectionsRequestProgressPopup", .Unique = true};
};

// These live one frame. A view reads the state when it links.
struct CollectionsAnyRewardStateChanged {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "CollectionsAnyRewardStateChanged",
                                  .Unique = true,
                                  .Events = {{On::Added, 26}},
                                  .Cleanup = {Ends::Entity, 121}};
};
struct CollectionsBannerRequest {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "CollectionsBannerRequest",
                                  .Events = {{On::Added, 27}},
                                  .Cleanup = {Ends::Entity, 122}};
    const CollectionQuest* Quest = nullptr;
    const CollectionQuestItem* CollectedItem = nullptr;
};
struct CollectionsProgressPopupRefreshRequest {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "CollectionsProgressPopupRefreshRequest",
                                  .Unique = true,
                                  .Events = {{On::Added, 28}},
                                  .Cleanup = {Ends::Entity, 123}};
};

namespace CollectionsService {

bool IsActive();  // it is switched on, and the player has been told of it

bool IsCollected(const CollectionQuestItem& item);
int NumberOfUncollectedItems(const CollectionQuest& quest);
bool IsClaimed(const CollectionQuest& quest);
bool CanClaim(const CollectionQuest& quest);
const CollectionQuest* FirstClaimableQuest();  // null if there is none
int BadgeCoins();

// Fills a place, unless it is filled already.
void Collect(CollectionMapItem place, bool isAdUnlock);

// Saves and reports the claim. Call it together with the payment, so that both are in one save.
void MarkClaimed(const CollectionQuest& quest);

}  // namespace CollectionsService

class CollectionsFeature : public Feature {
public:
    CollectionsFeature();
};

void CheckAlbum(const AssetFiles& assets, Problems& problems);

template <class F>
void Fields(F& f, CollectionQuestItem& i) {
    f("ItemData", i.ItemData);
    f("WorldData", i.WorldData);
    f("Icon", i.Icon);
}
template <class F>
void Fields(F& f, CollectionQuest& q) {
    f("Id", q.Id);
    f("Name", q.Name);
    f("Title", q.Title);
    f("Badge", q.Badge);
    f("ItemsOnCollection", q.ItemsOnCollection);
}
template <class F>
void Fields(F& f, TrovaraCollectionsConfig& c) {
    UnlockFields(f, c);
    f("Quests", c.Quests);
}
