/*
 * Handles worlds that are bought: whether money can open one, how it was bought, and what a map
 * product grants. A product finds its world through the first of its rewards that leads to one.
 * Grant then saves the purchase through SetMapPurchased, which creates a MapPurchased event.
 * ShopFeature adds the systems that remove such events.
 */
#include "game/economy/map_purchases/map_purchases.h"

#include <algorithm>

#include "app/config/config.h"
#include "base/core/log.h"
#include "ecs/reactive.h"
#include "game/economy/map_purchases/map_purchases_config.h"
#include "game/economy/rewards/reward_kinds.h"
#include "game/economy/rewards/reward_records.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/map_user_data.h"
#include "game/model/worlds/world_data.h"

static const Logger logger{"Shop"};

// Premium worlds are opened in ways of their own.
bool CanUnlockWithMoney(const WorldData& world) {
    return Config<MapPurchasesConfig>().UnlockMapsWithIapEnabled && world.UnlockProduct && !IsPremium(world);
}

MapPurchaseMethod GetMapPurchaseMethod(const WorldData& world) {
    // Saved as a number, so changing the numbers of MapPurchaseMethod would change the meaning of
    // existing saves.
    return static_cast<MapPurchaseMethod>(saved::PurchaseMethod[world.Id].GetAndStore());
}

void SetMapPurchased(const WorldData& world, MapPurchaseMethod method, bool purchased) {
    saved::Purchased[world.Id].Set(purchased);
    saved::PurchaseMethod[world.Id].Set(static_cast<int>(method));
    // Created after both values are saved, so a listener already reads the new state. The event
    // keeps a pointer, so the world must outlive it. Taking a purchase back sends no event.
    if (purchased) Game().Create(MapPurchased{&world, method});
}

// Null if the reward is of another kind or refers to no world.
static const WorldData* WorldOf(const ProductReward& line) {
    const auto* kind = RewardAs<MapRewardData>(line.RewardData.Get());
    return kind ? kind->DataRef.Get() : nullptr;
}

// The all-maps pass does not count, because it ends.
static bool IsReachedOnTheRoad(const WorldData& world) {
    // Any one of three is enough: an earlier unlock, the previous classic map, or having completed
    // this world's own classic mode.
    return !IsPremium(world) && (saved::EarlierUnlocked[world.Id].GetAndStore() ||
                                 IsUnlockedByPreviousClassicMapWorld(world, ProgressionType::Default) ||
                                 IsModeCompleted(world, GameMode::Classic, ProgressionType::Default));
}

const ProductReward* MapProductData::GetMapReward() const {
    // The returned pointer counts as the condition, so a reward found here is sure to have a
    // world. The callers below rely on this when they dereference WorldOf.
    const auto found = std::ranges::find_if(Rewards, WorldOf);
    return found == Rewards.end() ? nullptr : &*found;
}

const WorldData* MapProductData::World() const {
    const ProductReward* reward = GetMapReward();
    return reward ? WorldOf(*reward) : nullptr;
}

void MapProductData::Grant() const {
    const ProductReward* reward = GetMapReward();
    if (!reward) return logger.Error("[MapProductData] GrantProduct: Cannot find MapRewardData for Product {}", Id);
    const WorldData& world = *WorldOf(*reward);
    // Keeps a second grant from sending another event. Only a purchase counts here: a world
    // reached on the road can still be granted.
    if (IsPurchased(world)) {
        return logger.Error("[MapProductData] GrantProduct: Map {} ({}) is already granted.", Id, world.Id);
    }
    logger.Info("[MapProductData] GrantProduct: {}", world.Id);
    SetMapPurchased(world, MapPurchaseMethod::Iap);
}

bool MapProductData::IsProductGranted() const {
    const ProductReward* reward = GetMapReward();
    if (!reward) logger.Error("[MapProductData] IsProductGranted: Cannot find MapRewardData for Product {}", Id);
    // Wider than the check in Grant: a world reached on the road counts as granted although it was
    // not bought.
    return reward && (IsPurchased(*WorldOf(*reward)) || IsReachedOnTheRoad(*WorldOf(*reward)));
}

// Looks at the purchase alone, so for a world reached on the road but not bought, both this and
// IsProductGranted are true.
bool MapProductData::OpensMoreMaps() const { return World() && !IsPurchased(*World()); }

namespace {

// One frame later, so that all systems have seen it.
template <class Notice>
struct CleanupNoticeSystem : Reactive {
    // Marks the whole entity, so any other record on it goes as well.
    CleanupNoticeSystem() : Reactive(Added<Notice>(), [](GameEntity told) { told.Set<Destroyed>(true); }) {}
};

}  // namespace

ShopFeature::ShopFeature() : Feature("ShopFeature") {
    Add<CleanupNoticeSystem<MapPurchased>>();
    Add<CleanupNoticeSystem<ProductRewardReceived>>();
    Add<CleanupNoticeSystem<PurchaseSuccessData>>();
}
