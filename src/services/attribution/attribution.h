// The third-party attribution kit, which finds out which advertisement brought a player to the game.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <utility>
#include <vector>

using AttributionParameters = std::vector<std::pair<std::string, std::string>>;  // in the order in which they are sent

struct AttributionData {
    std::string Network, Campaign, AdGroup, Creative;
    std::optional<double> CostAmount;
};

struct AttributionRevenue {
    double Amount = 0;
    std::string Currency;
};

struct AttributionEvent {
    std::string Token;
    AttributionParameters CallbackParameters, PartnerParameters;
    std::string CallbackId, TransactionId;
    std::optional<AttributionRevenue> Revenue;
};

struct AttributionAdRevenue {
    std::string Source;
    AttributionRevenue Revenue;
    std::string Network, Unit, Placement;
    AttributionParameters CallbackParameters, PartnerParameters;
};

// What the kit may pass on to its partners.
struct ThirdPartySharing {
    std::optional<bool> IsEnabled;  // nothing leaves it as it is
    std::string Partner;
    AttributionParameters Options;  // for that partner
};

struct AttributionConfig {
    std::string AppKey, SocialAppId;
    bool UpdatesConversionValue = true;  // false if the publisher's service does that
    std::function<void(const AttributionData&)> OnAttributionChanged;
    std::function<void(const std::string&)> OnDeepLink;
};

class Attribution {
public:
    virtual ~Attribution() = default;

    virtual void Start(AttributionConfig config) = 0;
    // While collection is off, nothing leaves the device. It follows the player's consent.
    virtual void SetCollectionEnabled(bool enabled) = 0;

    // Sets a parameter that is sent with all later events. An empty value removes it.
    virtual void SetGlobalParameter(std::string name, std::string value) = 0;
    virtual void TrackEvent(const AttributionEvent& event) = 0;
    virtual void TrackAdRevenue(const AttributionAdRevenue& revenue) = 0;
    virtual void TrackThirdPartySharing(const ThirdPartySharing& sharing) = 0;

    virtual void GetAdid(std::function<void(const std::string&)> callback) = 0;  // the kit's id of this install
};
