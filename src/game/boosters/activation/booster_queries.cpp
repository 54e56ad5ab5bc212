/*
 * Which booster runs is kept in two records of the game context, which the queries look up on each
 * call. Starting a booster writes both, while ending one removes only ActiveBooster and leaves a
 * BoosterEnded entity for OnBoosterEnd. Availability depends on the booster's event alone.
 */
#include "game/boosters/activation/booster_queries.h"

#include "ecs/contexts.h"
#include "ecs/value_of.h"
#include "game/boosters/activation/booster_records.h"
#include "game/model/products/consumable_data.h"

template <class Record>
static bool IsOfType(ConsumableType type) {
    const Record* record = Game().Find<Record>();
    return record && record->Value && record->Value->Type == type;
}

bool IsBoosterActive(ConsumableType type) { return IsOfType<ActiveBooster>(type); }
bool IsLastActiveBooster(ConsumableType type) { return IsOfType<LastActiveBooster>(type); }

float BoosterSecondsLeft() {
    if (IsBoosterActive(ConsumableType::Compass)) return ValueOf<CompassCountdown>();
    return IsBoosterActive(ConsumableType::Lantern) ? ValueOf<LanternCountdown>() : 0;
}

void StartBooster(const ConsumableData& booster) {
    // Must come before the Replace calls, or BoosterEnded would name the new booster.
    EndActiveBooster();
    // Both records keep the address of the booster, so its data must outlive even the end of the
    // effect.
    Game().Replace(LastActiveBooster{&booster});
    Game().Replace(ActiveBooster{&booster});
}

void EndActiveBooster() {
    const ActiveBooster* active = Game().Find<ActiveBooster>();
    if (!active) return;
    const GameEntity end = Game().Create(BoosterEnded{active->Value});
    // It stays for the next frame, in which the systems that have already run hear of it.
    Game().NextFrame([end] {
        // The entity may already be gone by the next frame.
        if (end) end.Set<Destroyed>(true);
    });
    Game().Remove<ActiveBooster>();
}

bool IsAvailable(const BoosterData& booster) {
    // A booster without an event needs no schedule.
    if (!booster.AvailableDuringEventData) return true;
    const IEventSchedule* schedule = Maybe<IEventSchedule>();
    return schedule && schedule->IsOnActiveSpan(*booster.AvailableDuringEventData);
}
