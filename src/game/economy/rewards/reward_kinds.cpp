#include "game/economy/rewards/reward_kinds.h"

#include <algorithm>

#include "app/config/app_config.h"
#include "app/config/config.h"
#include "app/data/wallet.h"
#include "game/economy/inventory/inventory.h"

void CurrencyRewardData::Grant(int amount, std::string_view) const { The<Wallet>().AddCurrency(Currency, amount); }

bool CurrencyRewardData::CanGrant() const {
    const std::vector<std::string>& known = Config<AppConfig>().CurrencyIds;
    return std::ranges::find(known, Currency) != known.end();
}

void BoosterRewardData::Grant(int amount, std::string_view) const { AddConsumable(BoosterData->Type, amount); }
