#include "game/map/taps/collect_system.h"

#include "game/cheats/cheat_records.h"
#include "game/content/game_mode_data.h"
#include "game/content/world_data.h"
#include "game/map/input_records.h"
#include "game/map/camera/camera_records.h"
#include "game/map/item_records.h"
#include "game/map/map_queries.h"
#include "game/map/map_service.h"

namespace {

void ShowOtherHalf(const std::string& pair) {
    for (const GameEntity item : ItemsOfGroup(pair)) {
        if (item.Has<PairModeSelected>()) continue;
        item.Set<CollectableHintCircle>(true);
        const Vec3 place = item.Get<Position3>().Value;
        return void(The<GameContext>().Holder<CameraRecord>().Replace(CameraTargetPosition{place}));
    }
}

// The first half of a pair is selected, the second finds both; another item takes the selection over.
void CollectPair(GameEntity tapped) {
    GameContext& game = The<GameContext>();
    const std::string& pair = tapped.Get<ItemId>().Value;
    if (const GameEntity selected = game.Group(All<Collectable, PairModeSelected>().None<Destroyed>()).First()) {
        selected.Set<PairModeSelected>(false);
        if (selected.Get<ItemId>().Value == pair) {
            selected.Set<Collected>(true);
            tapped.Set<Collected>(true);
            game.Remove<PairModeSelectedGroup>();
            return;
        }
        selected.Set<CollectableClicked>(false);
    }
    game.Replace(PairModeSelectedGroup{pair});
    tapped.Set<PairModeSelected>(true);
    if (The<AppContext>().Has<EasyPairsCheat>()) ShowOtherHalf(pair);
}

void Collect(std::span<const GameEntity> tapped) {
    const MapData* map = CurrentMap();
    if (!map || ModeOf(*map).HasCustomCollectLogic) return;
    The<GameContext>().Set<ValidTap>(true);

    // Pickups have no second half.
    if (!ModeOf(*map).HasPairGameplay || !tapped.front().Has<ItemId>()) {
        for (const GameEntity item : tapped) item.Set<Collected>(true);
        return;
    }
    CollectPair(tapped.front());
    // One tap, one item: the others can be tapped again.
    for (const GameEntity item : tapped.subspan(1)) item.Set<CollectableClicked>(false);
}

}  // namespace

CollectSystem::CollectSystem() : Reactive(Added<CollectableClicked>(), Collect) {}
