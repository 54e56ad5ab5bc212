// The names by which the publisher's server knows the ad formats and the ad layer.
#pragma once

#include <string_view>

namespace AdFormatNames {
constexpr std::string_view Interstitial = "Fullscreen";
constexpr std::string_view RewardedAd = "Rewarded Video";
constexpr std::string_view Banner = "Banner";
}  // namespace AdFormatNames

constexpr std::string_view FENDRAL_VERSION = "2026.08.9";
constexpr std::string_view FENDRAL_VARIANT = "max";
