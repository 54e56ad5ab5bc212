/*
 * Runs the all-maps pass on a saved expiration date that Days reads and writes. One system begins
 * the pass when a matching reward arrives, the other looks whether it has ended. Both announce a
 * change with a new AllMapAccessStateChanged entity.
 */
#include "game/economy/all_maps_access/all_maps_access.h"

#include <algorithm>

#include "ecs/contexts.h"
#include "ecs/reactive.h"
#include "ecs/subscriptions.h"
#include "game/economy/no_ads/no_ads_features.h"
#include "game/economy/rewards/reward_kinds.h"
#include "game/economy/rewards/reward_records.h"
#include "game/map/device_time/device_time.h"
#include "game/map/device_time/period_timer.h"
#include "game/map/map_service.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/map_user_data.h"

static const PaidDays Days{"Game.Trovara.AllMapsAccess", saved::AllMapsExpirationDate};

namespace AllMapAccessService {

// Zero when there is no time left to report.
TimeSpan TimeLeft() { return Days.TimeLeft().value_or(TimeSpan{}); }

}  // namespace AllMapAccessService

namespace {

constexpr int LongestPassDays = 3650;

class AccessToAllMapsForXDaysActivateSystem {
public:
    void Initialise(GameContext& game) { listeners.On<Added<ProductRewardReceived>>(game, Activate); }

private:
    static void Activate(const ProductRewardReceived& received) {
        // Each received reward comes through here; those of other kinds are ignored.
        if (!RewardAs<AllMapsAccessRewardData>(received.Value.RewardData.Get())) return;
        // Keeps the days between 0 and the limit: -3 becomes 0 and 5000 becomes 3650.
        Days.Begin(std::chrono::days(std::clamp(*received.Value.Amount, 0, LongestPassDays)));
        GameContext& game = Game();
        // Announced one frame later, when the pass has already begun, so listeners read its new
        // time.
        game.NextFrame([&game] { game.Create(AllMapAccessStateChanged{}); });
    }

    Subscriptions listeners;
};

class AccessToAllMapsForXDaysCheckExpirationSystem : public Reactive {
public:
    // Checked whenever the minutes of the device time are set, and once more when the user data is
    // loaded, as a pass may have run out while the game was closed.
    AccessToAllMapsForXDaysCheckExpirationSystem()
        : Reactive(Added<DeviceTimeMinutes>(), [](GameEntity) { EndOrGoOn(); }) {}
    void Initialise() { The<UserData>().WhenLoaded(life, EndOrGoOn); }

private:
    static void EndOrGoOn() {
        if (!Days.EndOrGoOn()) return;
        Game().Create(AllMapAccessStateChanged{});
        // A player who is on a map that the pass no longer opens gets the no-ads popup.
        if (IsPlayingALockedMap()) NoAdsPopupService::ShowNoAdsPopupView();
    }

    Scope life{"all-maps pass"};
};

}  // namespace

AllMapsAccessFeature::AllMapsAccessFeature() : Feature("AllMapsAccessFeature") {
    Add<AccessToAllMapsForXDaysActivateSystem>();
    Add<AccessToAllMapsForXDaysCheckExpirationSystem>();
}
