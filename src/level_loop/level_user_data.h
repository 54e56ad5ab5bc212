// Loads and saves the records of the level loop. Each game has its own keys, except for the hint.
#pragma once

#include <string>
#include <string_view>

#include "app/data/user_data.h"
#include "ecs/contexts.h"
#include "ecs/reactive.h"
#include "level_loop/level_records.h"

std::string ActiveGameName();

// The key of a record: the active game's name followed by Ending.
template <class Record>
struct LevelKey {
    std::string_view Ending;
    std::string Text() const { return ActiveGameName().append(Ending); }
};

inline constexpr LevelKey<CompletedLevels> CompletedLevelsKey{".CompletedLevels"};
inline constexpr LevelKey<HighestLevel> HighestLevelKey{".HighestLevel"};
inline constexpr LevelKey<CurrentLevelMetaData> LevelMetaDataKey{".Level.Normal.MetaData"};
inline constexpr LevelKey<TotalLevels> TotalLevelsKey{".Level.TotalLevels"};
inline constexpr LevelKey<TotalLevelStarts> TotalLevelStartKey{".TotalLevelStart"};
inline constexpr LevelKey<TotalLevelStartsFirstSession> TotalLevelStartsFirstSessionKey{
    ".TotalLevelStartsFirstSession"};
inline constexpr LevelKey<TotalLevelCompletes> TotalLevelCompletesKey{".TotalLevelCompletes"};
inline constexpr LevelKey<TotalLevelCompletesFirstSession> TotalLevelCompletesFirstSessionKey{
    ".TotalLevelCompletesFirstSession"};
inline constexpr LevelKey<TotalLevelRetries> TotalLevelRetriesKey{".TotalLevelRetries"};
inline constexpr std::string_view LevelHintKey = "Game.Level.Hint";

template <class Record>
auto& ContextOfRecord() {
    return The<ecs::ContextType<Record::Row.Context>>();
}

int ReadLevelCounter(std::string_view key);  // a missing or negative one is 0

// While a level is complete, the saved progress is one level ahead of these two records; see
// CompletedLevelsUserDataTearDownSystem. They are then neither loaded nor saved.
template <class Record>
bool IsSavedAhead() {
    constexpr bool isProgress = std::same_as<Record, CompletedLevels> || std::same_as<Record, HighestLevel>;
    return isProgress && Game().Has<LevelComplete>();
}

template <class Counter>
void LoadLevelRecord(LevelKey<Counter> key) {
    if (!IsSavedAhead<Counter>()) ContextOfRecord<Counter>().Replace(Counter{ReadLevelCounter(key.Text())});
}
template <class Counter>
void SaveLevelRecord(LevelKey<Counter> key, const Counter& counter) {
    if (!IsSavedAhead<Counter>()) The<UserData>().SetInt(key.Text(), counter.Value);
}

void LoadLevelRecord(LevelKey<CurrentLevelMetaData> key);  // a missing or unreadable one changes nothing
void SaveLevelRecord(LevelKey<CurrentLevelMetaData> key, const CurrentLevelMetaData& record);
void SaveLevelRecord(LevelKey<TotalLevels> key, const TotalLevels& total);  // also tells analytics

// Loads a record at the start and whenever the user data is loaded again, and saves it whenever it changes.
template <class Record>
class LevelUserDataSystem : public Reactive {
public:
    explicit LevelUserDataSystem(LevelKey<Record> key)
        : Reactive(
              Added<Record>(),
              [key](ecs::Entity<Record::Row.Context> holder) { SaveLevelRecord(key, holder.template Get<Record>()); }),
          key(key) {}

    void Initialise(UserData& data) {
        if (!data.IsLoaded()) LoadLevelRecord(key);
        data.WhenLoaded(life, [this] { LoadLevelRecord(key); });
    }
    void TearDown() { life.End(); }

private:
    const LevelKey<Record> key;
    Scope life{"level user data"};
};

// Moves the progress of older versions to the active game's keys.
struct LevelUserDataMigrationSystem {
    void Initialise(GameContext& game, UserData& data);
};

// Saves the progress of the next level as soon as a level is complete, so that a game that is closed or killed on the
// popup goes on there. The next start saves the true progress again.
class CompletedLevelsUserDataTearDownSystem : public Reactive {
public:
    CompletedLevelsUserDataTearDownSystem();
    void TearDown();
};

// The three counters rise by one in a frame, however many requests it had. With `isFirstSession`, the counter of the
// first session rises too.
class TotalLevelStartsSystem : public Reactive {
public:
    explicit TotalLevelStartsSystem(bool isFirstSession);
};
class TotalLevelCompletesSystem : public Reactive {
public:
    explicit TotalLevelCompletesSystem(bool isFirstSession);
};
// Must run after StartLevelSystem, which decides whether the level keeps its metadata.
class TotalLevelRetriesSystem : public Reactive {
public:
    TotalLevelRetriesSystem();
};
