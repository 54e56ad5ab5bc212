/*
 * Answers from the game context whether the map is part of an event, and whether an interstitial
 * may follow a level.
 */
#include "game/map/events/event_in_play.h"

#include "app/config/config.h"
#include "ecs/contexts.h"
#include "game/map/map_records.h"
#include "game/model/events/event_ads_config.h"
#include "game/model/events/event_data.h"

const TimeLimitedEventData* EventInPlay() {
    const GameContext& game = Game();
    const PlayableTimeLimitedEvent* event = game.Find<PlayableTimeLimitedEvent>();
    // A playable event alone is not enough: before the map's data is there, no event is in play.
    return event && game.Has<MapDataRecord>() ? event->Value : nullptr;
}

bool IsOnLastLevelOfEvent() {
    const TimeLimitedEventData* event = EventInPlay();
    const TimeLimitedEventCurrentLevel* level = Game().Find<TimeLimitedEventCurrentLevel>();
    if (!event || !level) return false;
    // Levels count from 0, so the last of 5 is 4.
    return level->Value >= event->LevelsCount() - 1;
}

bool ShouldUseOptimizations() {
    return Config<EventAdsConfig>().EventsInterstitialsOptimizationEnabled && Game().Has<PlayableTimeLimitedEvent>();
}

bool CanShowInterstitialOnLevelCompleted() {
    const EventAdsConfig& config = Config<EventAdsConfig>();
    if (!ShouldUseOptimizations() || !EventInPlay()) return true;
    const TimeSinceLastAdBreak* since = Game().Find<TimeSinceLastAdBreak>();
    const int apart = config.EventsInterstitialsOptimizationShowAdInBetweenStagesTimeThreshold;
    // Exactly the threshold is still too soon, and without a recorded time no ad is shown.
    return since && since->Value > static_cast<float>(apart);
}
