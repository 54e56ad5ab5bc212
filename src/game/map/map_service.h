// The map in play, for all who ask about it.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/math/math.h"
#include "ecs/entity.h"

struct ItemData;
struct LoadMapTrackingInfo;
struct MapData;
struct MapLoadingOptions;
struct MaskData;

// Null where none is played.
const MapData* CurrentMap();
const MapLoadingOptions* CurrentMapOptions();
std::string NameInPlay(const MapData& map);  // as the player reads it
inline bool IsPlayingMap() { return CurrentMap() != nullptr; }

// Asks for a map, from the next frame on. Refused while another is being loaded.
void RequestMap(const MapData& map, std::string contextLocation, std::string unlockType);

const ItemData* FindItemOnMap(std::string_view id);  // null where the map has none
const MaskData* FindMask(std::string_view id);

// An entity for the group of an item, once.
void RegisterGroup(const ItemData& item);
void DestroyMapObjects(std::string_view areaId = {});  // none: of the whole map

// The part of an area that is played, in world coordinates.
Rect AreaBounds(GameEntity area);

// Round the areas; nothing at the origin where there are none.
Rect PlayableAreasBounds();
Rect UnlockedAreasBounds();

// Finds that the player works towards: those that open the next area, else all. A pair counts as one.
struct FindsGoal {
    int Found = 0, Needed = 0;
    int Left() const { return Found < Needed ? Needed - Found : 0; }
};
FindsGoal CurrentGoal();
GameEntity NextAreaToUnlock();  // null when nothing more opens by finds

// Of the map in play, for whoever chooses the moment for an offer. No where none is played.
bool IsMainFlow();    // in a world that opens by play; no jumble, no match against others
bool HasNextWorld();  // one is still locked behind it
