/*
 * Runs a cycle of two states, Waiting and Showing, each with its own countdown in a unique record.
 * Every new SecondsOnGamePlay value takes one second off the countdown of the current state, and a
 * countdown that reaches zero switches to the other state. Game start, map start and a claimed
 * reward all go back to Waiting with a full countdown, while a new find only refills the wait.
 */
#include "game/boosters/rewarded_video/rv_booster_button_service.h"

#include "app/config/config.h"
#include "game/boosters/activation/booster_triggers.h"
#include "game/economy/products/products.h"
#include "game/model/products/boosters.h"
#include "game/model/products/shop_config.h"
#include "services/ads/ad_service.h"

namespace {

constexpr const char* Location = "rv_booster_button";

void ResetTimeLeftToShowRvBoosterButton() {
    const int seconds = Config<ShopConfig>().IdleSecondsUntilShowRvOnBoosterButton;
    Game().Replace(TimeLeftToShowRvBoosterButtons{static_cast<float>(seconds)});
}

void ResetTimeLeftToHideRvBoosterButton() {
    const int seconds = Config<ShopConfig>().SecondsUntilHideRvOnBoosterButton;
    Game().Replace(TimeLeftToHideRvBoosterButtons{static_cast<float>(seconds)});
}

void SetRvBoosterButtonsState(RvBoosterButtonsState state) { Game().Replace(RvBoosterButtonsStateRecord{state}); }

// Leaves the hide countdown alone, since TryStartRvBoosterButton refills it before each showing.
void StopRvBoosterButton() {
    ResetTimeLeftToShowRvBoosterButton();
    SetRvBoosterButtonsState(RvBoosterButtonsState::Waiting);
}

// Counts one second down, and returns whether the time is up.
template <class Countdown>
bool Tick() {
    // A reference, so the record is changed in place. From 3 the value goes 2, 1, 0 and the third
    // call returns true; a setting of 0 is up on the first call.
    float& seconds = Game().Get<Countdown>().Value;
    seconds = std::max(seconds - 1, 0.0f);
    return seconds <= 0;
}

void TryStartRvBoosterButton() {
    if (!Tick<TimeLeftToShowRvBoosterButtons>()) return;
    ResetTimeLeftToHideRvBoosterButton();
    SetRvBoosterButtonsState(RvBoosterButtonsState::Showing);
}

void TryStopRvBoosterButton() {
    if (Tick<TimeLeftToHideRvBoosterButtons>()) StopRvBoosterButton();
}

struct InitializeRvBoosterButtonInitializeSystem {
    // Creates the state and the show countdown, which the update system reads without checking
    // that they exist.
    void Initialise() { StopRvBoosterButton(); }
};

struct InitializeRvBoosterButtonOnLevelStartSystem : Reactive {
    InitializeRvBoosterButtonOnLevelStartSystem()
        : Reactive(Added<MapDataRecord>(), [](GameEntity) { StopRvBoosterButton(); }) {}
};

// Seconds of play stand still under popups.
struct UpdateRvBoosterButtonExecuteSystem : Reactive {
    UpdateRvBoosterButtonExecuteSystem()
        : Reactive(Added<SecondsOnGamePlay>(), [](GameEntity) {
              const ShopConfig& shop = Config<ShopConfig>();
              // Returning here leaves both countdowns where they are, so they go on from the same
              // second later.
              if (!Game().Has<MapDataRecord>() || !shop.RvOnBoosterButtonEnabled) return;
              if (shop.RVOnBoosterNoAdsOnly && !AreAdsDisabled()) return;
              // Handles one state per second, so a state that has just begun keeps its full time
              // until the next tick.
              if (Game().Get<RvBoosterButtonsStateRecord>().Value == RvBoosterButtonsState::Waiting) {
                  TryStartRvBoosterButton();
              } else {
                  TryStopRvBoosterButton();
              }
          }) {}
};

// Buttons that already offer a video go on doing so.
struct ResetTimerOnItemCollectedReactiveSystem : Reactive {
    ResetTimerOnItemCollectedReactiveSystem()
        : Reactive(Added<Collected>(), IsNewFind,
                   [](std::span<const GameEntity>) { ResetTimeLeftToShowRvBoosterButton(); }) {}
};

}  // namespace

Task<> RvBoosterButtonService::ClaimRvReward(const BoosterData* booster) {
    // The booster must not be null. Without a video product nothing is shown, because the check
    // comes before the video is requested.
    const ProductData* product = ProductOf(*booster, BoosterProductType::RV);
    if (!product || !co_await The<AdService>().ShowRewardedVideo(Life, {"level", Location})) co_return;
    co_await ClaimRewardAndAwaitStorePurchaseSuccessPopupCompletition(Life, *product, Location);
    // Reached only after the reward has been awaited, so the new wait starts from there.
    StopRvBoosterButton();
}

RvBoosterButtonFeature::RvBoosterButtonFeature() : Feature("RvBoosterButtonFeature") {
    Add<InitializeRvBoosterButtonInitializeSystem>();
    Add<InitializeRvBoosterButtonOnLevelStartSystem>();
    Add<UpdateRvBoosterButtonExecuteSystem>();
    Add<ResetTimerOnItemCollectedReactiveSystem>();
}
