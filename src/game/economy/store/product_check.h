#pragma once

#include <string>

class AssetFiles;
class Problems;

// The content check's rules for products: their ids, their place in IapConfig, their cards and their discounts.
void CheckProducts(const AssetFiles& assets, Problems& problems);
void CheckStoreLayouts(const AssetFiles& assets, Problems& problems);
void CheckNoAds(const std::string& iapConfig, Problems& problems);
