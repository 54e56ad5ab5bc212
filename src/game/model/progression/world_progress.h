// What the player has reached on worlds and maps, and what that opens. Worlds open along a progression, one behind the
// other; each has its classic map and maps of other modes.
#pragma once

#include "game/model/modes/game_mode.h"

#include <string>
#include <string_view>
#include <vector>

struct AreaData;
struct MapData;
struct MapLoadingOptions;
struct WorldData;

// --- maps of a world; null where there is none

const MapData* MapByMode(const WorldData& world, GameMode mode, ProgressionType type = ProgressionType::Default);
const MapData* ClassicMap(const WorldData& world, ProgressionType type = ProgressionType::Default);
std::vector<const MapData*> PlayableMaps(const WorldData& world, ProgressionType type);  // on the world's card

// --- maps

int CompletedCount(const MapData& map);
inline bool IsCompleted(const MapData& map) { return CompletedCount(map) > 0; }
bool IsStarted(const MapData& map);
void SetStarted(const MapData& map, bool started);  // a new start clears a failure
bool IsFailed(const MapData& map);
void SetFailed(const MapData& map, bool failed);  // a map that was once completed never fails
bool IsClassicMap(const MapData& map);
bool IsUnlocked(const MapData& map);

int CollectedItemsCount(const MapData& map);              // in this round
int TotalItemsCollectedInAllSession(const MapData& map);  // with all completed rounds
bool AreAllItemsCollected(const MapData& map, int variant);
float ProgressPercent(const MapData& map, int variant);  // from 0 to 1
void ResetProgress(const MapData& map);                  // finds and the seed; the next round is laid out anew

// The seed of all chance in the map's layout: what the load asks for, else the saved one; a new one is saved.
int RandomSeed(const MapData& map, const MapLoadingOptions* options);

// --- worlds

bool IsPremium(const WorldData& world);
bool IsPurchased(const WorldData& world);
bool IsUnlocked(const WorldData& world, ProgressionType type = ProgressionType::Default);
bool IsUnlockedByPreviousClassicMapWorld(const WorldData& world, ProgressionType type);
std::string UnlockMethod(const WorldData& world, ProgressionType type);  // as tracking calls it
bool IsModeCompleted(const WorldData& world, GameMode mode, ProgressionType type);
bool AreAdditionalModesAccessibleFromUI(const WorldData& world, ProgressionType type);
bool HasPlayerPlayedAnySideModes(const WorldData& world, ProgressionType type);
bool IsEliteHuntComplete(const WorldData& world, ProgressionType type);
bool IsEliteHuntAccessible(const WorldData& world, ProgressionType type);
bool IsEliteHuntFeatureUnlocked();
bool IsOptionalEliteHunt();  // beside the next world, not before it

// --- worlds along a progression

// The one so many places behind this one, or before it; null where there is none.
const WorldData* WorldBehind(const WorldData& world, ProgressionType type, int places = 1);
const WorldData* NextUnlockableWorld(const WorldData& world, ProgressionType type);
const WorldData* HighestUnlockedWorld(ProgressionType type = ProgressionType::Default);
int CompletedWorldsCount(ProgressionType type);
bool AreAllWorldsUnlocked(ProgressionType type);
bool HasFinishedAllClassicMaps(ProgressionType type);
bool BeginsOnMap();  // a new player, who has never been home
const WorldData* WorldOfArea(const AreaData& area);
