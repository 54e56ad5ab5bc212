// What offer screens are made of: their pictures, which are cached in the player's folder, the purchase options and the
// store's prices. All work on files runs on other threads.
#pragma once

#include <filesystem>
#include <map>

#include "base/tasks/task.h"
#include "engine/draw/file_pictures.h"
#include "services/publisher/offers/offer_records.h"

class Engine;

class OfferAssetManager {
public:
    explicit OfferAssetManager(Engine& engine);

    // Deletes the files of addresses that are no longer listed, and downloads the pictures that are missing.
    Task<> DownloadAndCacheOfferAssets(Orrivant::OfferUiUrls urls);
    Task<> DeleteAllAssets();
    // In the order of the addresses. A picture that is not in the cache is empty.
    Task<PackedPictures> ReadPictures(Scope& scope, std::vector<std::string> urls) const;

    void SetPurchaseOptions(std::vector<Orrivant::PurchaseOption> options);
    const Orrivant::PurchaseOption* FindOption(std::string_view name) const;

    // Entries such as "chest:$4.99:4.99:USD", separated by ";". The first price of a product stays.
    void AddLocalizedPrices(std::string_view concatenatedPrices);
    std::string PriceOf(const Orrivant::PurchaseOption& option) const;  // as the screen shows it; throws without one

    Scope Life{"offer assets"};

private:
    std::filesystem::path FileOf(std::string_view url) const;
    Task<> DownloadTexture(std::string url);

    Engine& engine;
    const std::filesystem::path folder;
    std::vector<Orrivant::PurchaseOption> purchaseOptions;
    std::map<std::string, std::string> localPricingCache;  // "$4.99 4.99 USD" by product id
};
