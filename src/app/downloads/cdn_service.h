// Brings the content of worlds that did not come with the game from the content host:
//
//     if (!co_await The<CdnService>().Download(load, package, "map_loading_screen")) ...  // the player may try again
//
// Who asks for a package that is under way joins its download. One that failed is asked for again in the same way, and
// goes on where it stopped. Only files that are exactly what the build listed are ever seen.
#pragma once

#include <cstdint>
#include <filesystem>
#include <map>
#include <memory>
#include <string>

#include "app/downloads/content_package.h"
#include "base/tasks/task.h"

class CdnService {
public:
    // Below it lie the package's files: with the game, or where they are downloaded to.
    std::filesystem::path FolderOf(const ContentPackage& package) const;

    // Bytes; none when all is there.
    std::int64_t RemainingDownloadSize(const ContentPackage& package) const;
    bool IsDownloaded(const ContentPackage& package) const { return RemainingDownloadSize(package) == 0; }

    // The player waits for it: the records of download_records.h tell how far it is. When the scope ends, it goes on
    // unseen.
    Task<bool> Download(Scope& until, const ContentPackage& package, std::string trackingLocation, int retries = 0);
    Task<bool> DownloadInBackground(const ContentPackage& package, std::string trackingLocation);

private:
    struct Running {
        std::int64_t DownloadedBytes = 0;
        Task<bool> Succeeds;
    };
    std::shared_ptr<const Running> Start(const ContentPackage& package, const std::string& trackingLocation);
    Task<bool> Run(Scope&, const ContentPackage& package, std::string trackingLocation, std::shared_ptr<Running> self);
    Task<bool> Fetch(Scope&, const ContentPackage& package, std::shared_ptr<Running> self);

    std::map<std::string, std::shared_ptr<const Running>> underWay;  // by label
    Scope life{"downloads"};                                         // last: its tasks use the rest
};
