#include "game/economy/all_maps_access/all_maps_access.h"

#include <algorithm>

#include "base/tasks/task.h"
#include "ecs/contexts.h"
#include "ecs/subscriptions.h"
#include "game/economy/rewards/reward_kinds.h"
#include "game/economy/rewards/reward_records.h"
#include "game/economy/widgets/no_ads.h"
#include "game/map/map_service.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/map_user_data.h"

namespace AllMapAccessService {

std::optional<DateTime> TryGetExpirationDateUserdata() {
    return HasAccessToAllMapsOnUserdata() ? std::optional(saved::AllMapsExpirationDate.Get()) : std::nullopt;
}

TimeSpan TimeLeft() {
    const DateTime now = The<Clock>().LocalNow();
    return std::max(TryGetExpirationDateUserdata().value_or(now) - now, TimeSpan{});
}

}  // namespace AllMapAccessService

namespace {

class AccessToAllMapsForXDaysActivateSystem {
public:
    void Initialise(GameContext& game) { heard.On<Added<ProductRewardReceived>>(game, Activate); }

private:
    // A running pass is never shortened.
    static void Activate(const ProductRewardReceived& received) {
        if (!RewardAs<AllMapsAccessRewardData>(received.Value.RewardData.Get())) return;
        const TimeSpan granted = std::chrono::days(*received.Value.Amount);
        saved::AllMapsExpirationDate.Set(The<Clock>().LocalNow() + std::max(granted, AllMapAccessService::TimeLeft()));
        The<GameContext>().Create(AllMapAccessStateChanged{});
    }

    Subscriptions heard;
};

class AccessToAllMapsForXDaysCheckExpirationSystem {
public:
    void Initialise() {
        The<UserData>().WhenLoaded(life, [this] { CheckEachMinute(life).Forget(); });
    }

private:
    static Task<> CheckEachMinute(Scope&) {
        for (;;) {
            if (HasAccessToAllMapsOnUserdata() && AllMapAccessService::TimeLeft() == TimeSpan{}) Expire();
            co_await Seconds(60, Time::Real);
        }
    }
    static void Expire() {
        saved::AllMapsExpirationDate.Delete();
        The<GameContext>().Create(AllMapAccessStateChanged{});
        if (IsPlayingALockedMap()) BuyNoAds("all_maps_expired");
    }

    Scope life{"all-maps pass"};
};

}  // namespace

AllMapsAccessFeature::AllMapsAccessFeature() : Feature("AllMapsAccessFeature") {
    Add<AccessToAllMapsForXDaysActivateSystem>();
    Add<AccessToAllMapsForXDaysCheckExpirationSystem>();
}
