/*
 * Turns a request to use a booster into an actual use. A request must pass the checks on the
 * active booster and on the held amount; then one is taken from the inventory and BoosterUsed is
 * created, to which the single boosters react. The hourglass reacts here, by giving the level
 * timer new time.
 */
#include "game/boosters/activation/boosters_feature.h"

#include "ecs/reactive.h"
#include "game/boosters/activation/booster_records.h"
#include "game/economy/inventory/inventory.h"
#include "game/economy/shop/booster_offer.h"
#include "game/economy/tracking/trovara_tracking.h"
#include "game/map/level_timer_records.h"
#include "game/map/map_service.h"
#include "game/map/tracking/level_tracking_info.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/products/consumable_data.h"
#include "game/model/progression/game_mode_rules.h"
#include "game/model/worlds/world_data.h"

namespace {

// Handles only one request per frame.
void Use(std::span<const GameEntity> requests) {
    GameContext& game = The<GameContext>();
    // Whoever creates the request must set Booster, which is null by default.
    const BoosterData& booster = *requests.front().Get<UseBoosterRequest>().Booster;
    // Refused before the inventory is touched, so the player loses nothing and no shop opens.
    if (game.Has<ActiveBooster>() && !booster.UsableDuringActiveBooster) return;
    if (HeldAmount(booster.Type) < 1) {
        if (booster.CanOpenShopWhenRunOut && game.Has<ShopEnabled>()) OfferBooster(booster);
        return;
    }
    const MapData* map = CurrentMap();
    RemoveConsumable(booster.Type, 1, "mode_" + (map ? UnderscoreTypeName(ModeOf(*map).Type) : ""));
    AddUsedBooster(booster.Type);
    // Created after the removal, so that a booster which finds no target can add one back as a
    // refund.
    game.Create(BoosterUsed{&booster});
}

// The time is set, not added: the hourglass is offered only after time has run out.
void TurnHourglass(GameEntity used) {
    const MapData* map = CurrentMap();
    if (!map || used.Get<BoosterUsed>().Booster->Type != ConsumableType::Hourglass) return;
    GameContext& game = The<GameContext>();
    const int seconds = SecondsToAdd(ModeOf(*map), CurrentMapOptions());
    game.Replace(LevelTimer{static_cast<float>(seconds)});
    // The new time is in place before the timer is released.
    game.Set<LevelTimerStopped>(false);
    TrackTrovaraAddTime(map->WorldData->Id, ModeOf(*map).Type, map->Id, seconds, EventSource::RewardedVideo);
}

struct UseBoosterSystem : Reactive {
    UseBoosterSystem() : Reactive(Added<UseBoosterRequest>(), Use) {}
};
struct HourglassSystem : Reactive {
    HourglassSystem() : Reactive(Added<BoosterUsed>(), TurnHourglass) {}
};

}  // namespace

BoostersFeature::BoostersFeature() : Feature("BoostersFeature") {
    Add<UseBoosterSystem>();
    Add<HourglassSystem>();
}
