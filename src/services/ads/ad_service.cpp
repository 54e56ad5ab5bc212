#include "services/ads/ad_service.h"

#include "app/config/config.h"
#include "app/data/persistent.h"
#include "app/startup/loader.h"
#include "base/records/fields.h"
#include "services/ads/ads_on_desk.h"
#include "ui/system_popups/ad_popups.h"
#include "ui/themes/theme_config.h"

static const Persistent<bool> StoredAdsDisabled{"Fendral.Ads.AreAdsDisabled"};

bool AreAdsDisabledPermanently() { return StoredAdsDisabled.Get(); }

bool AreAdsDisabled() {
    const AdService* ads = Maybe<AdService>();
    return ads ? ads->AdsDisabled() : AreAdsDisabledPermanently();
}

void SetAdsDisabled(bool value) {
    AdService& ads = The<AdService>();
    ads.SetAdsDisabled(ads.AdsDisabled());  // so that the new flag counts as a change
    StoredAdsDisabled.Set(value);
    ads.SetAdsDisabled(value);
}

bool AdService::AdsDisabled() const { return adsDisabled ? *adsDisabled : AreAdsDisabledPermanently(); }

void AdService::SetAdsDisabled(bool value) {
    const bool changes = value != AdsDisabled();
    adsDisabled = value;
    if (changes) AdsDisabledChanged.Raise(value);
}

namespace {

struct ButtonAtRest {
    explicit ButtonAtRest(Widget button) : Button(button) { Button.SetEnabled(false); }
    ~ButtonAtRest() { Button.SetEnabled(true); }
    ButtonAtRest(const ButtonAtRest&) = delete;
    ButtonAtRest& operator=(const ButtonAtRest&) = delete;

    const Widget Button;
};

}  // namespace

Task<bool> AdService::Show(Scope& scope, Ad ad, AdCallParameters where, Widget button) {
    AdNetwork* const network = Maybe<AdNetwork>();
    if (!network) co_return false;
    const ButtonAtRest waits(button);
    const LoadingAd covers;
    co_await covers.Transition();
    co_return co_await network->Show(scope, ad, std::move(where));
}

Task<bool> AdService::ShowInterstitial(Scope& scope, AdCallParameters where, Widget button) {
    if (AreAdsDisabled() || IsBlocked()) co_return false;
    co_return co_await Show(scope, Ad::Interstitial, std::move(where), button);
}

Task<bool> AdService::ShowRewardedVideo(Scope& scope, AdCallParameters where, Widget button) {
    const bool isEarned = co_await Show(scope, Ad::RewardedVideo, std::move(where), button);
    if (!isEarned) ShowNoAdsAvailablePopup();
    co_return isEarned;
}

void CreateAds(Loading& loading) { loading.Make<AdsOnDesk, AdNetwork>(); }
void SetBannerBackground(Loading&) {
    if (AdNetwork* ads = Maybe<AdNetwork>()) ads->SetBannerBackground(Config<ThemeConfig>().BannerBackgroundColor);
}
