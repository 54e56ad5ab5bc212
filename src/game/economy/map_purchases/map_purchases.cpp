#include "game/economy/map_purchases/map_purchases.h"

#include "app/config/config.h"
#include "base/core/log.h"
#include "ecs/reactive.h"
#include "game/economy/map_purchases/map_purchases_config.h"
#include "game/economy/rewards/reward_records.h"
#include "game/model/config/trovara_config.h"
#include "game/model/products/product_data.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/map_user_data.h"
#include "game/model/worlds/world_data.h"
#include "services/purchases/iap_service.h"
#include "ui/views/view_records.h"

static const Logger logger{"Shop"};

// Premium worlds are opened in ways of their own.
bool CanUnlockWithMoney(const WorldData& world) {
    return Config<MapPurchasesConfig>().UnlockMapsWithIapEnabled && world.UnlockProduct && !IsPremium(world);
}

void SetMapPurchased(const WorldData& world, MapPurchaseMethod method) {
    saved::Purchased[world.Id].Set(true);
    saved::PurchaseMethod[world.Id].Set(static_cast<int>(method));
    The<GameContext>().Create(MapPurchased{&world, method});
}

namespace {

void GiveMap(const IapItem& bought) {
    for (const AssetRef<WorldData>& world : Config<TrovaraConfig>().Worlds) {
        const MapProductData* product = world->UnlockProduct.Get();
        if (!product || product->Id != bought.Id) continue;
        if (IsPurchased(*world)) {
            logger.Error("world '{}' was bought twice", world->Id);
        } else {
            SetMapPurchased(*world, MapPurchaseMethod::Iap);
        }
    }
}

class GiveMapsSystem {
public:
    void Initialise() { The<IapService>().Purchased.Connect(life, GiveMap); }

private:
    Scope life{"map purchases"};
};

// One frame later, so that all systems have seen it.
template <class Notice>
struct CleanupNoticeSystem : Reactive {
    CleanupNoticeSystem() : Reactive(Added<Notice>(), [](GameEntity told) { told.Set<Destroyed>(true); }) {}
};

}  // namespace

ShopFeature::ShopFeature() : Feature("ShopFeature") {
    Add<GiveMapsSystem>();
    Add<CleanupNoticeSystem<MapPurchased>>();
    Add<CleanupNoticeSystem<ProductRewardReceived>>();
    Add<CleanupNoticeSystem<PurchaseSuccessData>>();
}
