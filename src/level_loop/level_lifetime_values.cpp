/*
 * Registers functions with LtvService, if there is one. They read the counters when a value is
 * retrieved, not at registration, so the values stay current while `life` is open.
 */
#include "level_loop/level_lifetime_values.h"

#include "ecs/value_of.h"
#include "level_loop/level_user_data.h"
#include "services/lifetime_value/lifetime_value.h"

void LevelLifetimeValuesSystem::Initialise() {
    LtvService* ltv = Maybe<LtvService>();
    if (!ltv) return;
    constexpr std::pair<LtvParam, int (*)()> Values[] = {
        {LtvParam::Retries, [] { return ValueOf<TotalLevelRetries>(); }},
        {LtvParam::LevelStarts, [] { return ValueOf<TotalLevelStarts>(); }},
        {LtvParam::LevelStartsFirstSession, [] { return ValueOf<TotalLevelStartsFirstSession>(); }},
        {LtvParam::LevelCompletes, [] { return ValueOf<TotalLevelCompletes>(); }},
        {LtvParam::LevelCompletesFirstSession, [] { return ValueOf<TotalLevelCompletesFirstSession>(); }},
        {LtvParam::MaxLevel, [] { return ValueOf<CompletedLevels>(); }},
    };
    // Reopened before registering, since TearDown ends this scope and with it the registrations.
    life.Reopen();
    for (const auto& [param, function] : Values) ltv->RegisterRetrievingFunction(life, param, function);
}
