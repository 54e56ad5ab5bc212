// Coins that the player is to get, but that are not in the purse yet: a popup offers them, or a race may return its
// fee. The amount is saved, so that the next start pays it if the game is killed before.
#pragma once

#include "app/data/persistent.h"
#include "game/economy/currencies/currency_transaction.h"

class OwedCoins {
public:
    explicit OwedCoins(std::string key) : amount(std::move(key)) {}

    int Amount() const { return amount.Get(); }
    void Set(int coins) const;  // 0 if nothing is owed any more
    // Returns the amount and clears it. The caller must pay in the same frame, so that both changes are in one save.
    int Take() const;
    void Pay(const CurrencyTransactionRequest& request) const;  // at once, without an animation

private:
    Persistent<int> amount;
};
