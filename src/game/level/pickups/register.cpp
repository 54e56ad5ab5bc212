/*
 * Registers the views for pickups and hidden coins, and a printout of their state as JSON. The
 * printout is built anew from the game's records on each call and changes none of them.
 */
#include "game/level/pickups/register.h"

#include "app/startup/registry.h"
#include "game/boosters/hidden_coins/hidden_coins.h"
#include "game/boosters/spots/spots.h"
#include "game/level/pickups/pickup_views.h"
#include "game/map/pickup_records.h"
#include "game/map/placement_records.h"
#include "ui/views/view_records.h"

namespace {

// Other things than pickups and coins go by the name of their template.
std::string_view TypeOfThing(GameEntity thing) {
    if (thing.Has<HiddenCoin>()) return NameOf(ConsumableType::HiddenCoin);
    const CollectableConsumable* pickup = thing.Find<CollectableConsumable>();
    return pickup ? NameOf(pickup->Data->Type) : std::string_view(thing.Get<Asset>().Value);
}

// Needs a running game, as it reads the game's context. Without a spawn timer "timer" is null.
// With a ticket due in 15 seconds and an empty map it gives
// {"timer":{"type":"Spring_Ticket","seconds":15},"onMap":[],...}.
std::string PrintPickups() {
    const auto* timer = Game().Find<ConsumableCollectableSpawnTimer>();
    const std::string running = timer ? fmt::format(R"({{"type":"{}","seconds":{}}})",
                                                    NameOf(SpawnOrder()[timer->IndexOnOrderedList]->Type), timer->Timer)
                                      : "null";
    std::string things;
    for (const GameEntity thing : ExtraThingsOnMap()) {
        const Vec3 place = thing.Get<Position3>().Value;
        // The comma goes before each thing but the first, so the list stays valid JSON.
        things += fmt::format(R"({}{{"type":"{}","x":{},"y":{}}})", things.empty() ? "" : ",", TypeOfThing(thing),
                              place.X, place.Y);
    }
    return fmt::format(R"({{"timer":{},"onMap":[{}],"freeSpots":{},"coinsFound":{}}})", running, things,
                       FreeSpotsCount(true), HiddenCoinsService::CoinsFoundOnCurrentMap());
}

}  // namespace

void RegisterPickupViews(Registry& registry) {
    registry.AddView<CollectableConsumableButton>();
    // The name must equal the template's, since the view is created by it.
    registry.AddView<CollectedConsumableProgressPopup>("PremiumMap_ItemCollectedProgressPopup");
    registry.AddView<HiddenCoinsTreasureFoundPopupView>("HiddenCoinsTreasureFoundPopup");
    registry.AddPrint("pickups", PrintPickups);
}
