// Worlds that the player has bought. They stay open for good.
#pragma once

#include "base/tasks/scope.h"
#include "ecs/feature.h"
#include "ecs/row.h"

struct WorldData;

// The numbers are saved.
enum class MapPurchaseMethod { Unknown, Iap, PremiumItems, BattlePass };

struct MapPurchased {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "MapPurchased", .Events = {{On::Added, 141}}};
    const WorldData* Map = nullptr;
    MapPurchaseMethod PurchaseMethod = {};
};

bool CanUnlockWithMoney(const WorldData& world);  // where that is offered at all
void SetMapPurchased(const WorldData& world, MapPurchaseMethod method);

// Gives what was bought, also when nobody waits for it any more.
class ShopFeature : public Feature {
public:
    ShopFeature();
};
