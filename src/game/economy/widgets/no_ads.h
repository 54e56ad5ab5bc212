// The offer to remove ads, shared by all buttons that show it.
#pragma once

#include <string>

bool OffersNoAds();                  // true if the shop is enabled and ads are not yet removed
void BuyNoAds(std::string trigger);  // `trigger` is the location for analytics
