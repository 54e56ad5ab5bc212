// Settings of the third-party services that the app uses.
#pragma once

#include <string>

// Content can give the position as a number, so the order matters: 1 means Bottom.
enum class BannerPosition { Top, Bottom };

// The defaults hold for whatever the content leaves out, so app open ads stay off until content or
// a remote value turns them on.
struct ServiceConfig {
    // Tokens under which the attribution service counts events.
    std::string TallyPurchase, TallyPurchaseFailed;

    float IapStoreCommission = 0;

    // The ad shown when the player returns to the app.
    std::string AndroidAppOpenAdUnitId, IosAppOpenAdUnitId;
    bool AppOpenAdsEnabled = false;
    int AppOpenAdsInitialAdFreeSeconds = 0, AppOpenAdsMinAppPauseSeconds = 0;
    float AppOpenMaxAdLoadingWaitTime = 0;

    // Read and shown, but without an effect.
    std::string IosAppId, TallyAppToken, TallyNotificationPermission, TallyAdClicked, TallyLevelComplete,
        TallyNotificationOpen, TallyDeeplinkOpen, TallyConversionValue;
    float ValidationTimeOut = 0;
    ::BannerPosition BannerPosition = ::BannerPosition::Bottom;
    bool AppOpenAdsSplashWarningDisplayed = false;
};
template <class F>
void Fields(F& f, ServiceConfig& c) {
    // A heading holds until the next Under, so ValidationTimeOut also stands beneath this one.
    // Moving a line can therefore change the group in which a setting is shown.
    f("TallyAppToken", c.TallyAppToken).Under("Tally Purchase");
    f("ValidationTimeOut", c.ValidationTimeOut);
    f("IosAppId", c.IosAppId).Under("App Rating");
    f("TallyPurchase", c.TallyPurchase).Under("Iap");
    f("TallyPurchaseFailed", c.TallyPurchaseFailed);
    // Without a key of its own, a remote field is found by the name of the configuration, an
    // underscore and this field name. Renaming it here changes the key that the publisher has to
    // use.
    f("IapStoreCommission", c.IapStoreCommission).Remote();
    f("BannerPosition", c.BannerPosition).Under("Mediation Ads");
    // The ad unit ids are not remote, unlike the switch and the times below.
    f("AndroidAppOpenAdUnitId", c.AndroidAppOpenAdUnitId);
    f("IosAppOpenAdUnitId", c.IosAppOpenAdUnitId);
    f("AppOpenAdsEnabled", c.AppOpenAdsEnabled).Remote();
    f("AppOpenAdsInitialAdFreeSeconds", c.AppOpenAdsInitialAdFreeSeconds).Remote();
    f("AppOpenAdsMinAppPauseSeconds", c.AppOpenAdsMinAppPauseSeconds).Remote();
    // Still accepts a remote value, which is then shown with the remark that it has no effect.
    f("AppOpenAdsSplashWarningDisplayed", c.AppOpenAdsSplashWarningDisplayed).Remote().WithoutEffect();
    f("AppOpenMaxAdLoadingWaitTime", c.AppOpenMaxAdLoadingWaitTime).Remote();
    f("TallyNotificationPermission", c.TallyNotificationPermission).Under("Notification");
    f("TallyAdClicked", c.TallyAdClicked);
    f("TallyLevelComplete", c.TallyLevelComplete);
    f("TallyNotificationOpen", c.TallyNotificationOpen);
    f("TallyDeeplinkOpen", c.TallyDeeplinkOpen);
    f("TallyConversionValue", c.TallyConversionValue).Under("Tally");
}
