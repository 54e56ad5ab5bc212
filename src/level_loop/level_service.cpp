#include "level_loop/level_service.h"

#include <algorithm>

#include "app/config/config.h"
#include "ecs/contexts.h"
#include "level_loop/level_config.h"
#include "level_loop/level_provider.h"
#include "level_loop/level_records.h"
#include "level_loop/level_user_data.h"

static void RequestStart(int level) { The<GameContext>().Create(StartLevel{level}); }

namespace LevelService {

int LevelCount() { return The<GameContext>().Get<::LevelCount>().Value; }
int CurrentLevel() { return The<GameContext>().Get<::CurrentLevel>().Value; }
int HighestLevel() { return The<GameContext>().Get<::HighestLevel>().Value; }
int CompletedLevels() { return The<GameContext>().Get<::CompletedLevels>().Value; }
LevelMetaData& MetaData() { return The<GameContext>().Get<CurrentLevelMetaData>().Data; }

bool IsAtLevelCap() { return HighestLevel() >= LevelCount() - 1; }

int RemovedLowerLevels() {
    const float fraction = std::clamp(Config<LevelConfig>().RemovedLowerLevels, 0.0f, 1.0f);
    return std::min(static_cast<int>(fraction * static_cast<float>(LevelCount())), std::max(LevelCount() - 1, 0));
}

int RepeatingLevelCount() { return LevelCount() - RemovedLowerLevels(); }

int NextLevel() { return (IsAtLevelCap() ? CompletedLevels() : HighestLevel()) + 1; }

int HighestLevelAfter(int level, int completed) {
    const int reached = std::min(HighestLevel(), completed);
    return level < reached ? reached : std::min(level, LevelCount() - 1);
}

void StartLevel(int level) {
    level = std::max(level, 0);
    The<GameContext>().Replace(::HighestLevel{std::min(level, LevelCount())});
    The<GameContext>().Replace(::CompletedLevels{level});
    RequestStart(level);
}

void StartPreviousLevel() {
    const int completed = std::max(CompletedLevels() - 1, 0);
    The<GameContext>().Replace(::CompletedLevels{completed});
    RequestStart(completed < HighestLevel() ? HighestLevel() - 1 : completed);
}

void StartCurrentLevel() { RequestStart(IsAtLevelCap() ? CompletedLevels() : HighestLevel()); }

void StartNextLevel() {
    const int next = NextLevel();
    The<GameContext>().Replace(::CompletedLevels{CompletedLevels() + 1});
    RequestStart(next);
}

bool IsRunning() { return The<GameContext>().Has<::CompletedLevels>(); }

bool HasLevels() {
    const GameContext& game = The<GameContext>();
    return game.Has<LevelProvider>() && game.Has<::LevelCount>() && LevelCount() > 0;
}

bool IsNormalLevel() {
    const LevelType* type = The<GameContext>().Find<LevelType>();
    return !type || type->Value == NormalLevelType;
}

bool HasLevelEnded() { return The<GameContext>().Has<LevelComplete>() || The<GameContext>().Has<LevelFailed>(); }

bool IsStartPending() { return !The<GameContext>().Group(All<::StartLevel>().None<Destroyed>()).IsEmpty(); }

std::optional<int> AttemptInPlay() {
    const GameContext& game = The<GameContext>();
    if (!game.Has<LevelType>() || HasLevelEnded() || IsStartPending()) return std::nullopt;
    return game.Get<TotalLevels>().Value;
}

void InitializeMetaData(int level) {
    LoadLevelRecord(LevelMetaDataKey);
    const CurrentLevelMetaData* record = The<GameContext>().Find<CurrentLevelMetaData>();
    if (record && record->Type == NormalLevelType && record->Level == level) return;
    The<GameContext>().Replace(CurrentLevelMetaData{.Level = level, .Type = std::string(NormalLevelType)});
}

void SaveMetaData() { The<GameContext>().Touch<CurrentLevelMetaData>(); }

void CleanUp() {
    GameContext& game = The<GameContext>();
    game.Set<LevelReused>(false);
    game.Set<LevelComplete>(false);
    game.Set<LevelFailed>(false);
    game.Get<LevelProvider>().Value->CleanUp();
}

}  // namespace LevelService
