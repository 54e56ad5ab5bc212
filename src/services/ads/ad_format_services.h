// One small service for each ad format. They stand between AdService and the providers: they apply the pacing, cover
// the game around a full-screen ad and report to the publisher.
#pragma once

#include "services/ads/ad_providers.h"

class AdService;

// Holds only the provider, since banners take no part in the pacing. Like the services below, it
// keeps a reference, so the provider must outlive it.
class BannerAdsService {
public:
    explicit BannerAdsService(IBannerAdProvider& provider) : provider(provider) {}

    void InitializeBannerAds() { provider.InitializeBannerAds(); }
    bool TryShowBanner(bool adsDisabled);
    void DestroyBanner();
    void SetBannerBackgroundColor(Color color) { provider.SetBannerBackgroundColor(color); }
    bool IsBannerVisible() const { return provider.IsBannerVisible(); }
    bool IsBannerEnabled() const { return provider.IsBannerEnabled(); }

private:
    IBannerAdProvider& provider;
};

class InterstitialAdsService {
public:
    InterstitialAdsService(AdService& ads, IInterstitialAdProvider& provider) : ads(ads), provider(provider) {}

    void InitializeInterstitialAds() { provider.InitializeAds(); }
    bool AreInterstitialsEnabled() const { return provider.IsEnabled(); }
    bool CanShowInterstitial(bool adsDisabled) const;
    bool IsInterstitialAvailable() const;
    // forceShow passes over the pacing only: disabled ads, a disabled provider or an ad that is
    // not ready still give false. The result is also false when the provider fails to show the ad.
    Task<bool> ShowInterstitial(Scope& scope, bool adsDisabled, InterAdCallParameters parameters, bool forceShow);

private:
    AdService& ads;
    IInterstitialAdProvider& provider;
};

class RewardedVideoAdsService {
public:
    RewardedVideoAdsService(AdService& ads, IRewardedAdProvider& provider) : ads(ads), provider(provider) {}

    void InitializeRewardedAds() { provider.InitializeAds(); }
    bool AreRewardedVideosEnabled() const { return provider.IsEnabled(); }
    // True when the reward is due without a video, because videos are turned off by the caller's
    // flag or in the provider. ShowRewardedVideo starts with this same test, so a caller can find
    // out beforehand that no ad will come up.
    bool PaysAtOnce(bool videosDisabled) const { return videosDisabled || !provider.IsEnabled(); }
    Task<ShowAdResult> ShowRewardedVideo(Scope& scope, bool videosDisabled, RvAdCallParameters parameters);

private:
    AdService& ads;
    IRewardedAdProvider& provider;
};

class AppOpenAdsService {
public:
    explicit AppOpenAdsService(IAppOpenAdProvider& provider) : provider(provider) {}

    void InitializeAppOpenAds() { provider.InitializeAds(); }
    void LoadAppOpenAd() { provider.LoadAd(); }
    // Takes the disabled state into account and is the test ShowAppOpenAd applies;
    // IsAppOpenAdLoaded asks the provider alone.
    bool IsAppOpenAdReady(bool adsDisabled) const { return !adsDisabled && provider.IsAdReady(); }
    bool IsAppOpenAdLoaded() const { return provider.IsAdLoaded(); }
    Task<bool> ShowAppOpenAd(Scope& scope, bool adsDisabled, AdCallParameters where);

private:
    IAppOpenAdProvider& provider;
};

// Building this only stores references and calls nothing on them; the Initialize calls are left to
// the owner. The AdService and the four providers must outlive it.
struct AdFormatServices {
    AdFormatServices(AdService& ads, IBannerAdProvider& banner, IInterstitialAdProvider& interstitials,
                     IRewardedAdProvider& videos, IAppOpenAdProvider& appOpen)
        : Banner(banner), Interstitials(ads, interstitials), RewardedVideos(ads, videos), AppOpen(appOpen) {}

    BannerAdsService Banner;
    InterstitialAdsService Interstitials;
    RewardedVideoAdsService RewardedVideos;
    AppOpenAdsService AppOpen;
};

// How far the pacing is from allowing the next interstitial.
int GetRemainingAdFreeSkips(const AdService& ads);
float GetRemainingAdFreeSeconds(const AdService& ads);
std::string_view GetAdTrigger(const AdService& ads);  // the conditions that are met; empty if none is
