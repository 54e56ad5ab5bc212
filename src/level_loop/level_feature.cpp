/*
 * Assembles the level loop as an ordered list of systems, with hooks at the places where a game
 * may put its own. Saved progress is migrated and attached first, then come the provider, the hint
 * and the timer, then the start and the end of a level, and last the lifetime counters with their
 * saving. After TearDown the loop no longer executes.
 */
#include "level_loop/level_feature.h"

#include "level_loop/level_hint.h"
#include "level_loop/level_lifetime_values.h"
#include "level_loop/level_systems.h"
#include "level_loop/level_user_data.h"

void LevelFeatureHooks::AddTrackLevelStartedSystem(Feature& loop) const { loop.Add<TrackLevelStartedSystem>(); }
void LevelFeatureHooks::AddLevelBlockAdsSystem(Feature& loop) const { loop.Add<LevelBlockAdsSystem>(); }
void LevelFeatureHooks::AddStartLevelSystem(Feature& loop) const { loop.Add<StartLevelSystem>(); }
void LevelFeatureHooks::AddLevelFailedSystem(Feature& loop) const { loop.Add<LevelFailedSystem>(); }
void LevelFeatureHooks::AddLevelCompleteSystem(Feature& loop) const { loop.Add<LevelCompleteSystem>(); }
// Adds just the tear-down part; persist(CompletedLevelsKey) in the constructor covers the running
// loop.
void LevelFeatureHooks::AddCompletedLevelsUserDataSystem(Feature& loop) const {
    loop.Add<CompletedLevelsUserDataTearDownSystem>();
}

LevelFeature::LevelFeature(const LevelFeatureHooks& hooks, bool isFirstSession) : Feature("LevelFeature") {
    // The key's type selects the record, so persist(TotalLevelsKey) adds the saving system for
    // that key's record.
    const auto persist = [this]<class Record>(LevelKey<Record> key) { Add<LevelUserDataSystem<Record>>(key); };

    Add<GrantNoAdsSystem>();
    Add<LevelUserDataMigrationSystem>();
    Add<SwitchLevelProviderSystem>();
    persist(HighestLevelKey);
    persist(CompletedLevelsKey);
    persist(LevelMetaDataKey);  // before StartLevelSystem, which reads the saved metadata back
    hooks.AddLevelCheatsSystem(*this);
    Add<InitializeLevelProviderSystem>();
    Add<LevelHintFeature>();
    Add<LevelTimerSystem>();
    hooks.AddTrackLevelStartedSystem(*this);
    hooks.AddStartLevelSystem(*this);
    Add<HighestLevelSystem>();
    hooks.AddLevelBlockAdsSystem(*this);
    hooks.AddLevelFailedSystem(*this);
    hooks.AddLevelCompleteSystem(*this);

    persist(TotalLevelsKey);
    // The start, complete and retry counters each stand before the system that saves them.
    Add<TotalLevelStartsSystem>(isFirstSession);
    persist(TotalLevelStartKey);
    persist(TotalLevelStartsFirstSessionKey);
    Add<TotalLevelCompletesSystem>(isFirstSession);
    persist(TotalLevelCompletesKey);
    persist(TotalLevelCompletesFirstSessionKey);
    Add<TotalLevelRetriesSystem>();
    Add<LevelLifetimeValuesSystem>();
    persist(TotalLevelRetriesKey);
    hooks.AddCompletedLevelsUserDataSystem(*this);
}

void LevelFeature::Execute() {
    if (!isTornDown) Feature::Execute();
}

void LevelFeature::TearDown() {
    // Nothing resets this flag, so another run needs a new LevelFeature.
    isTornDown = true;
    Feature::TearDown();
}
