// Conditions on the player's progress, from which the offers build their rules.
#pragma once

#include "base/core/predicate.h"

Predicate IsMainFlowPredicate();
Predicate HasNextWorldPredicate();
Predicate HasEqualOrLessItemsToCollectToCompleteMapPredicate(int threshold);
Predicate HasCollectedEnoughItemsInAllMapsPredicate(int count);

// The world in play lies beyond that index of its progression, or at it with more than `areaCount` areas unlocked.
Predicate MainFlowMapAndAreaCompletedPredicate(int mapIndex, int areaCount);
