/*
 * Counts the ads of a session, opens the no-ads popup from that count, and runs the start and the
 * end of a period without ads. Each counted ad raises TotalInterstitialsThisSession and then tries
 * the popup's rule. A received reward of days starts a period, and the device clock ends it; both
 * create RemoveAdsXDaysStateChanged. After an end, a saved flag asks for the popup, which then
 * opens on a later ad.
 */
#include "game/economy/no_ads/no_ads_features.h"

#include "app/config/config.h"
#include "app/data/persistent.h"
#include "app/debug/debug_page.h"
#include "base/core/log.h"
#include "ecs/reactive.h"
#include "game/economy/automatic_popups/automatic_popups.h"
#include "game/economy/no_ads/no_ads_products.h"
#include "game/economy/no_ads/no_ads_service.h"
#include "game/economy/products/products.h"
#include "game/economy/rewards/reward_kinds.h"
#include "game/economy/rewards/reward_records.h"
#include "game/economy/tracking/trovara_tracking.h"
#include "game/map/device_time/device_time.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/model/config/no_ads_config.h"
#include "game/model/menus/ui_slots.h"
#include "services/ads/ad_service.h"
#include "services/purchases/iap_service.h"
#include "ui/modals/modal_queries.h"
#include "ui/modals/modal_service.h"
#include "ui/views/create_view.h"

using namespace NoAdsService;
using namespace NoAdsPopupService;

namespace {

const Logger logger{"NoAds"};

const Persistent<bool> PopupSeen{"Game.Trovara.NoAdsPopup.Seen"};
const Persistent<bool> RequiresPopupOnExpiration{"Game.Trovara.RemoveAdsForXDays.RequiresNoAdsPopupOnExpiration"};

constexpr int LongestPeriodDays = 3650;

const NoAdsConfig& Rules() { return Config<NoAdsConfig>(); }
bool AreAdsOn() { return !AreAdsDisabled(); }

// It follows the totals, because the time of the last interstitial may be set more than once for one ad.
class AddTotalInterstitialsThisSessionReactiveSystem {
public:
    // The row must stand before the signals are connected, because count reads it with Get. The
    // total that a signal carries is ignored: each signal adds 1, and does so before the popup's
    // rule compares the count with its limits.
    void Initialise(AppContext& app, AdService& ads) {
        app.Replace(TotalInterstitialsThisSession{});
        const auto count = [&app](int) {
            app.Replace(TotalInterstitialsThisSession{app.Get<TotalInterstitialsThisSession>().Value + 1});
            TryShowNoAdsPopup();
        };
        interstitials = ads.TotalInterstitialsChanged.Connect(count);
        videos = ads.TotalRewardedVideosChanged.Connect(count);
    }
    void TearDown() {
        interstitials.Stop();
        videos.Stop();
    }

private:
    Connection interstitials, videos;
};

struct RemoveAdsForXDaysExpirationDateSystem : Reactive {
    RemoveAdsForXDaysExpirationDateSystem()
        : Reactive(
              Added<ProductRewardReceived>(),
              [](GameEntity entity) {
                  const auto* received = entity.Find<ProductRewardReceived>();
                  return received && IsRewardType<RemoveAdsForXDaysRewardData>(received->Value.RewardData.Get());
              },
              [](std::span<const GameEntity> entities) {
                  StartPeriod(*entities.front().Get<ProductRewardReceived>().Value.Amount);
              }) {}

    static void StartPeriod(int days) {
        // Days outside 0 to 3650 are cut to that range: -2 becomes 0 and 5000 becomes 3650. The
        // upper limit also lets the seconds for the tracking fit in an int, as 3650 days are
        // 315,360,000 seconds.
        const std::chrono::days length(std::clamp(days, 0, LongestPeriodDays));
        // The period is begun before the row is created, because the system that reacts to the row
        // asks whether a period runs and would otherwise take the start for an end.
        BeginPeriod(length);
        SetNoAdsPopupAsSeenAtUserData();
        Game().Create(RemoveAdsXDaysStateChanged{});
        TrackSkelvarNoAdsTempPurchase(static_cast<int>(std::chrono::seconds(length).count()),
                                      FormatText("{0:yyyy/MM/dd - HH:mm:ss}", {DeviceTime()}));
    }
};

struct RemoveAdsForXDaysCheckExpirationSystem : Reactive {
    RemoveAdsForXDaysCheckExpirationSystem()
        : Reactive(Added<DeviceTimeSeconds>(), [](GameEntity) {
              // The row is created only on a change of state, not at each tick. The ad service is
              // refreshed every time, after the period has been brought up to date.
              if (EndPeriodOrGoOn()) Game().Create(RemoveAdsXDaysStateChanged{});
              The<AdService>().RefreshAdsDisabled();
          }) {}
};

struct RemoveAdsForXDaysSetPopupRequiredOnExpirationSystem : Reactive {
    RemoveAdsForXDaysSetPopupRequiredOnExpirationSystem()
        : Reactive(Added<RemoveAdsXDaysStateChanged>(), [](GameEntity) {
              // The row tells of starts as well as ends. After a start, or when the ads are gone
              // for good, this test returns, so the flag is set only when ads are on again.
              if (IsNoAdsActiveOnUserdata()) return;
              RequiresPopupOnExpiration.Set(true);
              logger.Info("Set No ads Popup Required On Expiration: True");
          }) {}
};

// Opens the popup at the second change of the count. Setting it to 0 at the start is the first.
class RemoveAdsForXDaysCheckShowPopupSystem : public Reactive {
public:
    RemoveAdsForXDaysCheckShowPopupSystem()
        : Reactive(Added<TotalInterstitialsThisSession>(), [this](AppEntity) {
              if (!IsRemoveAdsForXDaysFeatureActive() || !RequiresPopupOnExpiration.Get()) return;
              // Changes are counted only while a popup is due, as the test above returns
              // otherwise. With the flag set at launch, the 0 takes the first place and the first
              // ad opens the popup. If the period ends later in the session, the first ad passes
              // and the second opens it.
              if (interstitialCounter++ < 1) return;
              OpenWhenUndisturbed(TrovaraNoAdsPopup, AreAdsOn, [] {
                  // The flag goes only when the popup really opens, so a request that is never
                  // carried out stays due for the next session.
                  RequiresPopupOnExpiration.Delete();
                  ShowNoAdsPopupView();
              });
          }) {}

private:
    int interstitialCounter = 0;
};

class NoAdsForXDaysWidgetSystem {
public:
    void Initialise(IapService& store) {
        AddToSlot({.Slot = UiSlot::HudRight, .Template = "NoAdsForXDaysWidgetView", .Order = 20, .IsShown = IsShown});
        // A permanent purchase during a period does not change whether the ads are off.
        grants = store.ItemGranted.Connect([](const IapItem&) { RefreshUiSlots(); });
    }
    void TearDown() { grants.Stop(); }

private:
    static bool IsShown() {
        return TryGetActiveRemoveAdsForXDays() && !IsPermanentNoAdsActiveOnUserdata() && IsOnMapWithOffers();
    }

    Connection grants;
};

bool IsGameRunning() { return Game().Has<TotalCollectedItemsInAllMaps>(); }

}  // namespace

namespace NoAdsPopupService {

// On the canvas of what is in front: the settings of the start screen lie on the app's.
void ShowNoAdsPopupView() {
    // A second call while the popup is open changes nothing. A popup opened by this method alone
    // is not marked as seen and does not move the next reminder.
    if (GetModal(TrovaraNoAdsPopup)) return;
    const GameEntity front = The<ModalService>().GetTopModalEntity();
    const CanvasType canvas = front ? front.Get<OnCanvas>().Value : CanvasType::Game;
    CreateModal(ModalCategory::Popup, canvas, TrovaraNoAdsPopup);
}

void TryShowNoAdsPopup() {
    if (!Rules().NoAdsPopupEnabled || AreAdsDisabled()) return;
    if (IsNoAdsPopupAlreadySeenAtUserData() && !Rules().ShouldNoAdsPopupRemindMultipleTimes) return;
    if (ItemsLeftToCollectToShow() > 0 || InterstitialsLeftToSeeToShow() > 0) return;
    if (IsPlayerOnMapOfMode(GameMode::Jumble)) return;
    OpenWhenUndisturbed(TrovaraNoAdsPopup, AreAdsOn, [] {
        ShowNoAdsPopupView();
        SetNoAdsPopupAsSeenAtUserData();
        AppContext& app = The<AppContext>();
        // The count is read when the popup opens, not when it was asked for, so the interval to
        // the next reminder starts from there.
        const int count = app.Get<TotalInterstitialsThisSession>().Value;
        app.Replace(NoAdsPopupShownAtInterstitialCount{count});
    });
}

void SetNoAdsPopupAsSeenAtUserData() { PopupSeen.Set(true); }
bool IsNoAdsPopupAlreadySeenAtUserData() { return PopupSeen.Get(); }

// With a limit of 50, 30 collected items leave 20 and 60 leave 0. Without the row the result is 0,
// so the items do not hold the popup back.
int ItemsLeftToCollectToShow() {
    const auto* total = Game().Find<TotalCollectedItemsInAllMaps>();
    return total ? std::max(Rules().NoAdsPopupShowAfterXItemsCollected - total->Value, 0) : 0;
}

int InterstitialsLeftToSeeToShow() {
    const AppContext& app = The<AppContext>();
    const auto* seen = app.Find<TotalInterstitialsThisSession>();
    if (!seen) return 0;
    const auto* shownAt = app.Find<NoAdsPopupShownAtInterstitialCount>();
    // Until a showing is recorded the fixed limit applies, and after it the count of that showing
    // plus the interval. Shown at 3 with an interval of 5, the popup needs 8, so after 6 ads 2 are
    // left. A showing at count 0 is no base for reminders.
    const bool isReminder = Rules().ShouldNoAdsPopupRemindMultipleTimes && shownAt && shownAt->Value >= 1;
    const int needed = isReminder ? shownAt->Value + Rules().NoAdsPopupRemindMultipleTimesInterstitialInterval
                                  : Rules().NoAdsPopupShowAfterXInterstitialsShown;
    return std::max(needed - seen->Value, 0);
}

std::string LogState() {
    if (IsNoAdsPopupAlreadySeenAtUserData()) return "Already seen";
    return fmt::format("[Items left {}] [Interstitials left {}]", ItemsLeftToCollectToShow(),
                       InterstitialsLeftToSeeToShow());
}

}  // namespace NoAdsPopupService

NoAdsPopupFeature::NoAdsPopupFeature() : Feature("NoAdsPopupFeature") {
    Add<AddTotalInterstitialsThisSessionReactiveSystem>();
}

RemoveAdsForXDaysFeature::RemoveAdsForXDaysFeature() : Feature("RemoveAdsForXDaysFeature") {
    Add<RemoveAdsForXDaysExpirationDateSystem>();
    Add<RemoveAdsForXDaysCheckExpirationSystem>();
    Add<RemoveAdsForXDaysSetPopupRequiredOnExpirationSystem>();
    Add<RemoveAdsForXDaysCheckShowPopupSystem>();
    Add<NoAdsForXDaysWidgetSystem>();
}

void DisableAdsDuringPeriods(Loading&) {
    // The rule must be in place before the refresh, which depends on it.
    The<AdService>().AdsDisabledRule = IsNoAdsActiveOnUserdata;
    The<AdService>().RefreshAdsDisabled();
}

DebugPage NoAdsPopupCheats() {
    if (!IsGameRunning()) return {};
    return {"No Ads Popup",
            {{.Name = "ShowNoAdsPopup", .Run = ShowNoAdsPopupView, .ClosesPanel = true},
             {.Name = "NoAdsPopupState", .Value = [] { return LogState(); }}}};
}

DebugPage NoAdsForXDaysCheats() {
    if (!IsGameRunning()) return {};
    const auto startPeriod = [] {
        const ProductData* product = TryGetActiveRemoveAdsForXDays();
        if (!product) return;
        // This sends the notices of a purchase without the store, and the line with the days then
        // starts the period.
        for (const ProductReward& line : product->Rewards) Game().Create(ProductRewardReceived{line});
    };
    return {"Remove Ads for X days", {{"TryBuyRemoveAdsForXDays", startPeriod}}};
}

DebugPage NoAdsBundleCheats() {
    if (!IsGameRunning()) return {};
    const auto grantBundle = [] {
        if (const ProductData* bundle = NoAdsBundleService::TryGetActiveNoAdsBundleData()) Grant(*bundle);
    };
    return {"No Ads Bundle", {{.Name = "TryBuyActiveNoAdsBundle", .Run = grantBundle, .ClosesPanel = true}}};
}
