// The ids of the publisher's accounts with the mediation and the header bidder: content/config/AdUnitIds.json.
#pragma once

#include <string>

struct TierUnitIds {
    std::string High, Mid, Normal;

    bool AreUsable() const { return !High.empty() || !Mid.empty() || !Normal.empty(); }
};
template <class F>
void Fields(F& f, TierUnitIds& r) {
    f("High", r.High);
    f("Mid", r.Mid);
    f("Normal", r.Normal);
}

// The banner has only the first two.
struct FormatUnitIds {
    std::string Single;
    std::string BidderSlot;
    TierUnitIds Tiers, TestTiers;
    std::string PostbidA, PostbidB, PostbidC;
};
template <class F>
void Fields(F& f, FormatUnitIds& r) {
    f("Single", r.Single);
    f("BidderSlot", r.BidderSlot);
    f("Tiers", r.Tiers);
    f("TestTiers", r.TestTiers);
    f("PostbidA", r.PostbidA);
    f("PostbidB", r.PostbidB);
    f("PostbidC", r.PostbidC);
}

struct AdUnitIds {
    std::string SdkKey, BidderAppId;
    std::string PriceFloorKey;  // the extra parameter that sets a unit's floor
    FormatUnitIds Interstitial, Rewarded, Banner;
};
template <class F>
void Fields(F& f, AdUnitIds& r) {
    f("SdkKey", r.SdkKey);
    f("BidderAppId", r.BidderAppId);
    f("PriceFloorKey", r.PriceFloorKey).Remote("mediation_price_floor_extra_param_key");
    f("Interstitial", r.Interstitial);
    f("Rewarded", r.Rewarded);
    f("Banner", r.Banner);
}
