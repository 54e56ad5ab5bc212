#pragma once

#include "app/config/config.h"
#include "ecs/reactive.h"
#include "game/boosters/lantern/lantern_feature.h"
#include "game/liveops/events/event_data.h"
#include "game/liveops/events/event_service.h"

// The St Patrick event gives the lantern to players who have not unlocked it yet.
struct UnlockLanternOnStPatrickEventSystem : Reactive {
    UnlockLanternOnStPatrickEventSystem()
        : Reactive(Added<TimeLimitedEventStarted>(), [](GameEntity started) {
              const bool isStPatrick = started.Get<TimeLimitedEventStarted>().EventData->Id == "TLE_St_Patrick";
              if (isStPatrick && Config<EventsConfig>().StPatrickVersion == 2) UnlockLanternForFree();
          }) {}
};
