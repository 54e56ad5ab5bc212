/*
 * Combines the records of time-limited events with the current configuration. The number of levels
 * and the rewards are worked out on each call, not stored, so they follow the config.
 * FulfilledRewardsCount goes through GetRewards for that reason: it must count the stars that are
 * on offer.
 */
#include "game/model/events/event_data.h"

#include "app/config/config.h"
#include "base/core/log.h"
#include "ecs/contexts.h"
#include "game/model/config/less_free_boosters_config.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/worlds/world_data.h"

static const Logger logger{"Events"};

const TimeLimitedEventData* TimeLimitedEventData::FindById(std::string_view id) {
    const auto* events = Game().Find<TimeLimitedEvents>();
    if (!events) {
        logger.Error("the event '{}' is asked for before the list of events exists", id);
        return nullptr;
    }
    const auto found = std::ranges::find(events->Value, id, &TimeLimitedEventData::Id);
    return found == events->Value.end() ? nullptr : *found;
}

int TimeLimitedEventData::LevelsCount() const {
    // With 10 levels, a limit of 5 gives 5 and a limit of 20 gives 10; a negative limit gives 0.
    return std::clamp(Config<EventsConfig>().EventsMaxLevels, 0, static_cast<int>(Levels.size()));
}

bool TimeLimitedEventData::IsSeasonal() const {
    // The first level stands for the whole event. An event without levels, map or mode is not
    // seasonal.
    const MapData* map = Levels.empty() ? nullptr : Levels.front().Map.Get();
    return map && map->GameMode.Get() && IsSeasonalEvent(map->GameMode->Type);
}

const TimeLimitedEventData::Stars& TimeLimitedEventData::GetRewards() const {
    const auto& experiment = Config<LessFreeBoostersConfig>();
    const auto& versions = experiment.LessRewardsForHuntFeverEventData;
    if (Id != "TLE_Weekend" || !experiment.LessFreeBoosterExperimentEnabled || versions.empty()) return Rewards;
    const int last = static_cast<int>(versions.size()) - 1;
    // The version counts from 0 and is clamped: with two versions, 5 picks the second. The check
    // for an empty list above keeps the upper bound from being -1.
    return versions[std::clamp(experiment.LessFreeBoostersOnHuntFeverVersion, 0, last)]->Rewards;
}

int TimeLimitedEventData::FulfilledRewardsCount() const {
    const auto holds = [](const auto& star) { return star->AreConditionsFulfilled(); };
    return static_cast<int>(std::ranges::count_if(GetRewards(), holds));
}
