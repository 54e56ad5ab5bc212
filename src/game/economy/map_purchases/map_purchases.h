// Worlds that the player has bought. They stay unlocked permanently.
#pragma once

#include "base/tasks/scope.h"
#include "ecs/feature.h"
#include "ecs/row.h"
#include "game/model/products/product_data.h"

struct WorldData;

// The numeric values are saved and must not change.
enum class MapPurchaseMethod { Unknown, Iap, PremiumItems, BattlePass };

struct MapPurchased {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "MapPurchased", .Events = {{On::Added, 141}}};
    const WorldData* Map = nullptr;
    MapPurchaseMethod PurchaseMethod = {};
};

bool CanUnlockWithMoney(const WorldData& world);  // false if such purchases are disabled
MapPurchaseMethod GetMapPurchaseMethod(const WorldData& world);
void SetMapPurchased(const WorldData& world, MapPurchaseMethod method, bool purchased = true);

// Unlocks the world of its first map reward.
struct MapProductData : CustomGrantProductData {
    const ProductReward* GetMapReward() const;
    const WorldData* World() const;  // null without a map reward
    void Grant() const override;
    bool IsProductGranted() const override;
    // A purchase also opens the night and black-and-white maps, for which a world that was only reached still waits.
    bool OpensMoreMaps() const;
};

template <class F>
void Fields(F& f, MapProductData& p) {
    Fields(f, static_cast<ProductData&>(p));
}

// Destroys the notices of grants once all systems have seen them.
class ShopFeature : public Feature {
public:
    ShopFeature();
};
