// The third-party kits that supply ads: the mediation, which holds an auction among ad networks for each ad unit, and
// a header bidder that may add a bid to that auction. Both answer on the main thread, and never inside the call.
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "base/math/math.h"
#include "base/tasks/signal.h"
#include "base/tasks/task.h"

class Params;

enum class AdFormat : std::uint8_t { Interstitial, Rewarded, Banner, AppOpen };

struct AdInfo {
    std::string AdUnitIdentifier;
    std::string Format;  // the kit's own name for it
    std::string NetworkName, NetworkPlacement, Placement, CreativeIdentifier;
    double Revenue = 0;  // of one impression, in US dollars
    std::string RevenuePrecision;
    int LatencyMillis = 0;

    double Ecpm() const { return Revenue * 1000; }
};

struct ErrorInfo {
    enum class ErrorCode : std::int16_t { Unknown = -1, NoFill = 204, AdLoadFailed = -5001 };

    std::string AdUnitIdentifier;
    ErrorCode Code = ErrorCode::Unknown;
    std::string Message;
    std::string AdLoadFailureInfo = {};
    int MediatedNetworkErrorCode = -1;
    int LatencyMillis = 0;

    std::string_view CodeName() const {
        return Code == ErrorCode::NoFill ? "NoFill" : Code == ErrorCode::AdLoadFailed ? "AdLoadFailed" : "Unknown";
    }
};

struct AdCallbacks {
    Signal<const AdInfo&> Loaded, Displayed, Clicked, Hidden, RevenuePaid;
    Signal<const ErrorInfo&> LoadFailed;
    Signal<const ErrorInfo&, const AdInfo&> DisplayFailed;
    Signal<const AdInfo&> ReceivedReward;       // only videos
    Signal<const AdInfo&> Expanded, Collapsed;  // only banners
};

struct MediationSegment {
    int Id = 0;
    std::vector<int> Categories;

    friend bool operator==(const MediationSegment&, const MediationSegment&) = default;
};

class MediationKit {
public:
    virtual ~MediationKit() = default;

    virtual void SetSdkKey(std::string_view key) = 0;
    virtual void SetVerboseLogging(bool isOn) = 0;
    virtual void SetUserId(std::string_view id) = 0;
    virtual void SetSegmentCollection(const std::vector<MediationSegment>& segments) = 0;
    virtual void SetDoNotSell(bool doNotSell) = 0;
    virtual void SetHasUserConsent(bool hasConsent) = 0;
    virtual void SetExtraParameter(std::string_view key, std::string_view value) = 0;
    virtual void InitializeSdk() = 0;
    virtual void ShowMediationDebugger() = 0;
    virtual void TrackEvent(std::string_view name, const Params& parameters) = 0;

    // Extra parameters hold for all later loads of the unit; local ones are not sent to the kit's server.
    virtual void SetExtraParameter(AdFormat format, const std::string& unit, std::string_view key,
                                   std::string_view value) = 0;
    virtual void SetLocalExtraParameter(AdFormat format, const std::string& unit, std::string_view key,
                                        std::string_view value) = 0;

    // The full-screen formats. A unit holds one ad at a time.
    virtual void Load(AdFormat format, const std::string& unit) = 0;
    virtual bool IsReady(AdFormat format, const std::string& unit) const = 0;
    virtual void Show(AdFormat format, const std::string& unit) = 0;

    // A banner stands at the bottom centre. It loads when it is created, and stays hidden until it is shown.
    virtual void CreateBanner(const std::string& unit) = 0;
    virtual void SetBannerPlacement(const std::string& unit, std::string_view placement) = 0;
    virtual void SetBannerBackgroundColor(const std::string& unit, Color color) = 0;
    virtual void ShowBanner(const std::string& unit) = 0;
    virtual void HideBanner(const std::string& unit) = 0;
    virtual void DestroyBanner(const std::string& unit) = 0;
    virtual float GetAdaptiveBannerHeight(float width) const = 0;  // in density-independent pixels; -1 is the screen

    AdCallbacks& On(AdFormat format) { return callbacks[static_cast<std::size_t>(format)]; }
    Signal<> SdkInitialized;

private:
    std::array<AdCallbacks, 4> callbacks;
};

class HeaderBidder {
public:
    struct Bid {
        bool IsSuccessful = false;
        std::string Text;  // the response, or the error's message
    };

    virtual ~HeaderBidder() = default;

    // Also names the mediation as its mediator, and selects the custom rich-media policy with these versions.
    virtual void Initialize(std::string_view appId, const std::vector<std::string>& richMediaVersions) = 0;
    virtual Task<Bid> RequestBid(Scope& scope, std::string slotId, int width, int height) = 0;
};
