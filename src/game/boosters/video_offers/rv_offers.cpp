/*
 * Takes a video offer from its request to the found item. One system requests offers after finds
 * that leave a single item of a group, another once per level on event maps after a set time. When
 * the offer entity exists, its countdown runs each device second until a click stops it and starts
 * the video. A rewarded video marks the offer, and the last system turns the mark into a find. The
 * systems share no state but records, and those for the event offers are set afresh at map start.
 */
#include "game/boosters/video_offers/rv_offers.h"

#include <algorithm>

#include "app/config/config.h"
#include "ecs/reactive.h"
#include "game/boosters/video_offers/rv_offer_config.h"
#include "game/map/camera/camera_records.h"
#include "game/map/device_time/device_time.h"
#include "game/map/finds.h"
#include "game/map/level_timer_records.h"
#include "game/map/loading/custom_level_provider.h"
#include "game/map/map_queries.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/map/tracking/level_tracking_info.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/progression/progression_service.h"
#include "services/ads/ad_service.h"
#include "ui/views/camera_record.h"
#include "ui/views/ui_view.h"

namespace {

// An offer is open only while it has both its item and its countdown, so removing the countdown is
// enough to close it for every user of this filter.
constexpr auto OpenOffers = All<RvOfferForCollectedItem, RvOfferButtonCountdown>().None<Destroyed>();

// Only finds in these modes can lead to an offer; event maps have their own system.
constexpr GameMode ModesWithOffers[] = {
    GameMode::Classic,      GameMode::EliteHunt,      GameMode::ClassicBlackAndWhite, GameMode::EliteHuntBlackAndWhite,
    GameMode::ClassicNight, GameMode::EliteHuntNight,
};

// Collects it as a tap would.
void FindItemOfGroup(const std::string& group) {
    // Locked areas are included, as the last item of a group may lie in one.
    const std::vector<GameEntity> left = GetUncollectedCollectablesByGroup(group, LockedAreas::Include);
    const GameModeData* mode = GetCurrentMode();
    // The player may have found the last item while the video ran; then there is nothing left to
    // do.
    if (left.empty() || !mode) return;
    const GameEntity item = left.front();
    item.Set<CollectableClicked>(true);
    // On a grey map the find takes colour, which the player should see.
    if (IsOnUnlockedArea(item) && ProgressionTypeOrDefault(mode->Type) == ProgressionType::BlackAndWhite) {
        Game().Holder<CameraRecord>().Replace(CameraTargetPosition{item.Get<Position3>().Value});
    }
}

Task<> WatchVideo(Scope& map, GameEntity offer, Widget button) {
    // Copied before the wait, because the offer may be destroyed while the video plays.
    const std::string group = offer.Get<RvOfferForCollectedItem>().ItemId;
    const AdCallParameters where = GetAdCallParameters("rv_offer", "item_list", group + "_rv_offer");
    const ShowAdResult video = co_await The<AdService>().TryShowRewardedVideoAsync(map, where, button);
    // Must be asked after the video, since a new map or the offer's removal can close it
    // meanwhile.
    const bool isOpen = Game().Group(OpenOffers).Contains(offer);
    if (!video.Success && isOpen) offer.Remove<RvOfferButtonCountdown>();
    if (!video.Rewarded) co_return;
    if (isOpen) {
        // An open offer is only marked, and CheckIfItemIsCollectedWithRv makes the find and ends
        // the offer. A closed one would not pass that system's filter, so its item is found
        // directly.
        offer.Set<ItemCollectedWithRv>(true);
    } else {
        FindItemOfGroup(group);
    }
}

struct ResetRvOffersOnMapStartSystem : Reactive {
    ResetRvOffersOnMapStartSystem() : Reactive(Added<MapDataRecord>(), Reset) {}

    static void Reset(GameEntity) {
        GameContext& game = Game();
        // The event check reads this count without testing that it exists.
        game.Replace(TotalRvCollectOfferCountInLevel{0});
        // Set on event maps only, so readers must check IsOnEventMap first, as IsDue does.
        if (IsOnEventMap()) game.Replace(TimeLimitedEventStageStartedTime{The<Clock>().UtcNow()});
        for (const GameEntity offer : game.Group(OpenOffers)) offer.Set<Destroyed>(true);
    }
};

struct ShowRVOfferInEventsSystem : Reactive {
    ShowRVOfferInEventsSystem() : Reactive(Added<DeviceTimeSeconds>(), IsDue, OfferLeftmost) {}

    static bool IsDue(GameEntity) {
        const RvOfferConfig& config = Config<RvOfferConfig>();
        GameContext& game = Game();
        if (!IsRvOfferButtonFeatureActive() || !config.RvOfferButtonInEventsEnabled) return false;
        if (!IsOnEventMap() || !game.Has<LevelTimer>()) return false;
        // The count rules out a second offer in the level, even after the first has expired.
        if (game.Get<TotalRvCollectOfferCountInLevel>().Value > 0 || !game.Group(OpenOffers).IsEmpty()) return false;
        // Uses clock time instead of counted ticks, so time in which no tick arrived counts as
        // well. With a setting of 60, the offer is not due after 59 seconds and is due after 60.
        const TimeSpan played = The<Clock>().UtcNow() - game.Get<TimeLimitedEventStageStartedTime>().Value;
        return played >= std::chrono::seconds(config.RvOfferButtonShowAfterXSecondsInEvents);
    }
    static void OfferLeftmost(GameEntity) {
        GameContext& game = Game();
        std::vector<GameEntity> cards = game.Group(All<ItemId, ViewRecord>().None<Collectable, Destroyed>()).Entities();
        // Drops cards without a UI view and those whose group has nothing left in the unlocked
        // areas.
        std::erase_if(cards, [](GameEntity card) {
            return !ViewOf<UiView>(card) ||
                   GetUncollectedCollectablesByGroup(card.Get<ItemId>().Value, LockedAreas::Exclude).empty();
        });
        // Leaves before the count is raised, so the next second tries again.
        if (cards.empty()) return;
        game.Replace(TotalRvCollectOfferCountInLevel{game.Get<TotalRvCollectOfferCountInLevel>().Value + 1});
        // Takes the card with the lowest index: of 4, 1 and 3 it is the one at 1.
        ActivateRvOfferForAnItem(
            std::ranges::min(cards, {}, [](GameEntity card) { return ViewOf<UiView>(card)->Root().Index(); }));
    }
};

struct CheckRvOfferComponentSystem : Reactive {
    CheckRvOfferComponentSystem() : Reactive(Added<Collected>(), CanOffer, OfferLastItems) {}

    static bool CanOffer(GameEntity find) {
        return IsItemFind(find) && IsRvOfferButtonFeatureActive() && IsPlayingMap();
    }
    // The offers that are requested here count too, since the cards create them only later in the frame.
    static void OfferLastItems(std::span<const GameEntity> finds) {
        if (std::ranges::count(ModesWithOffers, GetCurrentMode()->Type) == 0) return;
        std::vector<std::string> offered = OfferedItemIds();
        for (const GameEntity find : finds) {
            const std::string& group = find.Get<ItemId>().Value;
            if (ItemsOfGroup(group).size() == 1) return;
            // Checked for each find, with requests from this batch included. If the limit is 2 and
            // one offer exists, the first suitable find gets an offer and the next one stops here.
            if (std::ssize(offered) >= Config<RvOfferConfig>().RvButtonOnBottomBarMaxActiveCount) return;
            // Also keeps two finds of one group in the same batch from requesting twice.
            if (std::ranges::count(offered, group) > 0) continue;
            // An item in a locked area still counts as left: of a group of 3, the offer comes when
            // two are found, wherever the third lies.
            if (GetUncollectedCollectablesByGroup(group, LockedAreas::Include).size() != 1) continue;
            ActivateRvOfferForAnItem(find);
            offered.push_back(group);
        }
    }
};

struct RvOfferCountdownSystem : Reactive {
    RvOfferCountdownSystem()
        : Reactive(Added<DeviceTimeSeconds>(), [](GameEntity) { return HasOffers(); }, CountDown) {}

    static bool HasOffers() { return IsRvOfferButtonFeatureActive() && !Game().Group(OpenOffers).IsEmpty(); }
    static void CountDown(GameEntity) {
        // Works on a copy of the list, because removing a countdown takes the offer out of the
        // group during the loop.
        for (const GameEntity offer : Game().Group(OpenOffers).Entities()) {
            if (offer.Has<RvOfferClicked>()) continue;
            const float left = offer.Get<RvOfferButtonCountdown>().Value - 1;
            // Zero is never stored: a countdown of 2 becomes 1 on the first tick and is removed on
            // the second.
            if (left > 0) {
                offer.Replace(RvOfferButtonCountdown{left});
            } else {
                offer.Remove<RvOfferButtonCountdown>();
            }
        }
    }
};

struct CheckIfItemIsCollectedWithRv : Reactive {
    CheckIfItemIsCollectedWithRv() : Reactive(Added<ItemCollectedWithRv>(), IsOffer, Redeem) {}

    static bool IsOffer(GameEntity offer) {
        return offer.Has<RvOfferButtonCountdown>() && offer.Has<RvOfferForCollectedItem>();
    }
    static void Redeem(GameEntity offer) {
        // Comes before the removal, as the record holds the group that is to be found.
        FindItemOfGroup(offer.Get<RvOfferForCollectedItem>().ItemId);
        offer.Remove<RvOfferForCollectedItem>();
    }
};

}  // namespace

// Also gates the event offers and the countdown, so while it is off, open offers keep their
// remaining seconds.
bool IsRvOfferButtonFeatureActive() { return Config<RvOfferConfig>().RvButtonOnBottomBarEnabled; }

void ActivateRvOfferForAnItem(GameEntity item) { item.Set<RequestRvOfferForCollectedItem>(true); }

bool IsOnEventMap() {
    const GameModeData* mode = GetCurrentMode();
    // Without a current mode the answer is false.
    return mode && IsTimeLimitedEvent(mode->Type);
}

std::vector<std::string> OfferedItemIds() {
    std::vector<std::string> ids;
    // Wider than OpenOffers, as no countdown is required: an expired offer still counts towards
    // the limit until its entity is destroyed or its item record removed.
    for (const GameEntity offer : Game().Group(All<RvOfferForCollectedItem>().None<Destroyed>())) {
        ids.push_back(offer.Get<RvOfferForCollectedItem>().ItemId);
    }
    return ids;
}

void WatchVideoForRvOffer(GameEntity offer, Widget button) {
    // Ignores a tap on an offer that has closed or whose video has already paid.
    if (!Game().Group(OpenOffers).Contains(offer) || offer.Has<ItemCollectedWithRv>()) return;
    // Set before the video starts, so the countdown cannot run out while it plays.
    offer.Set<RvOfferClicked>(true);
    WatchVideo(MapLife(), offer, button).Forget();
}

RvOfferButtonFeature::RvOfferButtonFeature() : Feature("RvOfferButtonFeature") {
    // Stands ahead of the event system, which reads the records created by this reset.
    Add<ResetRvOffersOnMapStartSystem>();
    Add<ShowRVOfferInEventsSystem>();
    Add<CheckRvOfferComponentSystem>();
    Add<RvOfferCountdownSystem>();
    Add<CheckIfItemIsCollectedWithRv>();
}
