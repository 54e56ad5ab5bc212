/*
 * Passes the publisher's calls on to the attribution kit and logs each one by name.
 * InitAttribution starts the kit and hands it KeepAttribution, through which the kit's findings
 * flow back into the core. The tracking methods keep nothing themselves: they build a record from
 * their arguments and give it to the kit.
 */
#include "services/publisher/adapters/attribution_adapter.h"

#include "services/publisher/adapters/third_party_ids.h"
#include "services/publisher/orrivant_core.h"
#include "services/publisher/orrivant_log.h"
#include "services/publisher/parent_publisher.h"

static constexpr std::string_view Filter = "ATTRIBUTION-ORRIVANT";

static void LogCall(std::string_view operation) { OrrivantLog::Log(Filter, fmt::format("{} is Called", operation)); }

static void KeepAttribution(const AttributionData& attribution) {
    CampaignData& campaign = The<OrrivantCore>().Campaign;
    // The whole record is replaced, but a missing cost keeps the old one: after a cost of 1.5, an
    // attribution without a cost leaves 1.5. The new record is complete before it is assigned, so
    // the old UaCost can still be read.
    campaign = {attribution.Network, attribution.Campaign, attribution.AdGroup, attribution.Creative,
                attribution.CostAmount.value_or(campaign.UaCost)};
    // The id comes through a callback, which looks the core up again and so captures nothing.
    The<Attribution>().GetAdid([](const std::string& id) { The<OrrivantCore>().SetAttributionId(id); });
    OrrivantLog::Log(Filter, "Attribution attr");
}

void OrrivantAttributionManager::InitAttribution(std::string_view appKey, bool isCvUpdateServiceEnabled,
                                                 std::function<void(const std::string&)> deepLinkCallback) {
    LogCall("InitAttribution");
    // Without a key the kit is not started, and the parent publisher is not told of a start.
    if (appKey.empty()) {
        return OrrivantLog::LogError("OrrivantAttributionManager",
                                     "AttributionAppKey is not filled, check Orrivant Dashboard");
    }
    // The flag is inverted: if the service updates the conversion value, the kit must not do it
    // too, so true becomes UpdatesConversionValue = false.
    The<Attribution>().Start({.AppKey = std::string(appKey),
                              .SocialAppId = std::string(OrrivantThirdPartyIds::SocialAppId),
                              .UpdatesConversionValue = !isCvUpdateServiceEnabled,
                              .OnAttributionChanged = KeepAttribution,
                              .OnDeepLink = std::move(deepLinkCallback)});
    // The parent publisher is optional and hears of the start only after Start has returned.
    if (auto* parent = Maybe<IQuellmarPublishingOrrivantAdapter>()) parent->LogAttributionInitializedEvent();
}

void OrrivantAttributionManager::TrackAttributionEvent(std::string token) {
    LogCall("TrackAttributionEvent");
    The<Attribution>().TrackEvent({.Token = std::move(token)});
}

void OrrivantAttributionManager::TrackPurchaseRevenue(std::string token, double revenue, std::string currency) {
    LogCall("TrackPurchaseRevenue");
    // Amount and currency travel together in Revenue, which TrackAttributionEvent leaves at its
    // default.
    The<Attribution>().TrackEvent({.Token = std::move(token), .Revenue = {{revenue, std::move(currency)}}});
}

void OrrivantAttributionManager::TrackAdRevenue(AttributionAdRevenue revenue, std::string format,
                                                std::string adUnitId) {
    LogCall("TrackAdRevenue");
    // `revenue` is this method's own copy, so the caller's list does not grow.
    if (!format.empty()) revenue.PartnerParameters.emplace_back("ad_format", std::move(format));
    if (!adUnitId.empty()) revenue.PartnerParameters.emplace_back("ad_unit_id", std::move(adUnitId));
    The<Attribution>().TrackAdRevenue(revenue);
}

void OrrivantAttributionManager::SetTrackThirdPartySharing(bool isEea, bool adPersonalizationStatus,
                                                           bool adUserDataStatus) {
    LogCall("SetTrackThirdPartySharing");
    // The options are texts. A player in the EEA who refuses both uses gives eea=1,
    // ad_personalization=0 and ad_user_data=0.
    const auto digit = [](bool value) { return value ? "1" : "0"; };
    The<Attribution>().TrackThirdPartySharing({.Partner = "ads_dma",
                                               .Options = {{"eea", digit(isEea)},
                                                           {"ad_personalization", digit(adPersonalizationStatus)},
                                                           {"ad_user_data", digit(adUserDataStatus)}}});
}

void OrrivantAttributionManager::SetTrackThirdPartySharingForCcpa(bool enabled) {
    LogCall("SetAttributionConsentCcpa");
    // No partner and no options are given here, only the general switch.
    The<Attribution>().TrackThirdPartySharing({.IsEnabled = enabled});
}

void OrrivantAttributionManager::GetAdid(std::function<void(const std::string&)> callback) {
    LogCall("GetAdid");
    The<Attribution>().GetAdid(std::move(callback));
}

void OrrivantAttributionManager::AddSessionCallbackParameter(std::string key, std::string value) {
    LogCall("AddSessionCallbackParameter");
    The<Attribution>().SetGlobalParameter(std::move(key), std::move(value));
}
