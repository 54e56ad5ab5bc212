// The player's progress on worlds and maps, and what it unlocks. Worlds unlock one after another along a progression;
// each has a classic map and maps of other modes.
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
// those offered on the world's card
std::vector<const MapData*> PlayableMaps(const WorldData& world, ProgressionType type);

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
int TotalItemsCollectedInAllSession(const MapData& map);  // including completed rounds
bool AreAllItemsCollected(const MapData& map, int variant);
float ProgressPercent(const MapData& map, int variant);  // from 0 to 1
void ResetProgress(const MapData& map);                  // clears the finds and the seed

// The seed of the map's layout: the one in the options, or else the saved one. If there is neither, a new one is saved.
int RandomSeed(const MapData& map, const MapLoadingOptions* options);

// --- worlds

bool HasAccessToAllMapsOnUserdata();  // until the expiration system ends the pass
bool IsPremium(const WorldData& world);
bool IsPurchased(const WorldData& world);
bool IsUnlocked(const WorldData& world, ProgressionType type = ProgressionType::Default);
bool IsUnlockedByPreviousClassicMapWorld(const WorldData& world, ProgressionType type);
std::string UnlockMethod(const WorldData& world, ProgressionType type);  // the name used in analytics
bool IsModeCompleted(const WorldData& world, GameMode mode, ProgressionType type);
bool AreAdditionalModesAccessibleFromUI(const WorldData& world, ProgressionType type);
bool HasPlayerPlayedAnySideModes(const WorldData& world, ProgressionType type);
bool IsEliteHuntComplete(const WorldData& world, ProgressionType type);
bool IsEliteHuntAccessible(const WorldData& world, ProgressionType type);
bool IsEliteHuntFeatureUnlocked();
bool IsOptionalEliteHunt();  // not required to unlock the next world

// --- worlds along a progression

// The world `places` after this one (before it, if negative), or null.
const WorldData* WorldBehind(const WorldData& world, ProgressionType type, int places = 1);
const WorldData* NextUnlockableWorld(const WorldData& world, ProgressionType type);
const WorldData* FirstWorldToComplete(ProgressionType type);  // of the unlocked ones; null once all are completed
const WorldData* HighestUnlockedWorld(ProgressionType type = ProgressionType::Default);
int CompletedWorldsCount(ProgressionType type);
bool AreAllWorldsUnlocked(ProgressionType type);
bool HasFinishedAllClassicMaps(ProgressionType type);
bool BeginsOnMap();  // true until the player has seen the home screen
const WorldData* WorldOfArea(const AreaData& area);
// The world whose package holds the map's scenery and pictures. A challenge is played in an area of another world.
const WorldData& WorldShownBy(const MapData& map);
