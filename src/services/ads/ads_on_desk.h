// Stands in for the ad network: as Party::Ads replies, there is an ad, which is over at once, or none.
#pragma once

#include "services/ads/ad_service.h"

class AdsOnDesk : public AdNetwork {
public:
    Task<bool> Show(Scope& scope, Ad ad, AdCallParameters where) override;
    void SetBannerBackground(Color color) override;
};
