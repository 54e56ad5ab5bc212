// Hands the revenue of each paid impression to all its receivers.
#pragma once

#include <optional>

#include "services/ads/manager/mediation_kit.h"
#include "services/attribution/attribution.h"

// Adds ad revenue up, and reports it to the social kit as a purchase whenever it reaches a threshold. The first
// threshold counts only on the player's first day; the later ones are a percentage of it. All of this is saved.
class RevenueForwardingUtils {
public:
    RevenueForwardingUtils(double threshold, int frequencyPercentage);

    void UpdateRevenue(double revenue);

private:
    static bool IsInFirst24Hours();
    static void SetLock(bool isUnlocked);
    void ForwardRevenue();

    double threshold, frequency;
    double lifeTimeRevenue, revenueToSend;
    bool hasForwarded;
};

// Hands an amount of ad revenue to the engine's own ads kit. It is offered to the game; the ad layer never calls it.
namespace StageAdsRevenueForwarding {
void Send(double revenue);
}

// What an ad network that is integrated without the mediation reports of an impression. This game has no such network.
struct NetworkImpressionData {
    std::string AdNetwork, InstanceName, AdUnit;
    std::optional<double> Revenue;
    std::string Precision;
};

struct PaidImpression {
    AdFormat Format;
    AdInfo Ad;
    std::string AdUuid = {};               // of its tracker; a banner has none
    AttributionParameters Placement = {};  // for the attribution kit
};

// Without the attribution adapter nothing is logged at all.
void LogAdRevenue(const PaidImpression& impression, RevenueForwardingUtils& forwarding);
