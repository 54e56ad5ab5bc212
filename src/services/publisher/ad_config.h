// The configuration of the publisher's ad manager, as it arrives in the open response.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/records/raw_json.h"

// The two level numbers start at -1, so a record that was never filled differs from one that names
// level 0.
struct InterstitialAdLogic {
    int ReduceValue = 0, DisplayTimeInterval = 0;
    int FirstLevelToDisplay = -1, LevelFrequency = -1;
};
// The strings are the names in the server's JSON. A member can be renamed freely, its string
// cannot.
template <class F>
void Fields(F& f, InterstitialAdLogic& r) {
    f("reduce_value", r.ReduceValue);
    f("display_time_interval", r.DisplayTimeInterval);
    f("first_level_to_display", r.FirstLevelToDisplay);
    f("level_frequency", r.LevelFrequency);
}

// Value is optional because the server may send a key without one. GetList tests for that before
// it splits the text.
struct AdConfigParameter {
    std::string Key;
    std::optional<std::string> Value;
};
template <class F>
void Fields(F& f, AdConfigParameter& r) {
    f("key", r.Key);
    f("value", r.Value);
}

// A default record is a disabled unit with all its numbers at 0.
struct PostbidAdunitConfig {
    bool Enabled = false;
    double Multiplier = 0;
    int MaxRetry = 0, MaxConsecutiveFailCycles = 0, Order = 0;
    double MinMultiplier = 0, MaxMultiplier = 0, StepUp = 0, StepDown = 0;
};
template <class F>
void Fields(F& f, PostbidAdunitConfig& r) {
    f("enabled", r.Enabled);
    f("multiplier", r.Multiplier);
    f("max_retry", r.MaxRetry);
    f("max_consecutive_fail_cycles", r.MaxConsecutiveFailCycles);
    f("order", r.Order);
    f("min_multiplier", r.MinMultiplier);
    f("max_multiplier", r.MaxMultiplier);
    f("step_up", r.StepUp);
    f("step_down", r.StepDown);
}

// Switches shared by up to three units. A unit that is absent stays empty, which differs from one
// that is present with Enabled false, so test for presence before reading it.
struct PostbidAdunitsConfig {
    bool Enabled = false, DisableUnitAfterConsecutiveFailCycles = false, PersistDynamicMultiplier = false;
    bool FailApplyNextCycle = false, MidMultRetries = false;
    std::optional<PostbidAdunitConfig> AdunitA, AdunitB, AdunitC;
};
template <class F>
void Fields(F& f, PostbidAdunitsConfig& r) {
    f("enabled", r.Enabled);
    f("disable_unit_after_consecutive_fail_cycles", r.DisableUnitAfterConsecutiveFailCycles);
    f("persist_dynamic_multiplier", r.PersistDynamicMultiplier);
    f("fail_apply_next_cycle", r.FailApplyNextCycle);
    f("mid_mult_retries", r.MidMultRetries);
    f("adunit_a", r.AdunitA);
    f("adunit_b", r.AdunitB);
    f("adunit_c", r.AdunitC);
}

// The defaults are not uniform: AdEventEnabled and NetworkIdManipulationEnabled start as true, the
// other switches as false. A config that was never filled also has no parameters, so GetList
// returns `missing` for any key.
struct AdConfig {
    std::string MediationKeyword;
    bool AdCallbackLogs = false;
    bool AdEventEnabled = true;
    bool BackupAdsEnabled = false;
    std::string BackupInterstitialAdUnit, BackupRewardedAdUnit;
    ::InterstitialAdLogic InterstitialAdLogic;
    // Kept as raw JSON, so this record fixes no structure for it.
    RawJson Networks;
    bool NetworkIdManipulationEnabled = true;
    // A list and not a map, so a key can occur twice. The order then matters: with a=1 before a=2,
    // GetList("a") gives only "1".
    std::vector<AdConfigParameter> Parameters;
    bool BidfloorEnabled = false, BidfloorIntEnabled = false, BidfloorRwEnabled = false,
         BidfloorTestFlowEnabled = false;
    std::optional<PostbidAdunitsConfig> PostbidInterstitial, PostbidRewarded;

    // The value of the first parameter with that key, split at commas.
    std::vector<std::string> GetList(std::string_view key, std::vector<std::string> missing = {}) const;
};
// Each data member of AdConfig has its line here, so a new one must be added in both places.
template <class F>
void Fields(F& f, AdConfig& r) {
    f("mediation_keyword", r.MediationKeyword);
    f("ad_callback_logs", r.AdCallbackLogs);
    f("ad_event_enabled", r.AdEventEnabled);
    f("backup_ads_enabled", r.BackupAdsEnabled);
    f("backup_interstitial_ad_unit", r.BackupInterstitialAdUnit);
    f("backup_rewarded_ad_unit", r.BackupRewardedAdUnit);
    f("interstitial_ad_logic", r.InterstitialAdLogic);
    f("networks", r.Networks);
    f("network_id_manipulation_enabled", r.NetworkIdManipulationEnabled);
    f("parameters", r.Parameters);
    f("bidfloor_enabled", r.BidfloorEnabled);
    f("bidfloor_int_enabled", r.BidfloorIntEnabled);
    f("bidfloor_rw_enabled", r.BidfloorRwEnabled);
    f("bidfloor_test_flow_enabled", r.BidfloorTestFlowEnabled);
    f("postbid_interstitial", r.PostbidInterstitial);
    f("postbid_rewarded", r.PostbidRewarded);
}
