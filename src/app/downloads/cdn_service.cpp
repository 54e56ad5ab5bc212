/*
 * Downloads packages file by file into a folder per label and version, and tells which files are
 * already there. Download and DownloadInBackground both go through Start, which keeps one running
 * download per label and lets later requests join it. Run wraps Fetch with tracking and error
 * handling, and Fetch does the transfers. Download watches the shared byte count and publishes it
 * as records for the game. The downloads belong to the service's own scope, not to the caller's.
 */
#include "app/downloads/cdn_service.h"

#include <algorithm>

#include "app/config/app_config.h"
#include "app/config/config.h"
#include "app/downloads/download_records.h"
#include "app/tracking/faultlog_reporting_service.h"
#include "app/tracking/tracking.h"
#include "base/core/error.h"
#include "base/core/log.h"
#include "base/text/true_or_false.h"
#include "ecs/contexts.h"
#include "engine/frame/folders.h"
#include "engine/network/encoding.h"
#include "engine/network/network.h"

static const Logger logger{"Downloads"};

namespace fs = std::filesystem;

namespace {

// About 30 progress records per second.
constexpr double SecondsBetweenReports = 0.033;
constexpr std::size_t LongestDetails = 50;

std::int64_t SizeOf(const PreWarmDownloadGroup& package) {
    std::int64_t size = 0;
    for (const PackageFile& file : package.Files) size += file.Size;
    return size;
}

bool IsThere(const fs::path& path, const PackageFile& file) {
    std::error_code missing;
    // The size must be read first, because that call sets the error. A file of another size, such
    // as a partial one, counts as missing; the hash is not compared here.
    return fs::file_size(path, missing) == file.Size && !missing;
}

// Versions of a package are sibling folders below its label. RemoveOtherVersions and Delete rely
// on this layout.
fs::path DownloadFolder(const PreWarmDownloadGroup& package) {
    return fs::absolute(The<const Folders>().Data) / "downloads" / package.Label / package.Version;
}

// A listed path must not escape the package's folder.
bool StaysInside(const fs::path& path) {
    // "world/1/../2/a" is refused because its normal form is "world/2/a", and "../a" because of
    // its first part. An absolute file path replaces what it is appended to, and is refused as not
    // relative.
    return path.is_relative() && path == path.lexically_normal() && *path.begin() != "..";
}

// Deletes the versions that an update has replaced.
void RemoveOtherVersions(const fs::path& folder) {
    std::error_code missing;
    // Before a package's first download the parent folder is missing; the error code then makes
    // this an empty loop instead of an exception.
    for (const fs::directory_entry& version : fs::directory_iterator(folder.parent_path(), missing)) {
        if (version.path() != folder) fs::remove_all(version.path());
    }
}

// Ties the flag to a scope, so that it is cleared on every way out of Download, also when its task
// is ended early.
class ShownAsDownloading {
public:
    ShownAsDownloading() { Game().Set<ContentDownloading>(true); }
    ~ShownAsDownloading() { Game().Set<ContentDownloading>(false); }
};

}  // namespace

// A single missing file makes the whole package count as not bundled. A package without files
// counts as bundled.
bool CdnService::IsBundled(const PreWarmDownloadGroup& package) const {
    return std::ranges::all_of(
        package.Files, [](const PackageFile& file) { return fs::exists(The<const Folders>().Generated / file.Path); });
}

fs::path CdnService::FolderOf(const PreWarmDownloadGroup& package) const {
    return IsBundled(package) ? The<const Folders>().Generated : DownloadFolder(package);
}

bool CdnService::IsAssetCached(const PreWarmDownloadGroup& package, const PackageFile& file) const {
    return IsBundled(package) || IsThere(DownloadFolder(package) / file.Path, file);
}

// Counts whole files: with files of 10 and 20 bytes of which the first is complete, 20 remain,
// however much of the second has arrived.
std::int64_t CdnService::RemainingDownloadSize(const PreWarmDownloadGroup& package) const {
    std::int64_t missing = 0;
    for (const PackageFile& file : package.Files) missing += IsAssetCached(package, file) ? 0 : file.Size;
    return missing;
}

Task<bool> CdnService::Download(Scope&, const PreWarmDownloadGroup& package, std::string trackingLocation,
                                int retries) {
    GameContext& game = Game();
    // The progress records and the final one share this object, so a record made earlier shows
    // later values too.
    const auto data = std::make_shared<DownloadData>(package.Label, trackingLocation, 0, SizeOf(package));
    const ShownAsDownloading shown;
    // The first try is not a retry: retries = 2 allows up to three tries.
    for (int tries = 0; tries <= retries && !data->IsSucceeded; ++tries) {
        // May join a download that was begun in the background; its progress then starts at the
        // bytes already counted.
        const std::shared_ptr<Running> running = Start(package, trackingLocation);
        currentDownload = running;
        while (running->Result.IsRunning()) {
            data->DownloadedBytes = running->DownloadedBytes;
            game.Create(ContentDownloadProgress{data});
            co_await Seconds(SecondsBetweenReports, Time::Real);
        }
        // A cancelled download has no result to await and is not tried again.
        if (running->Result.Status() == TaskStatus::Cancelled) break;
        data->IsSucceeded = co_await running->Result;
    }
    game.Create(ContentDownloadComplete{data});
    co_return data->IsSucceeded;
}

void CdnService::CancelCurrentDownload() {
    const std::shared_ptr<Running> current = currentDownload.lock();
    // The flag is set only while Download runs. If the player no longer waits, a download that
    // went on in the background is left alone.
    if (!current || !Game().Has<ContentDownloading>()) return;
    // Removed before its scope ends, so that a new request for the label starts afresh instead of
    // joining the ended download.
    std::erase_if(activeDownloads, [&](const auto& active) { return active.second == current; });
    current->Life.End();
}

Task<bool> CdnService::DownloadInBackground(const PreWarmDownloadGroup& package, std::string trackingLocation) {
    return Start(package, trackingLocation)->Result;
}

void CdnService::Delete(const PreWarmDownloadGroup& package) {
    if (const auto active = activeDownloads.extract(package.Label)) active.mapped()->Life.End();
    // The parent folder holds all versions of the package, so all of them go.
    fs::remove_all(DownloadFolder(package).parent_path());
}

// Joined requests are tracked as well, marked with already_started = 1.
std::shared_ptr<CdnService::Running> CdnService::Start(const PreWarmDownloadGroup& package,
                                                       const std::string& trackingLocation) {
    const auto known = activeDownloads.find(package.Label);
    const bool isRunning = known != activeDownloads.end();
    The<Tracking>().TrackEvent(
        fmt::format("TrackDownloadStart BundleName: {}, Location: {}, AlreadyStarted: {}", package.Label,
                    trackingLocation, TrueOrFalse(isRunning)),
        "download_start",
        {{"bundle_name", package.Label}, {"location", trackingLocation}, {"already_started", isRunning ? 1 : 0}});
    if (isRunning) return known->second;

    const auto running = std::make_shared<Running>(life);
    // Registered before Run is called, because Run can finish within that call, for example when
    // no host is known. Its erase would then come too early and leave a finished download in the
    // map.
    activeDownloads[package.Label] = running;
    // Run holds this pointer itself, which keeps the byte count and the scope alive when no caller
    // waits.
    running->Result = Run(running->Life, package, trackingLocation, running);
    return running;
}

// Turns an exception from Fetch into a reported failure with the result false, so those who wait
// see one kind of failure.
Task<bool> CdnService::Run(Scope&, const PreWarmDownloadGroup& package, std::string trackingLocation,
                           std::shared_ptr<Running> self) {
    logger.Info("### Download AssetBundle: {}; Location: {}", package.Label, trackingLocation);
    const double start = The<Clock>().UnscaledTime();
    bool succeeds = false;
    try {
        succeeds = co_await Fetch(self->Life, package, self);
    } catch (const std::exception& error) {
        logger.Error("'{}' cannot be downloaded: {}", package.Label, error.what());
        FaultlogReportingService::Log("CDN: Error downloading ", package.Label + " at Location: " + trackingLocation);
        FaultlogReportingService::LogException(std::runtime_error(fmt::format("CDN Download Error: {}", error.what())));
        The<Tracking>().TrackEvent(fmt::format("TrackDownloadError BundleName: {}, Location: {}, Details: {}",
                                               package.Label, trackingLocation, error.what()),
                                   "download_error",
                                   {{"bundle_name", package.Label},
                                    {"location", trackingLocation},
                                    {"details", std::string(error.what()).substr(0, LongestDetails)}});
    }
    // From here on a request for this label starts a new download, which is what a retry needs.
    activeDownloads.erase(package.Label);
    logger.Info("### Download complete: {}, {}; Location: {}", package.Label, succeeds ? "Succeeded" : "Failed",
                trackingLocation);
    const double seconds = The<Clock>().UnscaledTime() - start;
    The<Tracking>().TrackEvent(
        fmt::format("TrackDownloadComplete BundleName: {}, Success: {}, DownloadedBytes: {}, Seconds: {}, Location: {}",
                    package.Label, TrueOrFalse(succeeds), self->DownloadedBytes, seconds, trackingLocation),
        "download_complete",
        {{"bundle_name", package.Label},
         {"downloaded_bytes", self->DownloadedBytes},
         {"duration", seconds},
         {"status", succeeds ? "success" : "failure"},
         {"location", trackingLocation}});
    co_return succeeds;
}

Task<bool> CdnService::Fetch(Scope&, const PreWarmDownloadGroup& package, std::shared_ptr<Running> self) {
    const std::string& host = Config<AppConfig>().ContentHost;
    if (host.empty()) Fail("no content host is known");
    const fs::path folder = DownloadFolder(package);
    // Every path is checked before the first folder is deleted or written, so one bad entry stops
    // the package without touching the disk.
    for (const PackageFile& file : package.Files) {
        if (!StaysInside(fs::path(package.Label) / package.Version / file.Path)) {
            Fail("'{}' lies outside of its package", file.Path);
        }
    }
    RemoveOtherVersions(folder);

    // Bytes of the files that are done. With files of 100 and 50 bytes and 20 received of the
    // second, the progress is 120.
    std::int64_t complete = 0;
    for (const PackageFile& file : package.Files) {
        const fs::path path = folder / file.Path;
        // Files kept from an earlier attempt are skipped but still counted below, so a resumed
        // download does not begin at zero.
        if (!IsThere(path, file)) {
            fs::create_directories(path.parent_path());
            const auto answer = The<Network>().Send(
                {.Url = host + "/" + EscapePath(file.Path), .File = path, .Size = file.Size, .Sha256 = file.Sha256});
            do {
                co_await NextFrame();
                self->DownloadedBytes = complete + answer->Received;
            } while (!answer->IsDone());
            // A failed transfer returns false without an exception, so Run tracks the completion
            // as a failure but no download_error. The files finished so far stay for the next try.
            if (!answer->Succeeded()) {
                logger.Warn("{}/{}: {}", host, file.Path, answer->Error);
                co_return false;
            }
        }
        complete += file.Size;
        self->DownloadedBytes = complete;
    }
    co_return true;
}
