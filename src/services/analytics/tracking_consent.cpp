/*
 * Saves each consent answer as an integer under a key of its own and turns the answers into the
 * collection switches of three kits. Record writes first and then calls Apply, which reads the
 * answers back through IsOptedIn and Answer, so a new answer counts only once it is in the store.
 */
#include "services/analytics/tracking_consent.h"

#include <string_view>

#include "app/tracking/crash_reporter.h"
#include "base/core/enums.h"
#include "base/core/the.h"
#include "engine/store/store.h"
#include "services/attribution/attribution.h"
#include "services/kits/analytics_kit.h"
#include "services/publisher/orrivant_core.h"

static std::string_view KeyOf(ConsentPurpose purpose) {
    // The purpose's number is the index, so the keys must stand in the order of the enum. The
    // assertion compares only their count.
    constexpr std::string_view Keys[] = {"Fendral.Consent.Analytics", "Fendral.Consent.Crash",
                                         "Fendral.Consent.Attribution"};
    static_assert(std::size(Keys) == ValuesOf<ConsentPurpose>().size());
    return Keys[static_cast<int>(purpose)];
}

void TrackingConsent::Record(ConsentPurpose purpose, bool isGranted) {
    The<Store>().SetInt(KeyOf(purpose), isGranted);
    The<Store>().Save();  // the question is asked before the app's own saving runs
    Apply();
    // The start-up withholds the user id from the crash reporter after a refusal.
    const OrrivantCore* core = Maybe<OrrivantCore>();
    if (purpose == ConsentPurpose::Crash && isGranted && core && !core->UserId().empty()) {
        The<CrashReporter>().SetUserId(core->UserId());
    }
}

std::optional<bool> TrackingConsent::Answer(ConsentPurpose purpose) const {
    Store& store = The<Store>();
    // A missing key is told apart from a saved 0: the first gives nothing, which IsOptedIn takes
    // as true, the second gives false.
    if (!store.Has(KeyOf(purpose))) return std::nullopt;
    return store.GetInt(KeyOf(purpose)) != 0;
}

void TrackingConsent::Apply() const {
    The<CrashReporter>().SetCollectionEnabled(IsOptedIn(ConsentPurpose::Crash));
    The<AnalyticsKit>().SetCollectionEnabled(IsOptedIn(ConsentPurpose::Analytics));
    The<AnalyticsKit>().SetConsent(IsOptedIn(ConsentPurpose::Analytics));
    The<Attribution>().SetCollectionEnabled(IsOptedIn(ConsentPurpose::Attribution));
}
