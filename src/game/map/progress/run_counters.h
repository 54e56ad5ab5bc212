// The counters of one round on a map, across sessions. They are loaded with the map, saved on every change, and reset
// when the map is completed.
#pragma once

#include "app/data/persistent_cache.h"
#include "app/data/saved_record.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/model/worlds/world_data.h"

template <class Counter>
const auto& SavedValueOn(const MapData& map) {
    static PersistentCache byMap{SavedValueOf<Counter>()};
    return byMap[map.Id];
}

template <class Counter>
class InitMapTotalSystem : public Reactive {
public:
    InitMapTotalSystem()
        : Reactive(Added<MapDataRecord>(), [](GameEntity map) {
              Game().Replace(Counter{SavedValueOn<Counter>(*map.Get<MapDataRecord>().Value).GetAndStore()});
          }) {}
};

template <class Counter>
class SaveMapTotalSystem : public Reactive {
public:
    SaveMapTotalSystem() : Reactive(Added<Counter>(), [](GameEntity) { Save(); }) {}
    void TearDown() { Save(); }

private:
    static void Save() {
        const Counter* counter = Game().Find<Counter>();
        if (const MapData* map = CurrentMap(); map && counter) SavedValueOn<Counter>(*map).Set(counter->Value);
    }
};

template <class Counter>
class ResetMapTotalSystem : public Reactive {
public:
    ResetMapTotalSystem()
        : Reactive(Added<MapComplete>(), [](GameEntity) {
              Game().Replace(Counter{});
              if (const MapData* map = CurrentMap()) SavedValueOn<Counter>(*map).Set({});
          }) {}
};

// Several requests in one frame count once.
struct UpdateMapTotalHintsSystem : Reactive {
    UpdateMapTotalHintsSystem()
        : Reactive(Added<HintRequest>(), [](std::span<const GameEntity>) {
              GameContext& game = Game();
              if (const MapTotalHints* hints = game.Find<MapTotalHints>())
                  game.Replace(MapTotalHints{hints->Value + 1});
          }) {}
};
