#include "level_loop/level_lifetime_values.h"

#include "level_loop/level_user_data.h"
#include "services/lifetime_value/lifetime_value.h"

template <class Counter>
static int ValueOf() {
    const Counter* counter = ContextOfRecord<Counter>().template Find<Counter>();
    return counter ? counter->Value : 0;
}

void LevelLifetimeValuesSystem::Initialise() {
    LtvService* ltv = Maybe<LtvService>();
    if (!ltv) return;
    constexpr std::pair<LtvParam, int (*)()> Values[] = {
        {LtvParam::Retries, ValueOf<TotalLevelRetries>},
        {LtvParam::LevelStarts, ValueOf<TotalLevelStarts>},
        {LtvParam::LevelStartsFirstSession, ValueOf<TotalLevelStartsFirstSession>},
        {LtvParam::LevelCompletes, ValueOf<TotalLevelCompletes>},
        {LtvParam::LevelCompletesFirstSession, ValueOf<TotalLevelCompletesFirstSession>},
        {LtvParam::MaxLevel, ValueOf<CompletedLevels>},
    };
    life.Reopen();
    for (const auto& [param, function] : Values) ltv->RegisterRetrievingFunction(life, param, function);
}
