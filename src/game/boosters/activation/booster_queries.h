// The state of the boosters, for their own systems and for other features.
#pragma once

enum class ConsumableType;
struct BoosterData;
struct ConsumableData;
struct TimeLimitedEventData;

bool IsBoosterActive(ConsumableType type);
bool IsLastActiveBooster(ConsumableType type);

float BoosterSecondsLeft();  // 0 unless a compass or lantern runs

// Only these two change which booster is active.
void StartBooster(const ConsumableData& booster);  // ends the one that is active
void EndActiveBooster();                           // does nothing if none is active

// False for a booster that belongs to an event, unless that event is running.
bool IsAvailable(const BoosterData& booster);

// The time-limited events provide this, because they stand above the boosters. Without it no event is running.
class IEventSchedule {
public:
    virtual ~IEventSchedule() = default;
    virtual bool IsOnActiveSpan(const TimeLimitedEventData& event) const = 0;
};
