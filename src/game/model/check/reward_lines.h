// What the content check and the checks of single features know of a reward's lines.
#pragma once

#include "game/model/products/consumable_data.h"

inline bool GrantsNothing(const ProductReward& line) {
    const RewardData* kind = line.RewardData.Get();
    return !kind || !kind->CanGrant() || line.Amount <= 0;
}
