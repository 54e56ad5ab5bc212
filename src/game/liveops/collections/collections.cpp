/*
 * Keeps an album of collection sets that fill up as the player finds items on maps. Saved flags
 * per item and per set hold the progress, and the totals kept in the game context are recounted
 * from them. The album opens through a map popup once enough has been found, and earlier finds are
 * then credited. After that each map gets a list of the album items on it, and a find on that list
 * goes through Collect and leads to a banner or, if it completes a set, to the progress popup.
 */
#include "game/liveops/collections/collections.h"

#include "app/config/config.h"
#include "ecs/reactive.h"
#include "game/economy/automatic_popups/automatic_popups.h"
#include "game/economy/coins/coins_service.h"
#include "game/economy/rewards/reward_check.h"
#include "game/economy/tracking/trovara_tracking.h"
#include "game/map/finds.h"
#include "game/map/map_queries.h"
#include "game/map/map_records.h"
#include "game/map/sessions/calm_moment.h"
#include "game/model/items/item_data.h"
#include "game/model/items/items.h"
#include "game/model/menus/ui_slots.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/map_user_data.h"
#include "game/model/worlds/world_data.h"
#include "ui/views/create_view.h"

using namespace CollectionsService;

namespace {

const FindsCountdown Unlock{"Game.Trovara.Collections.UnlockAt"};
// The saved side of CollectionsActivated. IsActive reads only the component, so the two are set
// together on activation and the component is restored from here at load.
const Persistent<bool> WasActivated{"Game.Trovara.Collections.Activated"};
// Kept by item and not by set, so one find counts in every set that lists the item. A changed id
// would lose the progress saved under the old one.
const Persistent<bool> ItemCollected{"Game.Trovara.Collections.Item.{0}.Collected"};  // the item's id
const Persistent<bool> BadgeClaimed{"Game.Trovara.Collections.Set.{0}.Claimed"};      // the set's id

using Batch = std::span<const GameEntity>;

const TrovaraCollectionsConfig& Settings() { return Config<TrovaraCollectionsConfig>(); }
// An album without sets counts as switched off.
bool IsEnabled() { return Settings().IsEnabled && !Settings().Quests.empty(); }

bool IsAvailableInCurrentMode() {
    const GameModeData* mode = GetCurrentMode();
    return mode && IsMainMode(mode->Type) && !mode->HasTimer && !mode->HideCollectionsButton;
}
bool IsInPlay() { return IsActive() && IsAvailableInCurrentMode(); }

// Counts places in sets, so an item that two sets list counts twice. Two sets of 5 and 6 items
// with 2 and 6 still to find give 11 and 8.
void UpdateTotals() {
    int all = 0, missing = 0;
    for (const AssetRef<CollectionQuest>& quest : Settings().Quests) {
        all += static_cast<int>(quest->ItemsOnCollection.size());
        missing += NumberOfUncollectedItems(*quest);
    }
    Game().Replace(CollectionsTotalQuestItemCount{all});
    Game().Replace(CollectionsTotalUncollectedQuestItemCount{missing});
}

bool WasFoundInItsWorld(const CollectionQuestItem& item) {
    const MapData* map = ClassicMap(*item.WorldData);
    if (!map) return false;
    // A completed map settles it without a look at the finds of its areas.
    if (IsCompleted(*map)) return true;
    return std::ranges::any_of(map->Areas, [&](const AssetRef<AreaData>& area) {
        const std::vector<CollectedItemData> found = CollectedItems(map->Id, area->Id);
        return std::ranges::count(found, item.ItemData->Id, &CollectedItemData::Id) > 0;
    });
}

// What was found before the album opened counts too, since its world may have been completed.
void CountEarlierFinds() {
    for (const AssetRef<CollectionQuest>& quest : Settings().Quests) {
        // Taken before the flags change, so that the badge is tracked only when this call
        // completes the set. A set that goes from 2 missing to 0 is tracked now; at the next load
        // it starts at 0 and is passed over.
        const int missing = NumberOfUncollectedItems(*quest);
        for (const CollectionQuestItem& item : quest->ItemsOnCollection) {
            // Sets the flag directly instead of calling Collect, so old finds bring no tracking
            // for single items. The totals are recounted once at the end.
            if (!IsCollected(item) && WasFoundInItsWorld(item)) ItemCollected[item.ItemData->Id].Set(true);
        }
        if (missing > 0 && CanClaim(*quest)) TrackTrovaraCollectionBadgeReceived(quest->Name);
    }
    UpdateTotals();
}

class InitializeCollectionsSystem {
public:
    void Initialise() {
        // On a map the button also depends on the mode, while the home screen asks only whether
        // the album is open.
        AddToSlot({.Slot = UiSlot::HudLeft, .Template = "AlbumButton", .Order = 20, .IsShown = IsInPlay});
        AddToSlot({.Slot = UiSlot::HomeButtons, .Template = "AlbumButton", .Order = 30, .IsShown = IsActive});
        // The flags are part of the user data, so nothing can be read before it has loaded. The
        // component must be restored before IsActive is asked, or the earlier finds would be
        // skipped.
        The<UserData>().WhenLoaded(life, [] {
            Settings().StartUnlock(Unlock);
            UpdateTotals();
            Game().Set<CollectionsActivated>(WasActivated.Get());
            if (IsActive()) CountEarlierFinds();  // for albums that opened before these were counted
        });
    }

private:
    Scope life{"album"};
};

struct CheckCollectionsActivationSystem {
    void Initialise() {
        AddMapPopup({.Template = "CollectionsTutorialPopup", .IsDue = IsDue, .Open = Activate, .AtMapStart = true});
    }

    // Turns false as soon as Activate has run, since IsActive is then true, so the tutorial comes
    // once.
    static bool IsDue() {
        return IsEnabled() && !IsActive() && IsAvailableInCurrentMode() &&
               Unlock.IsUnlocked(Settings().UnlockItemsCollected);
    }

    // The album is marked open before the rest, because the buttons ask IsActive when the slots
    // are refreshed. Earlier finds are counted before the popup is created, so the album is up to
    // date by then.
    static void Activate() {
        GameContext& game = Game();
        WasActivated.Set(true);
        game.Set<CollectionsActivated>(true);
        CountEarlierFinds();
        TrackTrovaraCollectionsUnlocked(TotalFinds());
        RefreshUiSlots();
        CreateGamePopup("CollectionsTutorialPopup");
    }
};

struct UpdateCollectionItemsAvailableOnMapSystem : Reactive {
    UpdateCollectionItemsAvailableOnMapSystem()
        : Reactive(Added<MapPopulated>(), [](GameEntity) {
              std::vector<CollectionMapItem> places;
              for (const AssetRef<CollectionQuest>& quest : Settings().Quests) {
                  for (const CollectionQuestItem& item : quest->ItemsOnCollection) {
                      // Both pointers lead into the loaded sets, so these must stay in place for
                      // as long as the map's list is used.
                      if (FindItemDataById(item.ItemData->Id)) places.push_back({quest.Get(), &item});
                  }
              }
              Game().Replace(CollectionItemsAvailableOnMap{std::move(places)});
          }) {}
};

// A set that the map's last find completes is announced only by the album's button.
struct UpdateCollectionItemCollectedSystem : Reactive {
    UpdateCollectionItemCollectedSystem()
        : Reactive(
              Added<Collected>(), [](GameEntity item) { return IsItemFind(item) && IsInPlay(); },
              [this](GameEntity item) { Count(item.Get<ItemId>().Value); }) {}

    // Credits a find to the first set on the map's list that has the item. Items outside the album
    // and items already collected change nothing, so finding a second copy has no effect.
    void Count(const std::string& itemId) {
        GameContext& game = Game();
        const auto* available = game.Find<CollectionItemsAvailableOnMap>();
        if (!available) return;
        const auto found = std::ranges::find_if(
            available->Value, [&](const CollectionMapItem& place) { return place.Item->ItemData->Id == itemId; });
        if (found == available->Value.end() || IsCollected(*found->Item)) return;
        const CollectionMapItem place = *found;
        Collect(place, false);
        if (CanClaim(*place.Quest)) {
            // One wait is enough for several sets, because the callback looks for any set that can
            // be claimed.
            if (waiting.IsRunning()) return;
            waiting = RunWhenCalm(SecondsAfterFind, [] {
                // Asked again after the wait, as the badge may have been claimed in the meantime.
                if (FirstClaimableQuest()) Game().Set<CollectionsRequestProgressPopup>(true);
            });
        } else if (!game.Has<MapComplete>()) {
            // Only a find that leaves the set unfinished gets a banner, and none is shown once the
            // map is complete.
            game.Create(CollectionsBannerRequest{place.Quest, place.Item});
        }
    }

    // Kept so that Count can tell whether a popup is already on its way.
    Task<> waiting;
};

struct ShowCollectionsBannerSystem : Reactive {
    ShowCollectionsBannerSystem()
        : Reactive(Added<CollectionsBannerRequest>(), [](GameEntity entity) {
              const CollectionsBannerRequest request = entity.Get<CollectionsBannerRequest>();
              SlideInBanner("CollectionItemFoundBannerView")
                  .Add(CollectionsBanner{{request.Quest, request.CollectedItem}});
          }) {}
};

struct ShowCollectionsProgressPopupSystem : Reactive {
    ShowCollectionsProgressPopupSystem()
        : Reactive(Added<CollectionsRequestProgressPopup>(), [](GameEntity) {
              GameContext& game = Game();
              // Lowered at once, so that the next request is an addition again and wakes this
              // system.
              game.Set<CollectionsRequestProgressPopup>(false);
              // A popup that is already being destroyed does not count as open, so a new one is
              // created instead of asking the old one to refresh.
              if (game.Group(All<CollectionsProgressPopupUIView>().None<Destroyed>()).IsEmpty()) {
                  CreateGamePopup("CollectionsProgressPopup", CollectionsProgressPopupUIView{});
              } else {
                  game.Set<CollectionsProgressPopupRefreshRequest>(true);
              }
          }) {}
};

// The check of the maps makes sure that each item of a map's list is hidden there.
bool IsHiddenIn(const WorldData& world, const ItemData& item) {
    return std::ranges::any_of(world.Maps, [&](const AssetRef<MapData>& map) {
        return map.Get() && map->ItemsRef.Get() && FindItem(*map->ItemsRef, item.Id);
    });
}

Faults FaultsOf(const CollectionQuest& quest) {
    Faults faults;
    if (quest.Id.empty() || quest.Title.empty() || quest.ItemsOnCollection.empty()) {
        faults.emplace_back("needs an Id, a Title and ItemsOnCollection");
    }
    // Compares addresses, so the set must be the very object that the config refers to.
    if (std::ranges::find(Settings().Quests, &quest, &AssetRef<CollectionQuest>::Get) == Settings().Quests.end()) {
        faults.emplace_back("the album does not show it: it is not among the Quests of config/TrovaraCollections.json");
    }
    for (const CollectionQuestItem& item : quest.ItemsOnCollection) {
        // An item or world that does not resolve ends up in the same message as one that is not
        // hidden, and the keys tell which was meant. The order of the tests keeps null from being
        // dereferenced.
        if (item.ItemData.Get() && item.WorldData.Get() && IsHiddenIn(*item.WorldData, *item.ItemData)) continue;
        faults.push_back(fmt::format("no map of the world '{}' hides '{}'", item.WorldData.Key, item.ItemData.Key));
    }
    return faults;
}

}  // namespace

namespace CollectionsService {

bool IsActive() { return IsEnabled() && Game().Has<CollectionsActivated>(); }

bool IsCollected(const CollectionQuestItem& item) { return ItemCollected[item.ItemData->Id].Get(); }

// An empty set has 0 missing items, and CanClaim then treats it as complete.
int NumberOfUncollectedItems(const CollectionQuest& quest) {
    return static_cast<int>(std::ranges::count(quest.ItemsOnCollection, false, IsCollected));
}

bool IsClaimed(const CollectionQuest& quest) { return BadgeClaimed[quest.Id].Get(); }
bool CanClaim(const CollectionQuest& quest) { return NumberOfUncollectedItems(quest) == 0 && !IsClaimed(quest); }

// With several complete sets, the order in the config decides.
const CollectionQuest* FirstClaimableQuest() {
    for (const AssetRef<CollectionQuest>& quest : Settings().Quests) {
        if (CanClaim(*quest)) return quest.Get();
    }
    return nullptr;
}

int BadgeCoins() {
    return IsCurrenciesEnabledIn(SideMode::Collections) ? GetCurrencyRewardAmount(SideMode::Collections) : 0;
}

// Does nothing for an item that is already collected, so no find is tracked twice. The flag is
// saved first, since the totals and the number missing are both counted from it, and the totals
// are updated before the tracking reads them. The last item of a set gives 0 missing and so also
// tracks the badge as received.
void Collect(CollectionMapItem place, bool isAdUnlock) {
    if (IsCollected(*place.Item)) return;
    GameContext& game = Game();
    ItemCollected[place.Item->ItemData->Id].Set(true);
    game.Replace(LastCollectionItemCollectedOnQuest{place.Quest});
    UpdateTotals();

    const int missing = NumberOfUncollectedItems(*place.Quest);
    TrackTrovaraCollectionItemCollected(
        *place.Item->ItemData,
        {.Name = place.Quest->Name,
         .UncollectedItems = missing,
         .Items = static_cast<int>(place.Quest->ItemsOnCollection.size()),
         .TotalUncollectedItems = game.Get<CollectionsTotalUncollectedQuestItemCount>().Value,
         .TotalItems = game.Get<CollectionsTotalQuestItemCount>().Value},
        isAdUnlock);
    if (missing == 0) TrackTrovaraCollectionBadgeReceived(place.Quest->Name);
    // An item unlocked by an ad reports a change even when its set is still incomplete.
    if (missing == 0 || isAdUnlock) game.Set<CollectionsAnyRewardStateChanged>(true);
}

// Once the flag is saved, CanClaim is false for this set and FirstClaimableQuest moves on to the
// next. This function neither checks CanClaim nor hands out BadgeCoins itself.
void MarkClaimed(const CollectionQuest& quest) {
    BadgeClaimed[quest.Id].Set(true);
    TrackTrovaraCollectionBadgeClaimed(quest.Name);
    Game().Set<CollectionsAnyRewardStateChanged>(true);
}

}  // namespace CollectionsService

CollectionsFeature::CollectionsFeature() : Feature("CollectionsFeature") {
    Add<InitializeCollectionsSystem>();
    Add<UpdateCollectionItemsAvailableOnMapSystem>();
    Add<UpdateCollectionItemCollectedSystem>();
    Add<CheckCollectionsActivationSystem>();
    Add<ShowCollectionsBannerSystem>();
    Add<ShowCollectionsProgressPopupSystem>();
}

// FaultsOf also looks into the album's config, so that has to be available when the check runs.
void CheckAlbum(const AssetFiles& assets, Problems& problems) { CheckEach(assets, problems, FaultsOf); }
