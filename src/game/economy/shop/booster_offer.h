// What is offered to a player who wants to use a booster and has none left.
#pragma once

#include "base/records/asset_ref.h"
#include "ecs/entity.h"
#include "ecs/row.h"

enum class ConsumableType;
struct BoosterData;
struct ProductData;
class View;

// The booster that had run out.
struct ShopRequestedFromBoosterButton {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "ShopRequestedFromBoosterButton", .Unique = true};
    ConsumableType Value = {};
};

struct ShopConfig {
    bool ShouldShowShopPageWhenOutOfBooster = false;  // else what suits the player's coins:
    AssetRef<View> BoosterCurrencyOfferPopupViewRef;  // there are enough
    AssetRef<View> OutOfCurrencyOfferPopupRef;        // too few
    AssetRef<View> BoosterShopPopupRef;
};
template <class F>
void Fields(F& f, ShopConfig& c) {
    f("ShouldShowShopPageWhenOutOfBooster", c.ShouldShowShopPageWhenOutOfBooster).Remote();
    f("BoosterCurrencyOfferPopupViewRef", c.BoosterCurrencyOfferPopupViewRef);
    f("OutOfCurrencyOfferPopupRef", c.OutOfCurrencyOfferPopupRef);
    f("BoosterShopPopupRef", c.BoosterShopPopupRef);
}

// There is a shop. Without one, nothing is offered.
struct ShopEnabled {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "ShopEnabled", .Unique = true};
};

// On the popup's entity.
struct BoosterDataRecord {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "BoosterData"};
    const BoosterData* Value = nullptr;
};
struct ProductDataRecord {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "ProductData"};
    const ProductData* Value = nullptr;
};

// Null while such an offer is open already.
GameEntity OfferBooster(const BoosterData& booster);
