/*
 * Turns a request for an ad into a question to Party::Ads that names its kind, feature and place;
 * a banner colour just goes into the journal.
 */
#include "services/ads/ads_on_desk.h"

#include "base/text/text.h"
#include "engine/device/device.h"

Task<bool> AdsOnDesk::Show(Scope& scope, Ad ad, AdCallParameters where) {
    std::string what = fmt::format("{} ({}, {})", ad == Ad::Interstitial ? "an interstitial" : "a rewarded video",
                                   where.Feature, where.AdLocation);
    return The<Device>().Ask(scope, Party::Ads, std::move(what));
}

void AdsOnDesk::SetBannerBackground(Color color) { The<Journal>().Write("banner on {}", ToText(color)); }
