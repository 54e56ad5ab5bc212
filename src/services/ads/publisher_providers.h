// The game's ad providers. Interstitials, videos and the banner come from the publisher's ad manager, and app-open ads
// straight from the mediation. DebugAds stands in for all four under the option --debug-ads.
#pragma once

#include <optional>

#include "base/tasks/signal.h"
#include "services/ads/ad_providers.h"

class AdService;
class MediationKit;
class TBAdvertisementManager;
struct AdInfo;

// The show that a provider waits for. Answers that come twice or late find none, and change nothing.
class PendingShow {
public:
    static constexpr double TimeOutSeconds = 10;

    // Calls `show` and waits for Complete. If no ad appears in time, it calls `giveUp` and fails.
    Task<ShowAdResult> Run(Scope& scope, std::function<void()> show, std::function<void()> giveUp);
    void AdAppeared() { hasAppeared = true; }
    void Complete(ShowAdResult given);

private:
    std::optional<ShowAdResult> result;
    bool hasAppeared = false;
};

class TemblaInterstitialAdProvider : public IInterstitialAdProvider {
public:
    explicit TemblaInterstitialAdProvider(TBAdvertisementManager& manager) : manager(manager) {}

    void InitializeAds() override;
    bool IsEnabled() const override { return isEnabledInConfig; }
    bool IsAdReady() const override;
    Task<ShowAdResult> ShowAd(Scope& scope, InterAdCallParameters parameters) override;

private:
    TBAdvertisementManager& manager;
    PendingShow pending;
    bool isEnabledInConfig = false;
    Scope life{"interstitial provider"};
};

class TemblaRewardedAdProvider : public IRewardedAdProvider {
public:
    explicit TemblaRewardedAdProvider(TBAdvertisementManager& manager) : manager(manager) {}

    void InitializeAds() override;
    bool IsEnabled() const override { return isEnabledInConfig; }
    bool IsAdReady() const override;
    Task<ShowAdResult> ShowAd(Scope& scope, RvAdCallParameters parameters) override;

private:
    TBAdvertisementManager& manager;
    PendingShow pending;
    bool isEnabledInConfig = false;
    Scope life{"video provider"};
};

class TemblaBannerAdProvider : public IBannerAdProvider {
public:
    TemblaBannerAdProvider(TBAdvertisementManager& manager, AdService& ads) : manager(manager), ads(ads) {}

    void InitializeBannerAds() override;
    bool IsBannerEnabled() const override { return isEnabledInConfig; }
    bool IsBannerVisible() const override;
    void SetBannerBackgroundColor(Color color) override;
    bool TryShowBanner() override;
    void DestroyBanner() override;

private:
    TBAdvertisementManager& manager;
    AdService& ads;
    bool isEnabledInConfig = false, isCreated = false;
    Scope life{"banner provider"};
};

// It holds one ad unit and does not retry a failed load. The next ad is requested after each show.
class AppOpenAdProvider : public IAppOpenAdProvider {
public:
    AppOpenAdProvider(MediationKit& kit, std::string adUnitId);

    void InitializeAds() override;
    void LoadAd() override;
    bool IsAdLoaded() const override { return isLoaded; }
    bool IsAdReady() const override;
    Task<ShowAdResult> ShowAd(Scope& scope, AdCallParameters where) override;

private:
    static void TrackAppOpenAdRevenue(const AdInfo& ad);

    MediationKit& kit;
    const std::string adUnitId;
    PendingShow pending;
    bool isLoaded = false;
    Scope life{"app-open provider"};
};

// Shows nothing. Every ad is always ready, and succeeds after a second.
class DebugAds : public IBannerAdProvider,
                 public IInterstitialAdProvider,
                 public IRewardedAdProvider,
                 public IAppOpenAdProvider {
public:
    void InitializeAds() override;
    void LoadAd() override;
    bool IsEnabled() const override { return true; }
    bool IsAdLoaded() const override { return true; }
    bool IsAdReady() const override { return true; }
    Task<ShowAdResult> ShowAd(Scope& scope, InterAdCallParameters parameters) override;
    Task<ShowAdResult> ShowAd(Scope& scope, RvAdCallParameters parameters) override;
    Task<ShowAdResult> ShowAd(Scope& scope, AdCallParameters where) override;

    void InitializeBannerAds() override;
    bool IsBannerEnabled() const override { return true; }
    bool IsBannerVisible() const override { return true; }
    void SetBannerBackgroundColor(Color) override {}
    bool TryShowBanner() override { return true; }
    void DestroyBanner() override;
};
