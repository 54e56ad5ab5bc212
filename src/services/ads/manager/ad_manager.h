// The publisher's ad manager. It starts the mediation, keeps an interstitial and a video loaded, shows them and the
// banner on request, and reports every step and all revenue. This class only starts and joins the parts.
#pragma once

#include "services/ads/manager/ad_rules.h"
#include "services/ads/manager/ad_unit_ids.h"
#include "services/ads/manager/ads_events.h"
#include "services/ads/manager/banner_shows.h"
#include "services/ads/manager/full_screen_shows.h"
#include "services/ads/manager/rewarded_replacement.h"
#include "services/publisher/ad_config.h"
#include "services/publisher/orrivant.h"

class OrrivantCore;

// The formats that load once the mediation has started.
struct AdInitConfig {
    bool LoadInterstitial = true, LoadRewarded = true, LoadBanner = false;
};

class TBAdvertisementManager : public TemblaAdsEvents {
public:
    TBAdvertisementManager(OrrivantCore& core, MediationKit& kit);

    void Init(AdInitConfig config = {});

    bool IsInterstitialReady() { return shows.IsInterstitialReady(); }
    void ShowInterstitial(InterstitialAdSource source) { shows.ShowInterstitial(source); }
    bool IsRewardedVideoAvailable() { return CheckMediationReady() && shows.IsRewardedVideoAvailable(); }
    void ShowRewardedVideo(RewardedAdCategory category, RewardedAdSource source, std::string item);
    void AbandonShow() { shows.AbandonShow(); }
    bool HasLoaded(AdFormat format) const;  // an interstitial or a video; unlike the checks above it reports nothing

    BannerShows& Banner() { return banner; }
    float GetBannerHeight() const;  // in screen pixels; -1 until the mediation has started

    AdShowResult ShouldShowInterstitial() const { return interstitialRules.ShouldShowInterstitial(); }
    AdShowResult ShouldShowBanner() const { return bannerRules.ShouldShowBanner(); }
    RateUsScheduler RateUs;

private:
    void StartAnalytics();
    void StartMediation();
    void FollowConsent();
    void OnMediationInitialized();
    Task<> SetUserIdOnceKnown(Scope& scope);
    Task<> LoadAfterInitialization(Scope& scope);
    Task<> SendSdkInitEvents(Scope& scope);
    Task<> TrackImpression(Scope& scope, PaidImpression impression);
    bool CheckMediationReady() const;

    OrrivantCore& core;
    MediationKit& kit;
    const AdConfig config;
    const AdUnitIds ids;  // with the remote and test ids that are in force
    AdInitConfig initConfig;
    bool hasMediationStarted = false, isMediationInitialized = false;

    RecentEcpms recentEcpms;
    RevenueForwardingUtils revenueForwarding;
    InterstitialRules interstitialRules;
    BannerRules bannerRules;
    LoadCycle interstitials, videos, banners;
    RewardedReplacement replacement{interstitials, videos, recentEcpms};
    FullScreenShows shows{interstitials, videos, replacement, interstitialRules, *this};
    BannerShows banner{banners, ids.Banner.Single, *this};
    Scope life{"ad manager"};
};

// The ad manager as the publisher's client sees it.
class OrrivantAdsManager : public IOrrivantAdsAdapter {
public:
    void StartAdManager() override { The<TBAdvertisementManager>().Init(); }
    void TrackEvent(std::string_view name, const Params& parameters) override {
        The<MediationKit>().TrackEvent(name, parameters);
    }
};

// The segments of the open response's "segment_config" whose conditions the player meets.
std::vector<MediationSegment> MatchSegments(std::string_view segmentConfigJson);
