// What is offered to a player who wants to use a booster and has none left.
#pragma once

#include "base/records/asset_ref.h"
#include "ecs/entity.h"
#include "ecs/row.h"

enum class ConsumableType;
struct BoosterData;
struct ProductData;
class View;

// The booster that the player ran out of.
struct ShopRequestedFromBoosterButton {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "ShopRequestedFromBoosterButton", .Unique = true};
    ConsumableType Value = {};
};

struct ShopConfig {
    bool ShouldShowShopPageWhenOutOfBooster = false;  // otherwise one of the next two popups opens
    AssetRef<View> BoosterCurrencyOfferPopupViewRef;  // if the player has enough coins
    AssetRef<View> OutOfCurrencyOfferPopupRef;        // if the player has too few
    AssetRef<View> BoosterShopPopupRef;
};
template <class F>
void Fields(F& f, ShopConfig& c) {
    f("ShouldShowShopPageWhenOutOfBooster", c.ShouldShowShopPageWhenOutOfBooster).Remote();
    f("BoosterCurrencyOfferPopupViewRef", c.BoosterCurrencyOfferPopupViewRef);
    f("OutOfCurrencyOfferPopupRef", c.OutOfCurrencyOfferPopupRef);
    f("BoosterShopPopupRef", c.BoosterShopPopupRef);
}

// The shop is enabled. Without this flag nothing is offered.
struct ShopEnabled {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "ShopEnabled", .Unique = true};
};

// Records on the offer popup's entity.
struct BoosterDataRecord {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "BoosterData"};
    const BoosterData* Value = nullptr;
};
struct ProductDataRecord {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "ProductData"};
    const ProductData* Value = nullptr;
};

// Opens the offer. Returns a null entity if one is already open.
GameEntity OfferBooster(const BoosterData& booster);
