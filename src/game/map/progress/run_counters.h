// The counters of one round on a map, across sessions. They are loaded with the map, saved on every change, and reset
// when the map is completed.
#pragma once

#include "app/data/persistent_cache.h"
#include "ecs/reactive.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/model/worlds/map_user_data.h"
#include "game/model/worlds/world_data.h"

inline auto Saved(const MapData& map, MapTotalClicks) { return saved::TotalClicks[map.Id]; }
inline auto Saved(const MapData& map, MapTotalHints) { return saved::TotalHints[map.Id]; }
inline const Persistent<float>& Saved(const MapData& map, MapTotalDuration) {
    static PersistentCache totalDuration{saved::TotalDuration};
    return totalDuration[map.Id];
}

template <class Counter>
class InitMapTotalSystem : public Reactive {
public:
    InitMapTotalSystem()
        : Reactive(Added<MapDataRecord>(), [](GameEntity map) {
              The<GameContext>().Replace(Counter{Saved(*map.Get<MapDataRecord>().Value, Counter{}).Get()});
          }) {}
};

template <class Counter>
class SaveMapTotalSystem : public Reactive {
public:
    SaveMapTotalSystem() : Reactive(Added<Counter>(), [](GameEntity) { Save(); }) {}
    void TearDown() { Save(); }

private:
    static void Save() {
        const Counter* counter = The<GameContext>().Find<Counter>();
        if (const MapData* map = CurrentMap(); map && counter) Saved(*map, *counter).Set(counter->Value);
    }
};

template <class Counter>
class ResetMapTotalSystem : public Reactive {
public:
    ResetMapTotalSystem()
        : Reactive(Added<MapComplete>(), [](GameEntity) {
              The<GameContext>().Replace(Counter{});
              if (const MapData* map = CurrentMap()) Saved(*map, Counter{}).Set({});
          }) {}
};

// Several requests in one frame count once.
struct UpdateMapTotalHintsSystem : Reactive {
    UpdateMapTotalHintsSystem()
        : Reactive(Added<HintRequest>(), [](std::span<const GameEntity>) {
              GameContext& game = The<GameContext>();
              if (const MapTotalHints* hints = game.Find<MapTotalHints>())
                  game.Replace(MapTotalHints{hints->Value + 1});
          }) {}
};
