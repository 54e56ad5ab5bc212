/*
 * Connects hidden coins to the rest of the game at startup: their configuration, spawner assets,
 * view, tap command and a debug page. The buttons of that page work on the current map, one
 * through the spawning service and the other by moving the camera.
 */
#include "game/boosters/hidden_coins/register.h"

#include "app/debug/debug_page.h"
#include "app/startup/registry.h"
#include "game/boosters/hidden_coins/hidden_coin_view.h"
#include "game/boosters/hidden_coins/hidden_coins.h"
#include "game/map/camera/camera_service.h"
#include "game/map/pickup_records.h"
#include "game/map/placement_records.h"
#include "game/map/taps/tap_item_command.h"
#include "game/model/worlds/world_data.h"

namespace {

// Does nothing without a current map, so the button can also be pressed outside of one.
void SpawnHiddenCoins() {
    const MapData* map = CurrentMap();
    if (map) HiddenCoinsService::SpawnCollectables(map->WorldData->Id, NameOf(ModeOf(*map).Type));
}

// Collected and destroyed coins are passed over, so a press after a find leads to another coin.
// With none left the camera stays where it is.
void FindNextHiddenCoin() {
    const GameEntity coin = Game().Group(All<HiddenCoin>().None<Collected, Destroyed>()).First();
    if (coin) PlaceCamera(coin.Get<Position3>().Value.XY());
}

DebugPage HiddenCoinsPage() {
    return {"Hidden Coins",
            {
                {.Name = "SpawnHiddenCoins", .Run = SpawnHiddenCoins, .ClosesPanel = true},
                {.Name = "FindNextHiddenCoin", .Run = FindNextHiddenCoin, .ClosesPanel = true},
            }};
}

}  // namespace

void RegisterHiddenCoins(Registry& registry) {
    registry.AddConfig<HiddenCoinsConfig>("HiddenCoins");
    registry.AddAssetKind<ConsumableCollectableHiddenCoinsSpawnerData, ConsumableCollectableSpawnerData>(
        "pickup-spawners/hidden-coins");
    registry.AddThing<CollectableConsumableHiddenCoinsView, HiddenCoinSettings>("CollectableConsumableHiddenCoinsView");
    registry.AddDebugPage(HiddenCoinsPage);
    AddTapCommand(registry, "hidden-coin", [](GameEntity thing) { return thing.Has<HiddenCoin>(); });
}
