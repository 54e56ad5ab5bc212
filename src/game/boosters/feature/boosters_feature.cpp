/*
 * Turns a request to use a booster into a spent booster and ends the running one when its map
 * does. A UseBoosterRequest passes through Use, which refuses it, offers more of the booster, or
 * takes one from the inventory and creates BoosterUsed. That record is what the hourglass reacts
 * to here, so nothing after it needs to look at the inventory again. The constructor at the end
 * fixes the order in which these systems and the boosters' own features run.
 */
#include "game/boosters/feature/boosters_feature.h"

#include "base/core/enums.h"
#include "base/core/log.h"
#include "game/boosters/activation/booster_queries.h"
#include "game/boosters/activation/booster_triggers.h"
#include "game/boosters/activation/running_booster.h"
#include "game/boosters/compass/compass_feature.h"
#include "game/boosters/darts/darts_feature.h"
#include "game/boosters/lantern/lantern_feature.h"
#include "game/boosters/magnifying_glass/magnifying_glass.h"
#include "game/economy/booster_offers/booster_offer.h"
#include "game/economy/flights/flying_records.h"
#include "game/economy/inventory/inventory.h"
#include "game/economy/tracking/trovara_tracking.h"
#include "game/map/level_timer_records.h"
#include "game/map/map_service.h"
#include "game/map/side_hunt.h"
#include "game/map/tracking/level_tracking_info.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/products/boosters.h"
#include "game/model/progression/game_mode_rules.h"
#include "game/model/worlds/world_data.h"
#include "ui/sound/sounds.h"
#include "ui/views/create_view.h"

namespace {

const Logger logger{"Boosters"};

std::string_view SoundOf(ConsumableType booster) {
    switch (booster) {
        case ConsumableType::Compass:
            return "compass";
        case ConsumableType::Hourglass:
            return "hourglass";
        case ConsumableType::Darts:
            return "dart";
        case ConsumableType::Lantern:
            return "lantern";
        default:
            return "magnifying-glass";
    }
}

// Stays silent for a booster that may not open the shop. Without the shop the only offer left is
// the rewarded popup, and only if a video can buy this booster.
void Offer(const BoosterData& booster) {
    if (!booster.CanOpenShopWhenRunOut) return;
    if (Game().Has<ShopEnabled>()) {
        OfferBooster(booster);
    } else if (CanBeBoughtWithRv(booster)) {
        CreateGamePopup("ShopRewardedPopup", ConsumableDataRecord{&booster});
    }
}

// Use dereferences the booster unchecked, so requests without one must be stopped here.
bool NamesBooster(GameEntity request) {
    return request.Has<UseBoosterRequest>() && request.Get<UseBoosterRequest>().Booster;
}

// Handles only one request per frame.
void Use(std::span<const GameEntity> requests) {
    // No booster is used up or offered over the celebration, except for a hunt frenzy, which may outlast the map.
    if (Game().Has<MapComplete>() && !RunningSideHunt()) return;
    const BoosterData& booster = *requests.front().Get<UseBoosterRequest>().Booster;
    // The flag that counts is that of the requested booster, not of the one that is running.
    if (const ActiveBooster* active = Game().Find<ActiveBooster>(); active && !booster.UsableDuringActiveBooster) {
        return logger.Info("Cannot use booster {} while another is active ({})", NameOf(booster.Type),
                           NameOf(active->Value->Type));
    }
    // Stock is looked at before usability, so an empty magnifying glass leads to the offer even
    // when there is nothing to show. All the exits up to here and the next one come before the
    // removal and cost nothing.
    if (!HasAnyConsumableAmount(booster.Type)) return Offer(booster);
    if (!CanBeUsed(booster)) return;
    const GameModeData* mode = GetCurrentMode();
    RemoveConsumable(booster.Type, 1, "mode_" + (mode ? UnderscoreTypeName(mode->Type) : ""));
    AddUsedBooster(booster.Type);
    Game().Create(BoosterUsed{&booster});
    CreateGameAudio(SoundOf(booster.Type));
}

// The time is set, not added: the hourglass is offered only after time has run out.
void TurnHourglass(GameEntity) {
    const MapData* map = CurrentMap();
    if (!map) return;
    const int seconds = SecondsToAdd(ModeOf(*map), CurrentMapOptions());
    Game().Replace(LevelTimer{static_cast<float>(seconds)});
    // A new time does not clear the stopped flag, so a timer that was stopped would otherwise
    // still be marked as such.
    Game().Set<LevelTimerStopped>(false);
    TrackTrovaraAddTime(map->WorldData->Id, ModeOf(*map).Type, map->Id, seconds, EventSource::RewardedVideo);
}

struct UseBoosterSystem : Reactive {
    UseBoosterSystem() : Reactive(Added<UseBoosterRequest>(), NamesBooster, Use) {}
};

struct HourglassSystem : Reactive {
    HourglassSystem() : Reactive(Added<BoosterUsed>(), IsUseOf<ConsumableType::Hourglass>, TurnHourglass) {}
};

struct HourglassFeature : Feature {
    HourglassFeature() : Feature("HourglassFeature") { Add<HourglassSystem>(); }
};

struct DeactivateBoosterOnExitMapSystem : Reactive {
    DeactivateBoosterOnExitMapSystem() : Reactive(MapExited(), Always, [](GameEntity) { EndActiveBooster(); }) {}
};

struct DeactivateBoosterOnMapCompleteSystem : Reactive {
    DeactivateBoosterOnMapCompleteSystem() : Reactive(Added<MapComplete>(), [](GameEntity) { EndActiveBooster(); }) {}
};

}  // namespace

bool CanBeUsed(const BoosterData& booster) {
    // Only the magnifying glass can be refused here, and it is refused when there is no current
    // mode to take its behaviour from.
    if (booster.Type != ConsumableType::MagnifyingGlass) return true;
    const GameModeData* mode = GetCurrentMode();
    return mode && MagnifyingGlassBehaviorOf(*mode).CanBeUsed();
}

BoostersFeature::BoostersFeature() : Feature("BoostersFeature") {
    // Stands first, so that the BoosterUsed it creates exists before the boosters below have their
    // turn.
    Add<UseBoosterSystem>();
    // These come before the boosters, so that a booster cleans up in the frame in which its map ends.
    Add<DeactivateBoosterOnExitMapSystem>();
    Add<DeactivateBoosterOnMapCompleteSystem>();
    Add<CompassFeature>();
    Add<DartsFeature>();
    Add<MagnifyingGlassFeature>();
    Add<HourglassFeature>();
    Add<LanternFeature>();
    Add<SaveRunningBoosterSystem>();
    Add<ResumeBoosterSystem>();
}
