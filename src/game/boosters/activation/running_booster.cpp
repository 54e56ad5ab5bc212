/*
 * Saves the type and the remaining seconds of a running booster under its map's id, and starts it
 * again once that map is populated. The seconds reach the restarted booster through
 * ResumedBooster, which SecondsToRun reads when the countdown is set up.
 */
#include "game/boosters/activation/running_booster.h"

#include "app/data/persistent.h"
#include "game/boosters/activation/booster_queries.h"
#include "game/boosters/activation/booster_records.h"
#include "game/boosters/activation/booster_triggers.h"
#include "game/map/map_service.h"
#include "game/map/sessions/calm_moment.h"
#include "game/model/products/boosters.h"
#include "game/model/worlds/world_data.h"

namespace {

// Lives for the frame in which the booster becomes active again.
struct ResumedBooster {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "ResumedBooster", .Unique = true, .Cleanup = {Ends::Entity, 73}};
    float SecondsLeft = 0;
};

struct RunningBooster {
    ConsumableType Type{};
    float SecondsLeft = 0;
};
template <class F>
void Fields(F& f, RunningBooster& b) {
    f("Type", b.Type);
    f("SecondsLeft", b.SecondsLeft);
}

// {0} is the map's id.
const Persistent<RunningBooster> Running{"Game.Trovara.RunningBooster.{0}"};

void Save(std::span<const GameEntity>) {
    const MapData* map = CurrentMap();
    if (!map) return;
    const auto saved = Running[map->Id];
    if (const float seconds = BoosterSecondsLeft(); seconds > 0) {
        saved.Set({Game().Get<ActiveBooster>().Value->Type, seconds});
    } else if (saved.Exists()) {
        // With no seconds left the entry goes, so a booster that has run its course is not
        // resumed.
        saved.Delete();
    }
}

bool IsResumeDue() { return CurrentMap() && Running[CurrentMap()->Id].Exists(); }

void Resume() {
    // Checked again because the calm moment may come later than the check in ResumeBoosterSystem.
    if (!IsResumeDue()) return;
    const RunningBooster left = Running[CurrentMap()->Id].Get();
    if (!IsUnlocked(left.Type)) return;
    // Must be there before the booster starts, as its countdown asks SecondsToRun. With 12 seconds
    // left of 30, SecondsToRun(30) then gives 12.
    Game().Replace(ResumedBooster{left.SecondsLeft});
    // Started directly, without a BoosterUsed, so resuming takes nothing from the inventory.
    StartBooster(*FindBooster(left.Type));
}

}  // namespace

float SecondsToRun(float full) {
    const ResumedBooster* resumed = Game().Find<ResumedBooster>();
    return resumed ? resumed->SecondsLeft : full;
}

SaveRunningBoosterSystem::SaveRunningBoosterSystem()
    : Reactive(Added<CompassCountdown>() | Added<LanternCountdown>() | Removed<ActiveBooster>(), Always, Save) {}

ResumeBoosterSystem::ResumeBoosterSystem()
    : Reactive(Added<MapPopulated>(), [](GameEntity) {
          if (IsResumeDue()) RunWhenCalm(0, Resume).Forget();
      }) {}
