/*
 * Registers the config, the asset kinds, the view and the tools for pickups at startup. The debug
 * page edits the same SpawnTimer record that the feature counts down, so a forced spawn takes the
 * normal path. The script command "allow-pickup" works through the start condition and a start
 * request instead, and leaves the choice of the kind to the cycle.
 */
#include "game/boosters/pickups/register.h"

#include <algorithm>

#include "app/debug/debug_page.h"
#include "app/startup/registry.h"
#include "base/core/log.h"
#include "engine/script/script_player.h"
#include "game/boosters/pickups/collectable_consumable_view.h"
#include "game/boosters/pickups/spawners.h"
#include "game/map/map_records.h"
#include "game/map/pickup_records.h"
#include "game/map/taps/tap_item_command.h"

namespace {

const Logger logger{"Pickups"};

// Changes just the seconds left; the index and the spawner are carried over, so the cycle keeps
// its place. Without a running timer there is no kind to spawn, and the call logs an error.
void SetSpawnTicketTimer(float countdownSeconds) {
    GameContext& game = Game();
    const auto* timer = game.Find<ConsumableCollectableSpawnTimer>();
    if (!timer) {
        return logger.Error(
            "No collectable timer can be found. Make sure it has a possible collectable to spawn. Check Trovara "
            "ConsumablesCollectable Config.");
    }
    game.Replace(ConsumableCollectableSpawnTimer{timer->IndexOnOrderedList, timer->Data, countdownSeconds});
}

float SpawnTimerSeconds() {
    const auto* timer = Game().Find<ConsumableCollectableSpawnTimer>();
    return timer ? timer->Timer : 0;
}

// With 0.1 seconds set, the next counted second brings the timer to -0.9, and the usual check for
// a free spot follows.
DebugPage PickupsPage() {
    return {"Pickups",
            {
                {.Name = "TrySpawnTicket", .Run = [] { SetSpawnTicketTimer(0.1f); }, .ClosesPanel = true},
                {.Name = "SetSpawnTicketTimer", .Value = {SpawnTimerSeconds, SetSpawnTicketTimer}},
            }};
}

bool AllowPickup(ScriptCall& call) {
    const std::string& name = call.Word(0, "the type of a pickup");
    call.WaitsFor = "the game to start";
    // False means that the command has to wait. The context is tested first because Game() is used
    // right after it.
    if (!Maybe<GameContext>() || !Game().Has<TotalCollectedItemsInAllMaps>()) return false;
    const auto kind = std::ranges::find(SpawnOrder(), name, [](const auto& each) { return NameOf(each->Type); });
    if (kind == SpawnOrder().end()) Fail("'{}' is not in the spawn order", name);
    // The condition must be in place before the request, since the start system asks it when it
    // looks for a kind. It replaces the condition that the type had before.
    SetPickupStartCondition((*kind)->Type, [] { return true; });
    Game().Create(ConsumableCollectableStartSpawnTimerRequest{});
    return true;
}

}  // namespace

void RegisterPickups(Registry& registry) {
    using Dismissal = ConsumableCollectableDismissConditionsData;
    registry.AddConfig<TrovaraConsumablesCollectableConfig>("TrovaraConsumablesCollectable");
    registry.AddAssetKind<ConsumableCollectablePremiumMapSpawnerData, ConsumableCollectableSpawnerData>(
        "pickup-spawners/premium-items");
    registry.AddAssetKind<Dismissal, Dismissal>("pickup-dismissals/plain");
    registry.AddAssetKind<PremiumItemConsumableCollectableDismissConditionsData, Dismissal>(
        "pickup-dismissals/premium-items");
    registry.AddThing<CollectableConsumableView, CollectableConsumableSettings>("CollectableConsumableView");
    registry.AddDebugPage(PickupsPage);
    registry.AddCommand("allow-pickup", AllowPickup);
    // Accepts pickups whose kind is in the spawn order and passes over other consumables on the
    // map.
    AddTapCommand(registry, "pickup", [](GameEntity thing) {
        const auto* pickup = thing.Find<CollectableConsumable>();
        return pickup && std::ranges::count(SpawnOrder(), pickup->Data, &AssetRef<ConsumableData>::Get) > 0;
    });
}
