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

static const Persistent<DateTime> StartDate{"Game.Trovara.AllMapsAccess.StartDate"};  // older saves lack it
static const Persistent<DateTime> EndedDate{"Game.Trovara.AllMapsAccess.EndedDate"};
static const PeriodTimer Timer{"Game.Trovara.AllMapsAccess.BeforeStart"};

namespace AllMapAccessService {

std::optional<DateTime> TryGetExpirationDateUserdata() {
    return HasAccessToAllMapsOnUserdata() ? std::optional(saved::AllMapsExpirationDate.Get()) : std::nullopt;
}

TimeSpan TimeLeft() {
    const std::optional<DateTime> end = TryGetExpirationDateUserdata();
    return end ? std::max(Timer.TimeLeft(StartDate.Get(), *end, DeviceTime()), TimeSpan{}) : TimeSpan{};
}

}  // namespace AllMapAccessService

namespace {

constexpr int LongestPassDays = 3650;

class AccessToAllMapsForXDaysActivateSystem {
public:
    void Initialise(GameContext& game) { listeners.On<Added<ProductRewardReceived>>(game, Activate); }

private:
    // A running pass is never shortened.
    static void Activate(const ProductRewardReceived& received) {
        if (!RewardAs<AllMapsAccessRewardData>(received.Value.RewardData.Get())) return;
        const TimeSpan granted = std::chrono::days(std::clamp(*received.Value.Amount, 0, LongestPassDays));
        saved::AllMapsExpirationDate.Set(DeviceTime() + std::max(granted, AllMapAccessService::TimeLeft()));
        Timer.Begin({StartDate.Get(), EndedDate.Get()});
        StartDate.Set(DeviceTime());
        GameContext& game = Game();
        game.NextFrame([&game] { game.Create(AllMapAccessStateChanged{}); });
    }

    Subscriptions listeners;
};

class AccessToAllMapsForXDaysCheckExpirationSystem : public Reactive {
public:
    AccessToAllMapsForXDaysCheckExpirationSystem()
        : Reactive(Added<DeviceTimeMinutes>(), [](GameEntity) { EndOrGoOn(); }) {}
    void Initialise() { The<UserData>().WhenLoaded(life, EndOrGoOn); }

private:
    static void EndOrGoOn() {
        if (!Timer.EndOrGoOn(StartDate, saved::AllMapsExpirationDate, EndedDate, DeviceTime())) return;
        Game().Create(AllMapAccessStateChanged{});
        if (IsPlayingALockedMap()) NoAdsPopupService::ShowNoAdsPopupView();
    }

    Scope life{"all-maps pass"};
};

}  // namespace

AllMapsAccessFeature::AllMapsAccessFeature() : Feature("AllMapsAccessFeature") {
    Add<AccessToAllMapsForXDaysActivateSystem>();
    Add<AccessToAllMapsForXDaysCheckExpirationSystem>();
}
