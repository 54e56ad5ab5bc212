// Ads between the game's own screens:
//
//     if (co_await The<AdService>().ShowRewardedVideo(Life, {"boosters", "next_area"})) Give(reward);
#pragma once

#include <cstdint>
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

// The outside party. Where it is absent there are no ads.
class AdNetwork {
public:
    virtual ~AdNetwork() = default;
    // Ends when the player is back in the game. Whether there was one, and a video was watched to its end.
    virtual Task<bool> Show(Scope& scope, Ad ad, AdCallParameters where) = 0;
    virtual void SetBannerBackground(Color color) = 0;
};

// The button that was tapped for an ad, if it is given, cannot be used until the ad is over.
class AdService {
public:
    // Whether one was shown. Those who paid for playing without ads see none.
    Task<bool> ShowInterstitial(Scope& scope, AdCallParameters where, Widget button = {});
    // Whether the player has earned the reward. Where there is no video, the player is told.
    Task<bool> ShowRewardedVideo(Scope& scope, AdCallParameters where, Widget button = {});

    Signal<bool> AdsDisabledChanged;

private:
    Task<bool> Show(Scope& scope, Ad ad, AdCallParameters where, Widget button);
};

// The player has paid for playing without ads.
bool AreAdsDisabled();
void SetAdsDisabled(bool value);

// The start-up's steps.
class Loading;
void CreateAds(Loading& loading);            // the outside party
void SetBannerBackground(Loading& loading);  // as the theme wants it
