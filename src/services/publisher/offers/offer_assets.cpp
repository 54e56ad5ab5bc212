/*
 * Keeps the pictures of offers as files named by the hash of their address, and tells what a
 * purchase option costs. A download first cleans the folder and then fetches what the cleaning did
 * not leave, so a file that arrived damaged is tried again on the next call. Jobs on files go
 * through OnOtherThread and get copies of the paths they need. PriceOf can answer for a store
 * product only after AddLocalizedPrices has brought its price.
 */
#include "services/publisher/offers/offer_assets.h"

#include <algorithm>
#include <future>
#include <set>

#include "base/core/error.h"
#include "base/core/log.h"
#include "base/text/text.h"
#include "engine/frame/engine.h"
#include "engine/network/encoding.h"
#include "engine/network/network.h"
#include "engine/text/text.h"
#include "services/publisher/orrivant_log.h"

namespace fs = std::filesystem;
using Orrivant::PurchaseOption;
using Orrivant::PurchaseType;

namespace {

const Logger logger{"Publisher"};
constexpr std::string_view Filter = "OFFERUI";
constexpr std::size_t MostPictures = 64, LongestPicture = 4 << 20;  // so the cache has at most 256 MB

// Under a script the next frame waits for the job, so that every run takes the same number of frames.
template <class Job>
Task<std::invoke_result_t<Job>> OnOtherThread(Scope&, Engine& engine, Job job) {
    // The future of std::async waits in its destructor, so a coroutine that is dropped midway
    // still blocks until the job has ended.
    auto result = std::async(std::launch::async, std::move(job));
    const Connection scripted = engine.FinishLoads.Connect([&result] { result.wait(); });
    co_await NextFrame();
    co_await Until([&result] { return result.wait_for(std::chrono::seconds(0)) == std::future_status::ready; });
    // An exception from the job is thrown again here, in the coroutine that awaits it.
    co_return result.get();
}

// Also deletes damaged files, so that they are downloaded again. Returns the files that remain.
std::set<fs::path> CleanupUnusedAssets(const fs::path& folder, const std::set<fs::path>& currentFiles) {
    std::error_code ignored;  // without the folder the downloads fail, and report that
    fs::create_directories(folder, ignored);
    std::set<fs::path> kept;
    // The iterator yields the folder joined with the file name, the same form that FileOf builds,
    // so the paths compare equal as they are.
    for (const fs::directory_entry& entry : fs::directory_iterator(folder, ignored)) {
        if (currentFiles.contains(entry.path()) && IsUsablePng(entry.path())) {
            kept.insert(entry.path());
        } else {
            fs::remove(entry.path(), ignored);
        }
    }
    return kept;
}

// The amount and the currency code stand in for a price whose sign the fonts lack.
std::string FormatPriceString(const std::string& priceDetails) {
    // "$4.99 4.99 USD" gives "$4.99", or "4.99 USD" when the fonts cannot show the first part.
    const std::vector<std::string_view> parts = Split(priceDetails, ' ');
    if (parts.size() != 3) Fail("Unexpected priceDetails format: {}", priceDetails);
    return The<Fonts>().CanShow(parts[0]) ? std::string(parts[0]) : fmt::format("{} {}", parts[1], parts[2]);
}

}  // namespace

OfferAssetManager::OfferAssetManager(Engine& engine)
    : engine(engine), folder(engine.Options().Folders.Data / "OfferAssets") {}

// The hash is a valid file name for any address.
fs::path OfferAssetManager::FileOf(std::string_view url) const { return folder / Hex(Sha256(url)); }

Task<> OfferAssetManager::DownloadAndCacheOfferAssets(Orrivant::OfferUiUrls urls) {
    if (urls.ImageUrls.size() > MostPictures) {
        logger.Warn("The offers list {} pictures; the first {} are used", urls.ImageUrls.size(), MostPictures);
        // The list is cut before the set of files is built, so files of pictures past the limit
        // are deleted as unused.
        urls.ImageUrls.resize(MostPictures);
    }
    std::set<fs::path> currentFiles;
    for (const std::string& url : urls.ImageUrls) currentFiles.insert(FileOf(url));
    // Files of animations are spared by the cleaning if they are usable, but the loop below
    // downloads pictures only.
    for (const std::string& url : urls.AnimUrls) currentFiles.insert(FileOf(url));
    const auto cleanUp = [folder = folder, currentFiles] { return CleanupUnusedAssets(folder, currentFiles); };
    std::set<fs::path> present = co_await OnOtherThread(Life, engine, cleanUp);

    std::vector<Task<>> activeDownloads;
    for (const std::string& url : urls.ImageUrls) {
        // The insertion also marks the file as taken, so an address that is listed twice is
        // downloaded once and two downloads do not write to one file.
        if (present.insert(FileOf(url)).second) activeDownloads.push_back(DownloadTexture(url));
    }
    co_await AllOf(Life, activeDownloads);
}

// A failed answer or an unusable file is logged and not thrown, so one lost picture does not end
// the other downloads.
Task<> OfferAssetManager::DownloadTexture(std::string url) {
    const fs::path file = FileOf(url);
    const WebAnswer answer =
        co_await The<Network>().Ask(Life, {.Url = url, .LongestBody = LongestPicture, .File = file});
    std::string error = answer.Error;
    if (answer.Succeeded()) {
        // An answer can succeed and still carry something other than a PNG, such as an error page,
        // so the file itself is checked.
        const bool isPicture = co_await OnOtherThread(Life, engine, [file] { return IsUsablePng(file); });
        if (isPicture) co_return OrrivantLog::Log(Filter, "Downloaded: " + url);
        error = "Failed to download the texture";
    }
    OrrivantLog::Log(Filter, "Could not download texture: " + error);
}

Task<> OfferAssetManager::DeleteAllAssets() {
    // remove_all returns the number of entries it deleted, which is 0 for a folder that does not
    // exist.
    const bool wasThere =
        co_await OnOtherThread(Life, engine, [folder = folder] { return fs::remove_all(folder) > 0; });
    OrrivantLog::Log(Filter, wasThere ? "All assets deleted." : "Subdirectory not found.");
}

Task<PackedPictures> OfferAssetManager::ReadPictures(Scope& scope, std::vector<std::string> urls) const {
    std::vector<fs::path> files;
    // The order of the addresses is kept, because the offer screen finds its pictures by index.
    for (const std::string& url : urls) files.push_back(FileOf(url));
    co_return co_await OnOtherThread(scope, engine, [files] { return PackPngFiles(files); });
}

void OfferAssetManager::SetPurchaseOptions(std::vector<PurchaseOption> options) {
    // Faulty options are logged below but stay in the list. Replacing the list invalidates the
    // pointers that FindOption gave out before.
    purchaseOptions = std::move(options);
    for (const PurchaseOption& option : purchaseOptions) {
        if (option.TypeEnum() == PurchaseType::Iap && option.StoreProductId().empty()) {
            OrrivantLog::LogError(Filter, "Missing product id.");
        } else if (option.TypeEnum() == PurchaseType::Unknown) {
            OrrivantLog::LogError(Filter, "Purchase option type not defined.");
        }
    }
}

const PurchaseOption* OfferAssetManager::FindOption(std::string_view name) const {
    const auto found = std::ranges::find(purchaseOptions, name, &PurchaseOption::Name);
    return found == purchaseOptions.end() ? nullptr : &*found;
}

void OfferAssetManager::AddLocalizedPrices(std::string_view concatenatedPrices) {
    for (const std::string_view entry : Split(concatenatedPrices, ';')) {
        const std::vector<std::string_view> parts = Split(entry, ':');
        // "chest:$4.99:4.99:USD" has four parts and is stored as "$4.99 4.99 USD" under "chest".
        // An entry with more or fewer parts is skipped without a message.
        if (parts.size() != 4) continue;
        const std::string details = fmt::format("{} {} {}", parts[1], parts[2], parts[3]);
        OrrivantLog::Log(fmt::format("OFFER PRICE for {}", parts[0]), details);
        localPricingCache.emplace(parts[0], details);
    }
}

std::string OfferAssetManager::PriceOf(const PurchaseOption& option) const {
    switch (option.TypeEnum()) {
        case PurchaseType::SoftCurrency:
        case PurchaseType::HardCurrency:
            // The optional is tested and not the number, so a cost of 0 is shown as "0".
            if (const std::optional<int> cost = option.CurrencyCost()) return ToText(*cost);
            Fail("{} has no cost.", option.Name);
        case PurchaseType::Rewarded:
            if (const std::optional<int> count = option.RewardedAdCount()) return ToText(*count);
            Fail("{} has no RewardedAdCount.", option.Name);
        case PurchaseType::Iap:
            if (!localPricingCache.contains(option.StoreProductId())) Fail("{} has no local pricing.", option.Name);
            return FormatPriceString(localPricingCache.at(option.StoreProductId()));
        case PurchaseType::Unknown:
            break;
    }
    Fail("Purchase option type is undefined: {}", option.Type);
}
