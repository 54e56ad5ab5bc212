/*
 * Pays out currencies and consumables, and supplies names and icons from the data a reward refers
 * to. Those getters give an empty text while the reference is unset, so they can be called on an
 * incomplete reward. Paying needs the reference, so CanGrant should hold first.
 */
#include "game/economy/rewards/reward_kinds.h"

#include "base/core/the.h"
#include "game/economy/coins/coins_service.h"
#include "game/economy/currencies/currencies_service.h"
#include "game/economy/inventory/inventory.h"
#include "game/model/products/currency_data.h"
#include "game/model/worlds/world_data.h"
#include "ui/texts/localization.h"

std::string CurrencyRewardData::GetName() const { return CanGrant() ? CurrencyData->DisplayName : std::string(); }
std::string CurrencyRewardData::GetIcon() const { return CanGrant() ? CurrencyData->IconSprite.Key : std::string(); }

void CurrencyRewardData::Grant(int amount, std::string_view location) const {
    The<CurrenciesService>().CollectCurrency(amount, *CurrencyData, CoinTransaction(location));
}

// Takes the same transaction as Grant, with the details added and the place on the screen from
// which the currency flies.
void CurrencyRewardData::GrantAtPosition(FlyingCurrencyOrigin from, int amount, std::string_view location,
                                         std::string_view details) const {
    CurrencyTransactionRequest request = CoinTransaction(location);
    request.Details = details;
    The<CurrenciesService>().CollectCurrencyAtPosition(from, amount, *CurrencyData, request);
}

// Serves every consumable kind, because the derived class supplies the data through Consumable.
void ConsumableRewardData::Grant(int amount, std::string_view location) const {
    if (!CanGrant()) Fail("the reward names no consumable");
    AddConsumable(Consumable()->Type, amount, location);
}

std::string MapRewardData::GetName() const { return CanGrant() ? DataRef->Name : std::string(); }
std::string MapRewardData::GetIcon() const { return CanGrant() ? DataRef->IconRef.Key : std::string(); }

// The consumable's name is the key of a text and has to be localized, while the names above are
// returned as they are stored.
std::string ConsumableRewardData::GetName() const { return CanGrant() ? Localized(Consumable()->Name) : std::string(); }
