#pragma once

#include "services/ads/manager/ad_revenue.h"
#include "services/ads/manager/load_cycle.h"

// Decides whether a loaded interstitial is shown in place of a video: because it pays more, or because no video is
// there. The second case is guarded, so that a cheap interstitial does not stand in for a video that is soon back.
class RewardedReplacement {
public:
    RewardedReplacement(const LoadCycle& interstitials, const LoadCycle& videos, const RecentEcpms& recent)
        : interstitials(interstitials), videos(videos), recent(recent) {}

    std::string SelectUnit();  // empty if the video is not replaced
    bool IsEligible(const std::string& interstitialUnit);
    bool IsNoFillReplacementAvailable();

    void NoteRewardedPresence();
    void NoteRewardedLoaded();

private:
    bool PassesNoFillEcpmGuard(const std::string& interstitialUnit);
    bool HasNoFillGuardTimedOut() const;
    double DroughtSeconds() const;

    const LoadCycle& interstitials;
    const LoadCycle& videos;
    const RecentEcpms& recent;
    double lastRewardedPresenceAt = 0;
    bool isGuardBlockReported = false;
};
