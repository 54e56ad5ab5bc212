#include "game/map/taps/collect_system.h"

#include "game/map/camera/camera_records.h"
#include "game/map/cheat_records.h"
#include "game/map/collect_rule.h"
#include "game/map/item_records.h"
#include "game/map/level_timer_records.h"
#include "game/map/map_queries.h"
#include "game/map/map_service.h"
#include "game/map/pickup_records.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/worlds/world_data.h"

namespace {

void ShowOtherHalf(const std::string& pair) {
    for (const GameEntity item : ItemsOfGroup(pair)) {
        if (item.Has<PairModeSelected>()) continue;
        item.Set<CollectableHintCircle>(true);
        const Vec3 place = item.Get<Position3>().Value;
        return void(Game().Holder<CameraRecord>().Replace(CameraTargetPosition{place}));
    }
}

// The first half of a pair is selected, the second finds both; another item takes the selection over. Pickups and other
// extra things have no other half.
void CollectPair(GameEntity tapped) {
    if (!tapped.Has<ItemId>()) return tapped.Set<Collected>(true);
    GameContext& game = Game();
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

// They can be tapped again.
void Refuse(std::span<const GameEntity> tapped) {
    for (const GameEntity item : tapped) item.Set<CollectableClicked>(false);
}

// A finger may have been down already when the time ran out. An hourglass lets it go on.
bool IsTimeUp() {
    const GameContext& game = Game();
    return game.Has<Timeout>() && game.Has<LevelTimerStopped>();
}

void Collect(std::span<const GameEntity> tapped) {
    const MapData* map = CurrentMap();
    if (!map || ModeOf(*map).HasCustomCollectLogic) return;
    if (IsTimeUp()) return Refuse(tapped);

    const GameModeData& mode = ModeOf(*map);
    const bool isCoin = tapped.front().Has<HiddenCoin>();  // coins are collected in every mode
    if (mode.HasPairGameplay && !isCoin) {
        CollectPair(tapped.front());
        return Refuse(tapped.subspan(1));  // one tap, one item
    }
    const CollectRule& rule = CurrentCollectRule();
    if (!isCoin && !rule.IsCollecting()) return Refuse(tapped);
    for (const GameEntity item : tapped) {
        if (rule.Accept(item)) {
            item.Set<Collected>(true);
        } else {
            item.Set<CollectableClicked>(false);
        }
    }
}

}  // namespace

CollectSystem::CollectSystem() : Reactive(Added<CollectableClicked>(), Collect) {}
