// What is offered to a player who wants to use a booster and has none left.
#pragma once

#include "ecs/entity.h"
#include "ecs/row.h"

enum class ConsumableType;
struct BoosterData;
struct ProductData;

// The booster that the player ran out of.
struct ShopRequestedFromBoosterButton {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "ShopRequestedFromBoosterButton", .Unique = true};
    ConsumableType Value = {};
};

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

// Opens the offer. Returns a null entity if one is already open. While coins are off, giving a product opens the
// booster shop instead of the store.
GameEntity OfferBooster(const BoosterData& booster, const ProductData* shopProduct = nullptr);

namespace GetFreeBoosterPopupViewService {
// Offers the booster for a video. Returns a null entity if it has no such product.
GameEntity ShowPopupView(const BoosterData& booster);
}  // namespace GetFreeBoosterPopupViewService

struct InitializeShopConfigSystem {
    void Initialise();
};
