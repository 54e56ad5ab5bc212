/*
 * Passes the revenue of a paid impression to the services that are present, and forwards ad
 * revenue to the social service in larger sums. LogAdRevenue is the entry point: it tracks the
 * attribution first, then feeds RevenueForwardingUtils, then the remaining services. The
 * forwarding part adds up revenue in stored counters until a threshold is reached, sends the sum
 * as one purchase and starts again from zero.
 */
#include "services/ads/manager/ad_revenue.h"

#include "base/text/text.h"
#include "engine/device/journal.h"
#include "engine/store/store.h"
#include "services/ads/manager/load_cycle.h"
#include "services/publisher/adapters/attribution_adapter.h"
#include "services/publisher/adapters/social_adapter.h"
#include "services/publisher/analytics_adapter.h"
#include "services/publisher/counters.h"
#include "services/publisher/device_facts.h"
#include "services/publisher/ltv_manager.h"
#include "services/publisher/monitoring.h"
#include "services/publisher/orrivant.h"
#include "services/publisher/parent_publisher.h"

namespace {

constexpr Counter<float> RevenueToSend{"revenue_to_send_key"};
constexpr Counter<std::string> IsUnlocked{"revenue_forwarding_lock_key"}, FirstForwarding{"first_forward_key"};

// Case and outer spaces are ignored, so the "True" that ForwardRevenue stores is recognised. A
// missing value counts as false.
bool IsSet(const Counter<std::string>& flag) { return EqualAnyCase(Trimmed(flag.Get("false")), "true"); }

}  // namespace

// The frequency is a percentage of the first threshold: with a threshold of 10 and 50 percent,
// later sums are forwarded from 5. Totals and the first-forwarding flag come from the store, so a
// restart continues where the last run stopped.
RevenueForwardingUtils::RevenueForwardingUtils(double firstThreshold, int frequencyPercentage)
    : threshold(firstThreshold),
      frequency(frequencyPercentage * firstThreshold / 100),
      lifeTimeRevenue(MetaDataUtils::TotalAdLtv.Get()),
      revenueToSend(RevenueToSend.Get()),
      hasForwarded(IsSet(FirstForwarding)) {
    // The threshold itself is not stored, so the switch made by the first forwarding is repeated
    // here.
    if (hasForwarded) threshold = frequency;
    LogAds("RevenueForwardingUtils", "_isRevenueForwardingUnlocked value = {}", TrueOrFalse(IsSet(IsUnlocked)));
}

void RevenueForwardingUtils::UpdateRevenue(double revenue) {
    lifeTimeRevenue += revenue;
    revenueToSend += revenue;
    // Both totals are stored before the decision, so revenue that is not forwarded yet survives
    // the end of the app.
    MetaDataUtils::TotalAdLtv.Set(static_cast<float>(lifeTimeRevenue));
    RevenueToSend.Set(static_cast<float>(revenueToSend));

    // The first forwarding must fall within 24 hours of the first open; once it has happened,
    // later ones may come at any time. With a threshold of 10, revenues of 4 and 7 forward the
    // whole 11, not just 10.
    const bool isUnlocked = (hasForwarded || IsInFirst24Hours()) && revenueToSend >= threshold;
    SetLock(isUnlocked);
    if (isUnlocked) ForwardRevenue();
}

void RevenueForwardingUtils::ForwardRevenue() {
    if (auto* social = Maybe<OrrivantSocialManager>()) social->LogPurchase(static_cast<float>(revenueToSend), "USD");
    // Sent before the resets below, because it reports the sum and the threshold that led to this
    // forwarding.
    Orrivant::Event("social_revenue_forwarding", The<MonitoringUtils>().GetCurrentLevel().Level,
                    Params()
                        .Set("lifetime_revenue", lifeTimeRevenue)
                        .Set("revenue_to_send", revenueToSend)
                        .Set("frequency", frequency)
                        .Set("threshold", threshold));
    revenueToSend = 0;
    RevenueToSend.Set(0);
    hasForwarded = true;
    threshold = frequency;
    FirstForwarding.Set("True");
    SetLock(false);
}

void RevenueForwardingUtils::SetLock(bool isUnlocked) { IsUnlocked.Set(std::string(TrueOrFalse(isUnlocked))); }

// False when the stored time is missing or unreadable, and also at exactly 24 hours. A first open
// later than the current clock counts as inside the day.
bool RevenueForwardingUtils::IsInFirst24Hours() {
    constexpr std::int64_t DayMilliseconds = 86'400'000;
    std::int64_t firstOpen = 0;
    return FromText(The<Store>().ReadFile("FIRST_OPEN_TS").value_or(""), firstOpen) &&
           firstOpen > Timestamp() - DayMilliseconds;
}

// Only writes the amount to the journal; nothing is forwarded.
void StageAdsRevenueForwarding::Send(double revenue) {
    The<Journal>().Write("stage ads: metadata ad.revenue={}", revenue);
}

void LogAdRevenue(const PaidImpression& impression, RevenueForwardingUtils& forwarding) {
    OrrivantAttributionManager* const attribution = Maybe<OrrivantAttributionManager>();
    // The attribution service is a precondition for all the rest: without it neither the
    // forwarding totals nor any other service sees this impression.
    if (!attribution) return;
    const AdInfo& ad = impression.Ad;
    const std::string format(RowOf(impression.Format).WireName);
    // The narrower value is for the lifetime value and social calls; attribution, forwarding and
    // analytics take the full double.
    const auto revenue = static_cast<float>(ad.Revenue);

    AttributionParameters extra = {
        {"ad_format", format}, {"network_placement", ad.NetworkPlacement}, {"creative_id", ad.CreativeIdentifier}};
    // The placement's own pairs follow the three fixed ones, and must be added before the list is
    // moved into the call below.
    extra.insert(extra.end(), impression.Placement.begin(), impression.Placement.end());
    attribution->TrackAdRevenue({.Source = std::string(OrrivantAttributionManager::MediationRevenueSource),
                                 .Revenue = {ad.Revenue, "USD"},
                                 .Network = ad.NetworkName,
                                 .Unit = ad.AdUnitIdentifier,
                                 .Placement = ad.Placement,
                                 .CallbackParameters = std::move(extra),
                                 .PartnerParameters = {}},
                                ad.Format, ad.AdUnitIdentifier);

    forwarding.UpdateRevenue(ad.Revenue);
    if (LtvManager* ltv = Maybe<LtvManager>()) ltv->UpdateRevenue(revenue);

    if (auto* analytics = Maybe<OrrivantAnalyticsManager>()) {
        const OrrivantAnalyticsManager::Parameters parameters = {
            {"ad_platform", "mediation"}, {"ad_source", ad.NetworkName}, {"ad_unit_name", ad.AdUnitIdentifier},
            {"ad_format", format},        {"value", ad.Revenue},         {"currency", "USD"}};
        // One parameter set goes out under two event names, so a change to it affects both.
        analytics->LogEvent("ad_impression", parameters);
        analytics->LogEvent("custom_ad_impression", parameters);
    }
    if (auto* social = Maybe<OrrivantSocialManager>()) social->LogAdImpression(revenue, "USD");
    if (auto* telemetry = Maybe<IQuellmarPublishingOrrivantAdapter>()) {
        telemetry->LogAdImpressionEvent(impression.AdUuid, impression.Format, ad);
    }
}
