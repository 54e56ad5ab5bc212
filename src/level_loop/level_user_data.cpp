/*
 * Moves the progress, metadata and counters of the level loop between the user data and the
 * records in the contexts. Loading clamps what was stored before it replaces a record, and the
 * systems answer a replaced record by saving it. Progress also has a path of its own: while a
 * level is complete, SaveProgress writes the numbers of the next one. The migration has to come
 * before progress is read under the active game's keys.
 */
#include "level_loop/level_user_data.h"

#include <algorithm>

#include "app/systems/game_records.h"
#include "app/tracking/tracking.h"
#include "base/records/fields.h"
#include "engine/store/values.h"
#include "level_loop/level_service.h"

template <class F>
void Fields(F& f, LevelMetaData& d) {
    f("Fails", d.Fails);
    f("Duration", d.Duration);
    f("Retries", d.Retries);
    f("Skipped", d.Skipped);
    f("Hint", d.Hint);
}

template <class F>
void Fields(F& f, CurrentLevelMetaData& r) {
    f("Level", r.Level);
    f("Type", r.Type);
    f("Data", r.Data);
}

namespace {

// Without the old key nothing happens, so a second run cannot overwrite newer progress. If the old
// key is there, its value replaces whatever the new key held.
void MoveCounter(UserData& data, std::string_view from, const std::string& to) {
    if (!data.Has(from)) return;
    data.SetInt(to, data.GetInt(from));
    data.Delete(from);
}

void SaveProgress() {
    if (LevelService::IsStartPending()) return;  // the counters are already those of the level that was requested
    // With 4 levels completed and the fifth just won, 5 is saved. `completed` is raised first
    // because HighestLevelAfter takes the new number.
    int completed = LevelService::CompletedLevels(), highest = LevelService::HighestLevel();
    if (Game().Has<LevelComplete>()) {  // saves what they will be once the next level is in play
        ++completed;
        highest = LevelService::HighestLevelAfter(LevelService::NextLevel(), completed);
    }
    The<UserData>().SetInt(CompletedLevelsKey.Text(), completed);
    The<UserData>().SetInt(HighestLevelKey.Text(), highest);
}

template <class Counter>
void CountOne() {
    GameStateContext& state = The<GameStateContext>();
    // The record is replaced rather than changed in place, because the replacement is what
    // LevelUserDataSystem reacts to when it saves the counter.
    state.Replace(Counter{state.Get<Counter>().Value + 1});
}

}  // namespace

std::string ActiveGameName() { return The<AppContext>().Holder<ActiveGame>().Get<GameRecord>().GameName; }

int ReadLevelCounter(std::string_view key) { return std::max(The<UserData>().GetInt(key), 0); }

void LoadLevelRecord(LevelKey<CurrentLevelMetaData> key) {
    std::optional<CurrentLevelMetaData> record = GetRecord<CurrentLevelMetaData>(The<UserData>(), key.Text());
    if (!record) return;
    // Only the record of a normal level is saved, so the type is set here whatever was stored.
    // Negative numbers become 0: a stored Fails of -2 is loaded as 0.
    record->Type = NormalLevelType;
    for (int* counter : {&record->Level, &record->Data.Fails, &record->Data.Retries}) *counter = std::max(*counter, 0);
    record->Data.Duration = std::max(record->Data.Duration, 0.0f);
    Game().Replace(std::move(*record));
}

void SaveLevelRecord(LevelKey<CurrentLevelMetaData> key, const CurrentLevelMetaData& record) {
    if (LevelService::IsNormalLevel()) SetRecord(The<UserData>(), key.Text(), record);
}

// A plain function is preferred to the template of the same name, so a changed total takes this
// path.
void SaveLevelRecord(LevelKey<TotalLevels> key, const TotalLevels& total) {
    The<UserData>().SetInt(key.Text(), total.Value);
    The<Tracking>().SetAnalyticsUserProperty("total_levels", std::to_string(total.Value));
}

void LevelUserDataMigrationSystem::Initialise(GameContext& game, UserData& data) {
    // The old counters are moved first, because CurrentLevel is read from the new key right after.
    MoveCounter(data, "Game.CompletedLevels", CompletedLevelsKey.Text());
    MoveCounter(data, "Game.HighestLevel", HighestLevelKey.Text());
    game.Replace(CurrentLevel{ReadLevelCounter(CompletedLevelsKey.Text())});
}

CompletedLevelsUserDataTearDownSystem::CompletedLevelsUserDataTearDownSystem()
    : Reactive(Added<LevelComplete>() | Removed<LevelComplete>(), Always,
               [](std::span<const GameEntity>) { SaveProgress(); }) {}

void CompletedLevelsUserDataTearDownSystem::TearDown() {
    // Writes the advanced numbers once more, so that they are what remains if the game ends on a
    // completed level.
    if (Game().Has<LevelComplete>()) SaveProgress();
}

TotalLevelStartsSystem::TotalLevelStartsSystem(bool isFirstSession)
    : Reactive(Added<StartLevel>(), [isFirstSession](std::span<const GameEntity>) {
          if (!LevelService::HasLevels()) return;
          CountOne<TotalLevelStarts>();
          if (isFirstSession) CountOne<TotalLevelStartsFirstSession>();
      }) {}

TotalLevelCompletesSystem::TotalLevelCompletesSystem(bool isFirstSession)
    : Reactive(Added<LevelComplete>(), [isFirstSession](std::span<const GameEntity>) {
          CountOne<TotalLevelCompletes>();
          if (isFirstSession) CountOne<TotalLevelCompletesFirstSession>();
      }) {}

TotalLevelRetriesSystem::TotalLevelRetriesSystem()
    : Reactive(Added<StartLevel>(), [](std::span<const GameEntity>) {
          if (!LevelService::HasLevels()) return;
          const LevelMetaData& data = LevelService::MetaData();
          // A start after a fail counts even while Retries is still 0. With both at 0 it is a
          // first attempt.
          if (data.Retries > 0 || data.Fails > 0) CountOne<TotalLevelRetries>();
      }) {}
