/*
 * Keeps an Ad and an Iap sum as saved floats and signals their changes. The Increase methods read
 * the saved sum, add to it and go through the setters, which save before they raise LtvChanged
 * with both values. Apart from the sums, RetrieveValue calls functions that others have registered
 * for a parameter.
 */
#include "services/lifetime_value/lifetime_value.h"

#include "app/data/persistent.h"
#include "app/loading/loader.h"
#include "app/tracking/tracking.h"
#include "base/core/error.h"
#include "base/text/text.h"

static const Persistent<float> SavedAdLtv{"Fendral.Ads.Ltv"}, SavedIapLtv{"Fendral.Iap.Ltv"};

LtvService::LtvService() { TrackLtv(*this); }

double LtvService::AdLtv() const { return SavedAdLtv.GetAndStore(); }
double LtvService::IapLtv() const { return SavedIapLtv.GetAndStore(); }

void LtvService::SetAdLtv(double value) {
    // The signal carries the given double but the store a float, so 0.1 is raised as 0.1 and later
    // read as about 0.1000000015.
    SavedAdLtv.Set(static_cast<float>(value));
    LtvChanged.Raise({value, IapLtv()});
}

void LtvService::SetIapLtv(double value) {
    SavedIapLtv.Set(static_cast<float>(value));
    LtvChanged.Raise({AdLtv(), value});
}

void LtvService::IncreaseAdLtv(float amount) {
    // Zero passes: the sum stays the same but is still saved and signalled.
    if (amount < 0) Fail<OutOfRange>("Cannot increase Ltv by a negative amount {}", amount);
    SetAdLtv(AdLtv() + amount);
}

void LtvService::IncreaseIapLtv(float amount) {
    if (amount < 0) Fail<OutOfRange>("Cannot increase Iap Ltv by a negative amount {}", amount);
    SetIapLtv(IapLtv() + amount);
}

// The scope owns the function, so it may outlive this service.
void LtvService::RegisterRetrievingFunction(Scope& scope, LtvParam param, std::function<int()> function) {
    auto owned = std::make_shared<std::function<int()>>(std::move(function));
    // The map does not keep the function alive. A second registration for the same parameter
    // replaces the first, and the end of the first scope then leaves the new one alone.
    retrievingFunctions[param] = owned;
    scope.Defer([owned]() mutable { owned.reset(); });
}

int LtvService::RetrieveValue(LtvParam param, int defaultValue) const {
    const auto found = retrievingFunctions.find(param);
    // The locked pointer holds the function during the call, even if its scope ends meanwhile. An
    // unknown or expired entry gives the default.
    const auto function = found == retrievingFunctions.end() ? nullptr : found->second.lock();
    return function ? (*function)() : defaultValue;
}

void TrackLtv(const LtvService& ltv) {
    // The callback captures the sum by value, so event and property agree: 1.5 and 2 give 3.5 in
    // both.
    const double sum = ltv.AdLtv() + ltv.IapLtv();
    The<Tracking>().TrackEvent(
        fmt::format("TrackLtv: {}-{}", ltv.AdLtv(), ltv.IapLtv()), "user_ltv", {{"value", sum}, {"currency", "USD"}}, 1,
        [sum](Tracking& tracking) { tracking.SetAnalyticsUserProperty("user_ltv", ToText(sum)); });
}

void CreateLtvService(Loading& loading) { loading.Make<LtvService>(); }
