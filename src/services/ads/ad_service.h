// Shows interstitials and rewarded videos:
//
//   if (co_await The<AdService>().ShowRewardedVideo(Life, {"boosters", "next_area"})) Give(reward);
#pragma once

#include <cstdint>
#include <optional>
#include <set>
#include <string>

#include "base/math/math.h"
#include "base/tasks/signal.h"
#include "base/tasks/task.h"
#include "engine/canvas/widget.h"

enum class Ad : std::uint8_t { Interstitial, RewardedVideo };

// Where in the game an ad is shown, and why.
struct AdCallParameters {
    std::string Feature, AdLocation, Details;
};

// The interface of the third-party ad network. If none is provided, there are no ads.
class AdNetwork {
public:
    virtual ~AdNetwork() = default;
    // Completes when the player is back in the game. Returns whether an ad was shown and, for a video, watched to its
    // end.
    virtual Task<bool> Show(Scope& scope, Ad ad, AdCallParameters where) = 0;
    virtual void SetBannerBackground(Color color) = 0;
};

// The optional `button` is the one that requested the ad. It is disabled until the ad is over.
class AdService {
public:
    // Returns whether an ad was shown. Players who paid to remove ads see none.
    Task<bool> ShowInterstitial(Scope& scope, AdCallParameters where, Widget button = {});
    // Returns whether the player earned the reward. If no video is available, a popup says so.
    Task<bool> ShowRewardedVideo(Scope& scope, AdCallParameters where, Widget button = {});

    // No interstitial is shown while any owner blocks them. Rewarded videos are not affected.
    void Block(const void* owner) { blockers.insert(owner); }
    void Unblock(const void* owner) { blockers.erase(owner); }
    bool IsBlocked() const { return !blockers.empty(); }

    Signal<bool> AdsDisabledChanged;

    // The state in force. It starts as the stored flag, but setting it stores nothing, so it can hold for a period.
    bool AdsDisabled() const;
    void SetAdsDisabled(bool value);

private:
    Task<bool> Show(Scope& scope, Ad ad, AdCallParameters where, Widget button);

    std::set<const void*> blockers;
    std::optional<bool> adsDisabled;  // nothing while the stored flag holds
};

// Whether ads are off now, for good or for a period.
bool AreAdsDisabled();

// The stored flag of the permanent purchase. Setting it also puts it in force.
bool AreAdsDisabledPermanently();
void SetAdsDisabled(bool value);

// Start-up loaders.
class Loading;
void CreateAds(Loading& loading);            // creates the ad network
void SetBannerBackground(Loading& loading);  // uses the theme's colour
