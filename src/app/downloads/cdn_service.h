// Downloads the worlds that are not bundled with the game from the content host:
//
//   if (!co_await The<CdnService>().Download(load, package, "map_loading_screen")) ... // the player may try again
//
// A request for a package that is already downloading joins that download. Requesting a failed package again resumes
// it. A file becomes visible only after it matches the size and hash that the build listed.
#pragma once

#include <cstdint>
#include <filesystem>
#include <map>
#include <memory>
#include <string>

#include "app/downloads/prewarm_download_group.h"
#include "base/tasks/task.h"

class CdnService {
public:
    // Whether the package came with the game. Its files are then trusted, and not verified.
    bool IsBundled(const PreWarmDownloadGroup& package) const;
    // The root folder of the package's files: the bundled content or the download folder.
    std::filesystem::path FolderOf(const PreWarmDownloadGroup& package) const;

    // Whether this file of the package is bundled or has been downloaded completely.
    bool IsAssetCached(const PreWarmDownloadGroup& package, const PackageFile& file) const;
    // In bytes; 0 when the package is complete.
    std::int64_t RemainingDownloadSize(const PreWarmDownloadGroup& package) const;
    bool IsDownloaded(const PreWarmDownloadGroup& package) const { return RemainingDownloadSize(package) == 0; }

    // A download that the player waits for; its progress is published in the records of download_records.h. If the
    // scope ends, the download continues in the background.
    Task<bool> Download(Scope& until, const PreWarmDownloadGroup& package, std::string trackingLocation,
                        int retries = 0);
    // Stops the download that the player waits for, which then counts as failed. Complete files are kept.
    void CancelCurrentDownload();
    Task<bool> DownloadInBackground(const PreWarmDownloadGroup& package, std::string trackingLocation);
    void Delete(const PreWarmDownloadGroup& package);  // what was downloaded of it; a running download is cancelled

private:
    struct Running {
        explicit Running(Scope& downloads) : Life("download", downloads) {}
        Scope Life;
        std::int64_t DownloadedBytes = 0;
        Task<bool> Result;
    };
    std::shared_ptr<Running> Start(const PreWarmDownloadGroup& package, const std::string& trackingLocation);
    Task<bool> Run(Scope&, const PreWarmDownloadGroup& package, std::string trackingLocation,
                   std::shared_ptr<Running> self);
    Task<bool> Fetch(Scope&, const PreWarmDownloadGroup& package, std::shared_ptr<Running> self);

    std::map<std::string, std::shared_ptr<Running>> activeDownloads;  // by label
    std::weak_ptr<Running> currentDownload;                           // the player waits for it
    // declared last, because its tasks use the other members
    Scope life{"downloads"};
};
