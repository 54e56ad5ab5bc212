/*
 * Starts the downloads and the sound reading of start-up, then waits until the critical groups
 * have arrived. A failed round shows the no-internet popup and starts another.
 */
#include "ui/downloads/prewarm.h"

#include "app/config/config.h"
#include "app/downloads/cdn_service.h"
#include "engine/device/device.h"
#include "engine/sound/audio.h"
#include "ui/system_popups/system_popups.h"

namespace {

std::vector<Task<bool>> Start(const std::vector<AssetRef<PreWarmDownloadGroup>>& packages,
                              const char* trackingLocation) {
    std::vector<Task<bool>> downloads;
    if (The<Device>().Network == NetworkKind::Carrier) return downloads;  // mobile data may cost the player money
    CdnService& cdn = The<CdnService>();
    for (const AssetRef<PreWarmDownloadGroup>& package : packages) {
        // Skipping what is already there lets a retry fetch just the groups still missing.
        if (!cdn.IsDownloaded(*package)) downloads.push_back(cdn.DownloadInBackground(*package, trackingLocation));
    }
    return downloads;
}

Task<> ReadOneInEachFrame(Scope&, std::vector<AssetRef<AudioClip>> sounds) {
    for (const AssetRef<AudioClip>& sound : sounds) {
        co_await NextFrame();
        The<Audio>().Find(sound.Key);
    }
}

Task<bool> AllSucceed(Scope&, std::vector<Task<bool>> downloads) {
    bool succeed = true;
    // The await stands on the left of &&, so each download is awaited even after a failure; the
    // other way round, the first false would skip the rest.
    for (const Task<bool>& download : downloads) succeed = co_await download && succeed;
    co_return succeed;
}

}  // namespace

Task<> Prewarm(Loading& loading) {
    const PreWarmConfig& config = Config<PreWarmConfig>();
    Start(config.NonCriticalGroups, "");
    ReadOneInEachFrame(loading.Life, config.Sounds).Forget();
    // On mobile data Start returns no tasks, so AllSucceed yields true at once and the start-up
    // goes on without the groups.
    while (!co_await AllSucceed(loading.Life, Start(config.CriticalGroups, "PreWarmService_Critical"))) {
        co_await ShowNoInternetPopup(loading.Life);
    }
}
