// Where in the game an ad is asked for, and why; and what came of it.
#pragma once

#include <string>

#include "services/ads/manager/ad_sources.h"
#include "services/publisher/params.h"

struct AdCallParameters {
    std::string Feature, AdLocation, Details;

    std::string ToString() const;
};

struct InterAdCallParameters : AdCallParameters {
    InterAdCallParameters(InterstitialAdSource source, AdCallParameters where)
        : AdCallParameters(std::move(where)), AdSource(source) {}

    std::string ToString() const;

    InterstitialAdSource AdSource;
};

struct RvAdCallParameters : AdCallParameters {
    RvAdCallParameters(RewardedAdCategory category, RewardedAdSource source, std::string item, int level,
                       AdCallParameters where)
        : AdCallParameters(std::move(where)),
          AdCategory(category),
          AdSource(source),
          Item(std::move(item)),
          Level(level) {}

    std::string ToString() const;

    RewardedAdCategory AdCategory;
    RewardedAdSource AdSource;
    std::string Item;
    int Level;
    Params BaseParams;  // added to the event "rw_ad_completed"
};

struct ShowAdResult {
    bool Success = false;
    bool Rewarded = false;     // only videos; a skipped one succeeds without a reward
    std::string Message = {};  // only app-open ads: why the display failed
};
