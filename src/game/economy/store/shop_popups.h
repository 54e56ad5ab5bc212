// The store popup, the upsell popup and the small shops. OfferBooster opens the booster shop.
#pragma once

#include <vector>

#include "base/records/asset_ref.h"
#include "ecs/entity.h"
#include "ecs/row.h"

class Registry;
struct BoosterData;
struct ConsumableCurrencyData;
struct ProductDisplayData;

// On the entity of a ticket shop.
struct CurrencyDataRecord {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "CurrencyData"};
    const ConsumableCurrencyData* Value = nullptr;
};

// The look of the upsell popup's two cards. A section of content/config/Shop.json.
struct UpsellPopupConfig {
    std::vector<AssetRef<ProductDisplayData>> OriginalUnsupportedProductDisplayData;  // these take the fallback
    AssetRef<ProductDisplayData> FallbackProductDisplayData, UpsellProductDisplayData;
};

GameEntity ShowTicketsShopPopup(const ConsumableCurrencyData& tickets);  // one template serves every season
GameEntity ShowShopRewardedPopup(const BoosterData& booster);            // offers it for a video

void RegisterShopPopups(Registry& registry);

template <class F>
void Fields(F& f, UpsellPopupConfig& c) {
    f("OriginalUnsupportedProductDisplayData", c.OriginalUnsupportedProductDisplayData);
    f("FallbackProductDisplayData", c.FallbackProductDisplayData);
    f("UpsellProductDisplayData", c.UpsellProductDisplayData);
}
