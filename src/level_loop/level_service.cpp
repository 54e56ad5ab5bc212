/*
 * Answers questions about the level loop and turns commands into StartLevel requests, keeping its
 * state in the Game() records. The start functions adjust the counters at most and create a
 * request, which StartLevelSystem consumes later. Below the level cap HighestLevel decides which
 * level comes next; from the cap on CompletedLevels does, since it can grow past the content.
 */
#include "level_loop/level_service.h"

#include <algorithm>

#include "app/config/config.h"
#include "ecs/contexts.h"
#include "level_loop/level_config.h"
#include "level_loop/level_provider.h"
#include "level_loop/level_records.h"
#include "level_loop/level_user_data.h"

static void RequestStart(int level) { Game().Create(StartLevel{level}); }

namespace LevelService {

int LevelCount() { return Game().Get<::LevelCount>().Value; }
int CurrentLevel() { return Game().Get<::CurrentLevel>().Value; }
int HighestLevel() { return Game().Get<::HighestLevel>().Value; }
int CompletedLevels() { return Game().Get<::CompletedLevels>().Value; }
LevelMetaData& MetaData() { return Game().Get<CurrentLevelMetaData>().Data; }

bool IsAtLevelCap() { return HighestLevel() >= LevelCount() - 1; }

int RemovedLowerLevels() {
    const float fraction = std::clamp(Config<LevelConfig>().RemovedLowerLevels, 0.0f, 1.0f);
    // With 10 levels, a fraction of 0.25 removes 2 and a fraction of 1 removes 9, so the divisor
    // in ConvertLevelIndex stays above 0.
    return std::min(static_cast<int>(fraction * static_cast<float>(LevelCount())), std::max(LevelCount() - 1, 0));
}

int RepeatingLevelCount() { return LevelCount() - RemovedLowerLevels(); }

int NextLevel() { return (IsAtLevelCap() ? CompletedLevels() : HighestLevel()) + 1; }

int HighestLevelAfter(int level, int completed) {
    // With 10 levels, repeating content level 3 at highest 9 and completed 12 keeps 9. After a
    // step back to completed 4, level 4 lowers a highest of 5 to 4.
    const int reached = std::min(HighestLevel(), completed);
    return level < reached ? reached : std::min(level, LevelCount() - 1);
}

void StartLevel(int level) {
    level = std::max(level, 0);
    Game().Replace(::HighestLevel{std::min(level, LevelCount())});
    Game().Replace(::CompletedLevels{level});
    RequestStart(level);
}

void StartPreviousLevel() {
    const int completed = std::max(CompletedLevels() - 1, 0);
    Game().Replace(::CompletedLevels{completed});
    RequestStart(completed < HighestLevel() ? HighestLevel() - 1 : completed);
}

void StartCurrentLevel() { RequestStart(IsAtLevelCap() ? CompletedLevels() : HighestLevel()); }

void StartNextLevel() {
    // Must be read before CompletedLevels grows: at the cap with 12 completed it gives 13, but
    // after the increment it would give 14 and skip a level.
    const int next = NextLevel();
    Game().Replace(::CompletedLevels{CompletedLevels() + 1});
    RequestStart(next);
}

bool IsRunning() { return Game().Has<::CompletedLevels>(); }

bool HasLevels() {
    const GameContext& game = Game();
    return game.Has<LevelProvider>() && game.Has<::LevelCount>() && LevelCount() > 0;
}

bool IsNormalLevel() {
    const LevelType* type = Game().Find<LevelType>();
    return !type || type->Value == NormalLevelType;
}

bool HasLevelEnded() { return Game().Has<LevelComplete>() || Game().Has<LevelFailed>(); }

bool IsStartPending() { return !Game().Group(All<::StartLevel>().None<Destroyed>()).IsEmpty(); }

std::optional<int> AttemptInPlay() {
    const GameContext& game = Game();
    if (!game.Has<LevelType>() || HasLevelEnded() || IsStartPending()) return std::nullopt;
    // StartLevelSystem raises TotalLevels with each level it starts, so a retry of the same level
    // number yields a different value.
    return game.Get<TotalLevels>().Value;
}

void InitializeMetaData(int level) {
    LoadLevelRecord(LevelMetaDataKey);
    const CurrentLevelMetaData* record = Game().Find<CurrentLevelMetaData>();
    // A retry of the same level number keeps its failures and duration; another number starts from
    // zero.
    if (record && record->Type == NormalLevelType && record->Level == level) return;
    Game().Replace(CurrentLevelMetaData{.Level = level, .Type = std::string(NormalLevelType)});
}

// MetaData hands out a reference, so edits made through it need this Touch to count as a change of
// the record.
void SaveMetaData() { Game().Touch<CurrentLevelMetaData>(); }

void CleanUp() {
    GameContext& game = Game();
    game.Set<LevelReused>(false);
    game.Set<LevelComplete>(false);
    game.Set<LevelFailed>(false);
    game.Get<LevelProvider>().Value->CleanUp();
}

}  // namespace LevelService
