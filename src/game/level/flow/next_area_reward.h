// A booster that the player may be offered when an area opens.
#pragma once

struct BoosterData;

struct BoosterAmountData {
    const BoosterData* Booster = nullptr;  // null: nothing is offered
    int Amount = 0;
};
BoosterAmountData DrawNextAreaReward();
