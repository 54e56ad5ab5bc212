// The events that the ad manager raises.
#pragma once

#include <cstdint>
#include <string>

#include "base/tasks/signal.h"

struct ErrorInfo;

enum class TBRewardedAdResult : std::uint8_t { Failed, Skipped, Finished };

// An interstitial that replaces a video raises the video's events. The text of an event is the name of the ad network,
// or the message of an error.
struct TemblaAdsEvents {
    using WithText = Signal<const std::string&>;

    Signal<> OnTemblaAdsSdkInitializedEvent;
    Signal<> OnAnalyticsInitialized;

    Signal<> OnTemblaAdsAdLoadedEvent, OnTemblaAdsAdClickedEvent;  // the banner's
    WithText OnTemblaAdsAdFailedEvent, OnTemblaAdsAdExpandedEvent, OnTemblaAdsAdCollapsedEvent;

    WithText OnTemblaAdsInterstitialLoadedEvent;
    Signal<const ErrorInfo&> OnTemblaAdsInterstitialFailedEvent;
    Signal<> OnTemblaAdsInterstitialShownEvent, OnTemblaAdsInterstitialClickedEvent;
    Signal<> OnTemblaAdsInterstitialDismissedEvent, OnTemblaAdsInterstitialAdShowFailedEvent;

    WithText OnTemblaAdsRewardedVideoLoadedEvent, OnTemblaAdsRewardedVideoReceivedRewardEvent;
    Signal<const ErrorInfo&> OnTemblaAdsRewardedVideoFailedEvent;
    Signal<> OnTemblaAdsRewardedVideoShownEvent, OnTemblaAdsRewardedVideoClickedEvent;
    Signal<> OnTemblaAdsRewardedVideoClosedEvent, OnTemblaAdsRewardedVideoFailedToPlayEvent;
    Signal<TBRewardedAdResult> RewardedAdResultCallback;  // once for each show
};
