// A simulated ad network for the desktop. Party::Ads decides whether an ad is available; it ends immediately.
#pragma once

#include "services/ads/ad_service.h"

class AdsOnDesk : public AdNetwork {
public:
    Task<bool> Show(Scope& scope, Ad ad, AdCallParameters where) override;
    void SetBannerBackground(Color color) override;
};
