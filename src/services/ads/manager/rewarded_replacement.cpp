/*
 * Weighs a loaded interstitial against the selected video, or against recent video earnings when
 * no video is ready. SelectUnit picks the interstitial and IsEligible takes one of the two paths.
 * The no-fill path shares its guard with IsNoFillReplacementAvailable, so a mere availability
 * query can also log and report a block. The Note methods restart the drought clock that the guard
 * reads.
 */
#include "services/ads/manager/rewarded_replacement.h"

#include "app/config/remote_values.h"
#include "services/publisher/orrivant.h"

namespace {

bool MayReplaceByEcpm() { return The<RemoteValues>().Get("fendral_rewarded_replacement_enabled", false); }
bool MayReplaceNoFill() { return The<RemoteValues>().Get("fendral_rewarded_replacement_no_fill_enabled", false); }

}  // namespace

std::string RewardedReplacement::SelectUnit() {
    if (!MayReplaceByEcpm() && !MayReplaceNoFill()) return {};
    const std::string unit = interstitials.Units().SelectUnitToShow();
    return !unit.empty() && IsEligible(unit) ? unit : "";
}

bool RewardedReplacement::IsEligible(const std::string& unit) {
    const std::string video = videos.Units().SelectUnitToShow();
    if (video.empty()) {
        if (!MayReplaceNoFill() || !PassesNoFillEcpmGuard(unit)) return false;
        LogAds(ReplacementTag, "No rewarded ready. Interstitial eligible as no-fill replacement, unit: {}", unit);
        return true;
    }
    const double ecpm = interstitials.LoadedEcpm(unit), videoEcpm = videos.LoadedEcpm(video);
    const double multiplier = The<RemoteValues>().Get("fendral_rewarded_replacement_ecpm_multiplier", 1.0);
    // Both prices must be above zero, or there is nothing to compare. The comparison is strict:
    // with a video at 8.00 and a multiplier of 1.5, an interstitial at 12.00 fails and one at
    // 12.01 passes.
    if (!MayReplaceByEcpm() || ecpm <= 0 || videoEcpm <= 0 || ecpm <= multiplier * videoEcpm) return false;
    LogAds(ReplacementTag, "Replacement eligible. inter {:.2f} > rewarded {:.2f} x {:.2f}", ecpm, videoEcpm,
           multiplier);
    return true;
}

bool RewardedReplacement::IsNoFillReplacementAvailable() {
    if (!MayReplaceNoFill() || !videos.Units().SelectUnitToShow().empty()) return false;
    const std::string unit = interstitials.Units().SelectUnitToShow();
    return !unit.empty() && PassesNoFillEcpmGuard(unit);
}

void RewardedReplacement::NoteRewardedPresence() { lastRewardedPresenceAt = The<Clock>().UnscaledTime(); }

void RewardedReplacement::NoteRewardedLoaded() {
    NoteRewardedPresence();
    isGuardBlockReported = false;
}

double RewardedReplacement::DroughtSeconds() const { return The<Clock>().UnscaledTime() - lastRewardedPresenceAt; }

bool RewardedReplacement::HasNoFillGuardTimedOut() const {
    const int timeOut = The<RemoteValues>().Get("fendral_rewarded_replacement_no_fill_timeout_seconds", 60);
    // A timeout below 1 turns the limit off, so a drought alone then never opens the guard.
    return timeOut >= 1 && DroughtSeconds() >= timeOut;
}

bool RewardedReplacement::PassesNoFillEcpmGuard(const std::string& unit) {
    const double multiplier = The<RemoteValues>().Get("fendral_rewarded_replacement_no_fill_ecpm_multiplier", 0.0);
    const double ecpm = interstitials.LoadedEcpm(unit), average = recent.GetRecentRewardedEcpmAverage();
    // One true condition is enough to pass. With a multiplier of 0.5 and an average of 10.00, an
    // interstitial at 3.00 is blocked until the drought reaches the timeout.
    const bool passes = multiplier <= 0 || HasNoFillGuardTimedOut() || !RecentEcpms::IsValidEcpm(ecpm) ||
                        average <= 0 || ecpm > multiplier * average;
    // Stores the new outcome while reading the old one, so a run of blocked checks is reported
    // once. A pass, or a newly loaded video, rearms the report.
    if (std::exchange(isGuardBlockReported, !passes) || passes) return passes;

    LogAds(ReplacementTag, "No-fill replacement blocked by ecpm guard. inter {:.2f} <= rewarded avg {:.2f} x {:.2f}",
           ecpm, average, multiplier);
    Orrivant::Event("rw_replacement_no_fill_guard_blocked", -1,
                    Params()
                        .Set("ad_unit_id", unit)
                        .Set("inter_ecpm", ecpm)
                        .Set("recent_rw_ecpm_avg", average)
                        .Set("guard_multiplier", multiplier)
                        .Set("drought_seconds", static_cast<int>(DroughtSeconds())));
    return false;
}
