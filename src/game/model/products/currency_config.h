// Coins and the amounts that rewards give. A section of content/config/Trovara.json.
#pragma once

#include <string>

#include "base/records/asset_ref.h"

struct CurrencyData;

struct CurrencyConfig {
    bool IsCurrencyEnabled = false;
    AssetRef<CurrencyData> Currency;
    int FreeRvCurrencyAmount = 0;  // of the store's coins for a video: products name it by its key
    int CompensationCoinsPerBooster = 0;
    std::string SideModeCurrencyData;
    std::string CoinMultiplierForCurrenciesInSideModes;
    int MinimumTotalItemCollectedForProgressChestMultiplier = 0;
    int MinimumTotalItemCollectedForNewAreaMultiplier = 0;
    // The coins for an event's stars: content/event-stars names them by their keys.
    int SeasonalEventCurrencyGoldReward = 0;
    int SeasonalEventCurrencySilverReward = 0;
    int SeasonalEventCurrencyBronzeReward = 0;

    // Read and shown, but without an effect.
    int CurrencyIapPouchAmount = 0;
};

template <class F>
void Fields(F& f, CurrencyConfig& c) {
    f("IsCurrencyEnabled", c.IsCurrencyEnabled).Under("Currencies").Remote();
    f("Currency", c.Currency);
    f("FreeRvCurrencyAmount", c.FreeRvCurrencyAmount).Remote().NotNegative();
    f("CurrencyIapPouchAmount", c.CurrencyIapPouchAmount).Remote().WithoutEffect();
    f("CompensationCoinsPerBooster", c.CompensationCoinsPerBooster).Remote().NotNegative();
    f("SideModeCurrencyData", c.SideModeCurrencyData).Remote();
    f("CoinMultiplierForCurrenciesInSideModes", c.CoinMultiplierForCurrenciesInSideModes).Remote();
    f("MinimumTotalItemCollectedForProgressChestMultiplier", c.MinimumTotalItemCollectedForProgressChestMultiplier)
        .Remote();
    f("MinimumTotalItemCollectedForNewAreaMultiplier", c.MinimumTotalItemCollectedForNewAreaMultiplier).Remote();
    f("SeasonalEventCurrencyGoldReward", c.SeasonalEventCurrencyGoldReward).Remote().NotNegative();
    f("SeasonalEventCurrencySilverReward", c.SeasonalEventCurrencySilverReward).Remote().NotNegative();
    f("SeasonalEventCurrencyBronzeReward", c.SeasonalEventCurrencyBronzeReward).Remote().NotNegative();
}
