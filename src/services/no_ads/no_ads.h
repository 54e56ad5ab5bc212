// Playing without ads, as every game and each of their buttons sells it: the product that IapConfig names as NoAds.
#pragma once

#include <string>

struct IapItem;

bool OffersNoAds();                  // true if the shop is enabled and ads are not yet removed
void BuyNoAds(std::string trigger);  // `trigger` is the location for analytics
void GrantNoAds(const IapItem& item);
