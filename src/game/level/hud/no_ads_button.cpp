/*
 * Decides whether the button is offered, how it looks and what a press starts. Setup stores the
 * place and works out the state; later changes to ads, rewards, slots or the map lead back to
 * RefreshVisibility, which reads everything afresh and so can run at any time.
 */
#include "game/level/hud/no_ads_button.h"

#include "app/config/config.h"
#include "base/core/enums.h"
#include "game/economy/no_ads/no_ads_features.h"
#include "game/economy/no_ads/no_ads_service.h"
#include "game/economy/rewards/reward_records.h"
#include "game/level/navigation/home_records.h"
#include "game/map/map_records.h"
#include "game/model/config/no_ads_config.h"
#include "game/model/menus/ui_slots.h"
#include "services/ads/ad_service.h"
#include "services/no_ads/no_ads.h"

static bool IsOnJourneyTab() {
    const auto* tab = Game().Find<CurrentActiveMainMenuUiTab>();
    // Without a current tab the answer is false, so the button can still be offered.
    return tab && tab->Value == UiTab::Journey;
}

bool IsNoAdsButtonInGameplay() {
    return Config<NoAdsConfig>().NoAdsGameplay && OffersNoAds() && !NoAdsService::IsRemoveAdsForXDaysFeatureActive() &&
           ShownInSlot(UiSlot::HudCorner).empty();
}

void NoAdsButton::Describe(Names& names) {
    names("IsOffered", IsOffered)("Image", image)("BuyNoAds", &NoAdsButton::Buy);
}

void NoAdsButton::OnLinked() {
    The<AdService>().AdsDisabledChanged.Connect(WhileLinked, [this](bool) { RefreshVisibility(); });
    Listeners.On<Added<ProductRewardReceived>>(LinkedEntity(), [this] { RefreshVisibility(); });
    Listeners.On<Added<UiSlotsChanged>>(LinkedEntity(), [this] { RefreshVisibility(); });
    Listeners.On<Added<MapDataRecord>>(LinkedEntity(), [this] { RefreshVisibility(); });
}

void NoAdsButton::Setup(NoAdsButtonPlace where) {
    place = where;
    RefreshVisibility();
}

void NoAdsButton::RefreshVisibility() {
    const bool isInGame = place == NoAdsButtonPlace::game;
    // The start screen follows the same rule as the main menu; only the game has its own.
    IsOffered = isInGame ? IsNoAdsButtonInGameplay() : OffersNoAds() && !IsOnJourneyTab();

    // The plain sign is grey. The better one is coloured, and larger where it does not cover a map.
    const bool isBetter = Config<NoAdsConfig>().BetterNoAdsButton && !ForceThisLookOfNoAdsButton;
    image.SetGrey(isBetter ? 0 : 1);
    image.SetScale(isBetter && !isInGame ? 1.25f : 1);
}

void NoAdsButton::Buy() {
    // The popup opens if there may be other offers to choose from. Otherwise the purchase starts
    // directly, with the enumerator's name as its entry point.
    if (NoAdsService::IsRemoveAdsForXDaysFeatureActive() || NoAdsBundleService::IsNoAdsBundleExperimentsActive()) {
        NoAdsPopupService::ShowNoAdsPopupView();
    } else {
        BuyNoAds(std::string(NameOf(place)));
    }
}
