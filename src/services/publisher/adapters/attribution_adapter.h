// The publisher's way to the attribution kit.
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "services/attribution/attribution.h"

class OrrivantAttributionManager {
public:
    // The sources of ad revenue.
    static constexpr std::string_view MediationRevenueSource = "mediation_sdk";
    static constexpr std::string_view SecondaryMediationRevenueSource = "secondary_mediation_sdk";

    // An attribution is kept in the core's Campaign.
    void InitAttribution(std::string_view appKey, bool isCvUpdateServiceEnabled,
                         std::function<void(const std::string&)> deepLinkCallback);

    void TrackAttributionEvent(std::string token);
    void TrackPurchaseRevenue(std::string token, double revenue, std::string currency);
    // The format and the ad unit's id are added as partner parameters, unless they are empty.
    void TrackAdRevenue(AttributionAdRevenue revenue, std::string format, std::string adUnitId);

    void SetTrackThirdPartySharing(bool isEea, bool adPersonalizationStatus = true, bool adUserDataStatus = true);
    void SetTrackThirdPartySharingForCcpa(bool enabled);

    void GetAdid(std::function<void(const std::string&)> callback);
    void AddSessionCallbackParameter(std::string key, std::string value);
};
