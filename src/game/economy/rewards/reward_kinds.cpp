#include "game/economy/rewards/reward_kinds.h"

#include <algorithm>

#include "app/config/app_config.h"
#include "app/config/config.h"
#include "app/data/wallet.h"
#include "game/economy/inventory/inventory.h"
#include "game/economy/tracking/trovara_tracking.h"

void CurrencyRewardData::Grant(int amount, std::string_view location) const {
    Wallet& wallet = The<Wallet>();
    wallet.AddCurrency(Currency, amount);
    TrackCurrenciesReceived({.TrackingName = TrackingName,
                             .Quantity = static_cast<double>(amount),
                             .Balance = static_cast<double>(wallet.GetBalance(Currency)),
                             .TriggerLocation = std::string(location)});
}

bool CurrencyRewardData::CanGrant() const {
    const std::vector<std::string>& known = Config<AppConfig>().CurrencyIds;
    return std::ranges::find(known, Currency) != known.end();
}

void BoosterRewardData::Grant(int amount, std::string_view location) const {
    AddConsumable(BoosterData->Type, amount, location);
}
