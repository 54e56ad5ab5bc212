/*
 * Keeps the revenue totals and the last conversion value in saved counters, and passes ad revenue
 * on to the event checks.
 */
#include "services/publisher/ltv_manager.h"

#include "services/publisher/counters.h"
#include "services/publisher/milestones.h"

using MetaDataUtils::AdLifetimeRevenue;

static constexpr Counter<float> IapRevenue{"LtvManageriap_ltv_storage_key"};
static constexpr Counter<int> LastConversionValue{"LtvManagercv_history"};

// A saved purchase total above 0 makes the player a buyer again after a restart.
LtvManager::LtvManager() : isBuyer(IapRevenue.Get() > 0) {}

float LtvManager::LifeTimeRevenue() const { return AdLifetimeRevenue.Get(); }
float LtvManager::IapLifetimeRevenue() const { return IapRevenue.Get(); }
int LtvManager::ConversionValue() const { return LastConversionValue.Get(-1); }

void LtvManager::UpdateRevenue(float revenue) {
    // Saved before the events are sent, because the event rules read this total as "ltv".
    AdLifetimeRevenue.Set(LifeTimeRevenue() + revenue);
    The<TemblaEventUtils>().SendRevenueEvents(revenue);
}

void LtvManager::UpdateIAPRevenue(float revenue) {
    isBuyer = true;
    IapRevenue.Set(IapLifetimeRevenue() + revenue);
}

void LtvManager::UpdateConversionValue(int value) { LastConversionValue.Set(value); }
