/*
 * Moves owed coins from their own saved record into the purse: Pay goes through Take, which clears
 * the record first, so the same debt is not paid twice.
 */
#include "game/economy/coins/owed_coins.h"

#include "game/economy/coins/coins_service.h"
#include "game/economy/currencies/currencies_service.h"

void OwedCoins::Set(int coins) const {
    if (coins > 0) {
        amount.Set(coins);
    } else if (amount.Exists()) {
        amount.Delete();
    }
}

int OwedCoins::Take() const {
    const int coins = Amount();
    Set(0);
    return coins;
}

void OwedCoins::Pay(const CurrencyTransactionRequest& request) const {
    if (const int coins = Take(); coins > 0) {
        The<CurrenciesService>().CollectCurrency(coins, MainCurrency(), request, true);
    }
}
