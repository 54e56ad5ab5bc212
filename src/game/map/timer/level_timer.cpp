/*
 * Keeps the level timer as records in Game() and moves it on through reactive systems. A request
 * starts it, each new SecondsOnGamePlay ticks it, and each new LevelTimer value is saved. Setting
 * LevelTimerStopped makes Stop keep the reading and zero the timer. The functions share no other
 * state, so code elsewhere can change the timer by replacing the records.
 */
#include "game/map/timer/level_timer.h"

#include "app/data/persistent_cache.h"
#include "base/core/error.h"
#include "game/map/level_timer_records.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/progression/game_mode_rules.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/map_user_data.h"
#include "game/model/worlds/world_data.h"
#include "ui/views/create_view.h"

namespace {

const MapData* TimedMap() {
    const MapData* map = CurrentMap();
    // A non-null result also promises that LevelTimer exists, so callers read it without asking
    // again.
    return map && ModeOf(*map).HasTimer && Game().Has<LevelTimer>() ? map : nullptr;
}

void Start(const StartLevelTimerRequest& request) {
    Game().Set<Timeout>(false);
    Game().Replace(LevelTimerType{request.TimerType});
    Game().Replace(LevelTimer{request.CurrentSeconds});
    const MapData* map = CurrentMap();
    Game().Set<LevelTimerPaused>(map && HasPauseTimerOnLevelStart(ModeOf(*map)));
    Game().Set<LevelTimerStopped>(false);
}

void Save() {
    const MapData* map = TimedMap();
    if (!map) return;
    const float seconds = Game().Get<LevelTimer>().Value;
    static PersistentCache countdown{saved::TimeModeCountdown};
    countdown[map->Id].Set(seconds);
    const bool hasFailed = seconds <= 0;
    // Written only when it differs. A countdown that gets time back after reaching 0 also loses
    // its failed mark here.
    if (Game().Get<LevelTimerType>().Value == TimerType::Countdown && IsFailed(*map) != hasFailed) {
        SetFailed(*map, hasFailed);
    }
}

void Tick() {
    const MapData* map = TimedMap();
    if (!map || Game().Has<LevelTimerPaused>() || Game().Has<LevelTimerStopped>() || Game().Has<LevelLoading>()) return;
    Game().Set<Timeout>(false);  // it runs again after an hourglass
    const float seconds = Game().Get<LevelTimer>().Value;
    switch (Game().Get<LevelTimerType>().Value) {
        case TimerType::Stopwatch:
            return Game().Replace(LevelTimer{seconds + 1});
        case TimerType::Countdown:
            Game().Replace(LevelTimer{seconds - 1});
            // This tests the value before the tick. From 2 the timer goes to 1 and runs on; from 1
            // it goes to 0 and the timeout follows in the same call.
            if (seconds > 1) return;
            Game().Set<Timeout>(true);
            Game().Set<LevelTimerStopped>(true);
            CreateGamePopup(TimeoutPopup(ModeOf(*map)));
            return;
    }
    // Both cases return, so only a type outside the two gets here.
    Fail<OutOfRange>("timerType {}", static_cast<int>(Game().Get<LevelTimerType>().Value));
}

void Stop() {
    if (!Game().Has<LevelTimer>()) return;
    // The reading must be copied before the next line sets the timer to 0.
    Game().Replace(LevelTimerStoppedTime{Game().Get<LevelTimer>().Value});
    Game().Replace(LevelTimer{0});
}

}  // namespace

void PauseLevelTimer(bool isPaused) {
    if (Game().Has<LevelTimer>()) Game().Set<LevelTimerPaused>(isPaused);
}

StartLevelTimerSystem::StartLevelTimerSystem()
    : Reactive(Added<StartLevelTimerRequest>(), [](std::span<const GameEntity> requests) {
          // If several requests arrive together, the first one starts the timer and the others are
          // dropped, but each is marked Destroyed.
          Start(requests.front().Get<StartLevelTimerRequest>());
          for (const GameEntity request : requests) request.Set<Destroyed>(true);
      }) {}

SaveLevelTimerSystem::SaveLevelTimerSystem() : Reactive(Added<LevelTimer>(), [](GameEntity) { Save(); }) {}
// Saves once more at the end, whether or not a change of the timer is waiting to be handled.
void SaveLevelTimerSystem::TearDown() { Save(); }

UpdateLevelTimerSystem::UpdateLevelTimerSystem() : Reactive(Added<SecondsOnGamePlay>(), [](GameEntity) { Tick(); }) {}

StopLevelTimerSystem::StopLevelTimerSystem() : Reactive(Added<LevelTimerStopped>(), [](GameEntity) { Stop(); }) {}

LevelTimerFeature::LevelTimerFeature() : Feature("LevelTimerFeature") {
    Add<StartLevelTimerSystem>();
    Add<SaveLevelTimerSystem>();
    Add<StopLevelTimerSystem>();
}
