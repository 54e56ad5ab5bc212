// What the rest of a game may ask of the level loop. level_records.h explains level numbers and content levels.
#pragma once

#include <optional>

struct LevelMetaData;

namespace LevelService {

// The values of the records of these names, which must exist.
int LevelCount();
int CurrentLevel();
int HighestLevel();
int CompletedLevels();
LevelMetaData& MetaData();  // changes are saved after SaveMetaData

// After the last content level, all but the first RemovedLowerLevels repeat. At least one level repeats.
bool IsAtLevelCap();
int RemovedLowerLevels();
int RepeatingLevelCount();

int NextLevel();  // the level number that StartNextLevel requests

// The value of HighestLevel once `level` is in play and `completed` levels are complete.
int HighestLevelAfter(int level, int completed);

// These make a request; the level starts when the loop's systems next run.
void StartLevel(int level);
void StartPreviousLevel();
void StartCurrentLevel();
void StartNextLevel();

bool IsRunning();  // whether the active game uses the loop
bool HasLevels();
bool IsNormalLevel();  // also true before the first start
bool HasLevelEnded();
bool IsStartPending();

// Identifies the attempt in play, so that code that has waited for an ad can tell whether it is still the same. Empty
// if the level has ended or another start is pending.
std::optional<int> AttemptInPlay();

// Keeps the saved metadata if it belongs to this level number, and otherwise begins anew.
void InitializeMetaData(int level);
void SaveMetaData();

void CleanUp();

}  // namespace LevelService
