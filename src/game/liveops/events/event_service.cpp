#include "game/liveops/events/event_service.h"

#include "app/config/config.h"
#include "game/liveops/events/event_ads_config.h"
#include "game/liveops/events/event_data.h"
#include "game/map/device_time/device_time.h"
#include "game/map/map_records.h"
#include "game/model/progression/world_progress.h"

bool AreEventsUnlocked() {
    return CompletedWorldsCount(ProgressionType::Default) >= Config<EventsConfig>().EventsUnlockMapsCountRequirement;
}

const TimeLimitedEventData* EventInPlay() {
    const GameContext& game = The<GameContext>();
    const PlayableTimeLimitedEvent* event = game.Find<PlayableTimeLimitedEvent>();
    return event && game.Has<MapDataRecord>() ? event->Value : nullptr;
}

bool IsOnLastLevelOfEvent() {
    const TimeLimitedEventData* event = EventInPlay();
    const TimeLimitedEventCurrentLevel* level = The<GameContext>().Find<TimeLimitedEventCurrentLevel>();
    if (!event || !level) return false;
    const int levels = std::min(static_cast<int>(event->Levels.size()), Config<EventsConfig>().EventsMaxLevels);
    return level->Value >= levels - 1;
}

bool ShouldUseOptimizations() {
    return Config<EventAdsConfig>().EventsInterstitialsOptimizationEnabled &&
           The<GameContext>().Has<PlayableTimeLimitedEvent>();
}

bool CanShowInterstitialOnLevelCompleted() {
    const EventAdsConfig& config = Config<EventAdsConfig>();
    if (!ShouldUseOptimizations() || !EventInPlay()) return true;
    const TimeSinceLastAdBreak* since = The<GameContext>().Find<TimeSinceLastAdBreak>();
    const int apart = config.EventsInterstitialsOptimizationShowAdInBetweenStagesTimeThreshold;
    return since && since->Value > static_cast<float>(apart);
}

void ResetTimeLimitedEventProgress(const TimeLimitedEventData& event, EventProgress what) {
    constexpr std::chrono::days HalfAYear{180};
    const Persistent<DateTime> started = saved::EventStarted[event.Id];
    if (!event.ResetIfStartedBefore6Months || !started.Exists()) return;
    if (DeviceTime() - started.Get() <= HalfAYear) return;
    if (what.Tickets) saved::EventTickets[event.Id].Delete();
    if (what.Rewards) saved::EventRewards[event.Id].Delete();
}
