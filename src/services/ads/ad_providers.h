// The providers supply the ads of one format each. Those of the game are in publisher_providers.h.
#pragma once

#include "base/math/math.h"
#include "base/tasks/task.h"
#include "services/ads/ad_requests.h"

template <class Parameters>
class IAdProvider {
public:
    virtual ~IAdProvider() = default;

    virtual void InitializeAds() = 0;
    virtual bool IsEnabled() const = 0;
    virtual bool IsAdReady() const = 0;
    virtual Task<ShowAdResult> ShowAd(Scope& scope, Parameters parameters) = 0;  // completes when the ad is over
};

using IInterstitialAdProvider = IAdProvider<InterAdCallParameters>;
using IRewardedAdProvider = IAdProvider<RvAdCallParameters>;

class IAppOpenAdProvider {
public:
    virtual ~IAppOpenAdProvider() = default;

    virtual void InitializeAds() = 0;
    virtual void LoadAd() = 0;
    virtual bool IsAdLoaded() const = 0;
    virtual bool IsAdReady() const = 0;
    virtual Task<ShowAdResult> ShowAd(Scope& scope, AdCallParameters where) = 0;
};

class IBannerAdProvider {
public:
    virtual ~IBannerAdProvider() = default;

    virtual void InitializeBannerAds() = 0;
    virtual bool IsBannerEnabled() const = 0;
    virtual bool IsBannerVisible() const = 0;
    virtual void SetBannerBackgroundColor(Color color) = 0;  // only before the banner is created
    virtual bool TryShowBanner() = 0;
    virtual void DestroyBanner() = 0;
};
