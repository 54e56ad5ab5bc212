// Access to the current map.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/math/math.h"
#include "ecs/entity.h"
#include "game/model/modes/game_mode.h"

struct GameModeData;
struct ItemData;
struct LoadMapTrackingInfo;
struct MapData;
struct MapLoadingOptions;
struct MaskData;

// These return null if no map is being played.
const MapData* CurrentMap();
const MapLoadingOptions* CurrentMapOptions();
const GameModeData* GetCurrentMode();
std::string NameInPlay(const MapData& map);  // the displayed name
inline bool IsPlayingMap() { return CurrentMap() != nullptr; }
bool IsPlayerOnMapOfMode(GameMode type);

// Requests a map, which starts to load in the next frame. It is refused while another map is loading.
void RequestMap(const MapData& map, std::string contextLocation, std::string unlockType);

const ItemData* FindItemDataById(std::string_view id);  // null where the map has none
const MaskData* FindMask(std::string_view id);

// Creates the entity of the item's group, unless it exists.
void RegisterGroup(const ItemData& item);
void DestroyMapObjects(std::string_view areaId = {});  // an empty id means the whole map

// The part of an area that is played, in world coordinates: as its view reports it, or else as authored.
Rect AreaBounds(GameEntity area);
Rect AuthoredAreaBounds(GameEntity area);

// The bounding box of those areas, or an empty rectangle at the origin if there are none.
Rect PlayableAreasBounds();
Rect UnlockedAreasBounds();

// Finds that the player works towards: those that open the next area, else all. A pair counts as one.
struct FindsGoal {
    int Found = 0, Needed = 0;
    int Left() const { return Found < Needed ? Needed - Found : 0; }
};
FindsGoal CurrentGoal();
GameEntity NextAreaToUnlock();  // null if no more areas unlock by finds

// Questions about the current map, used to time offers. Both are false if no map is being played.
bool IsMainFlow();    // the world is not premium, and BelongsToMainFlow holds for its mode
bool HasNextWorld();  // a locked world follows this one

// Whether the current map belongs to a locked world, as after the pass for all maps has expired.
bool IsPlayingALockedMap();
