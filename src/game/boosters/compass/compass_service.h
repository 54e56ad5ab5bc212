// Chooses the item that the compass points at. Distances are measured on the ground of the map.
#pragma once

#include "base/math/math.h"
#include "ecs/entity.h"

Vec2 GetCompassWorldPos();  // the place on the map under the compass

// Both return null if there is nothing to point at. Only FindCompassTarget prefers the high-priority hint targets.
GameEntity FindCompassTarget();
GameEntity GetNearestCollectable(Vec2 position);

void ChooseCompassTarget(GameEntity item);  // flags it as CompassTarget
void ClearCompassTargets();

// Drops a distant target if another item is nearer, so that a new one is chosen. Returns whether it did.
bool TryRefreshingTarget(Vec2 currentPos, GameEntity target);
