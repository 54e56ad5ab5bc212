#include "services/lifetime_value/lifetime_value.h"

#include "app/data/persistent.h"
#include "app/tracking/tracking.h"
#include "base/core/error.h"
#include "base/records/fields.h"

static const Persistent<float> PurchasesValue{"Fendral.Iap.Ltv"};

static void Report() {
    const float value = PurchasesValue.Get();
    The<Tracking>().SetAnalyticsUserProperty("user_ltv", ToText(value));
    The<Tracking>().LogAnalyticsEvent("user_ltv", {{"value", value}, {"currency", "USD"}});
}

void IncreaseLifetimeValue(float amount) {
    if (amount < 0) Fail<OutOfRange>("nobody spends {}", amount);
    PurchasesValue.Set(PurchasesValue.Get() + amount);
    Report();
}

void ReportLifetimeValue(Loading&) { Report(); }
