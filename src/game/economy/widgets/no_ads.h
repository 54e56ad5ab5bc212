// The offer to play without ads, for all who have a button for it.
#pragma once

#include <string>

bool OffersNoAds();                  // where there is a shop, until the player has bought it
void BuyNoAds(std::string trigger);  // the place that asked
