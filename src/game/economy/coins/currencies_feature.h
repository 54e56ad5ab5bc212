// Provides CurrenciesService, and settles the player's coins when the game starts.
#pragma once

#include "base/core/the.h"
#include "ecs/feature.h"
#include "game/economy/coins/coins_records.h"
#include "game/economy/currencies/currencies_service.h"

class CurrenciesFeature : public Feature {
public:
    CurrenciesFeature();

private:
    CurrenciesService service;
    Provide<CurrenciesService> here{service};
};

// Called in the frame in which the existing player's coins are paid, so that their popup does not return.
void SetExistingUserCurrencyAwarded(const CurrencyData& currency);

// The boosters that a balance buys at this price. If it buys any, each kind is given at least once.
CurrencyCompensationData CompensationFor(const CurrencyData& currency, double balance, int coinsPerBooster);
