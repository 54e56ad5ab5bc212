// Statistics of a map: seconds of active play, and taps.
#pragma once

#include "ecs/reactive.h"
#include "game/map/area_records.h"
#include "game/map/map_records.h"

template <class Counter>
class CountSecondsSystem : public Reactive {
public:
    CountSecondsSystem()
        : Reactive(Added<SecondsOnGamePlay>(), [](GameEntity) {
              GameContext& game = Game();
              if (const Counter* counter = game.Find<Counter>()) game.Replace(Counter{counter->Value + 1});
          }) {}
};
using UpdateCurrentSessionDurationSystem = CountSecondsSystem<CurrentSessionDuration>;
using UpdateTimeSinceLastUnlockedAreaSystem = CountSecondsSystem<TimeSinceLastUnlockedArea>;
using UpdateTimeSinceLastCollectedItemSystem = CountSecondsSystem<TimeSinceLastCollectedItem>;

class UpdateMapTotalDurationSystem : public Reactive {
public:
    UpdateMapTotalDurationSystem();
};

// Both durations are reset with each map. The time since the last find is also reset by each find, after analytics has
// reported it.
class ResetCurrentSessionDurationSystem : public Reactive {
public:
    ResetCurrentSessionDurationSystem();
};
class ResetTimeSinceLastCollectedItemSystem : public Reactive {
public:
    ResetTimeSinceLastCollectedItemSystem();
};

class TotalClicksCounterSystem : public Reactive {
public:
    TotalClicksCounterSystem();
};
