// Keeps one save model on the device and on the publisher's server, and applies collectibles to it:
//
//     The<OrrivantStorageManager>().LoadStorage(model, true);  // any record with a field list
//
// From then on the model is saved periodically, when the game loses the focus, and by SaveStorage.
#pragma once

#include <deque>
#include <map>
#include <optional>
#include <vector>

#include "base/records/json.h"
#include "base/tasks/signal.h"
#include "base/tasks/task.h"
#include "services/publisher/storage/storage_records.h"

class OrrivantCore;

// A collectible as the game sees it.
struct CollectibleInfo {
    int Id = 0;
    std::string Message, ButtonName;
    std::map<std::string, RawJson> Payload;  // by the path of the edit
};

class OrrivantStorageManager {
public:
    explicit OrrivantStorageManager(OrrivantCore& core);  // before the core's Init

    // Fills the model from the stored snapshot. It works once per run, and the model must live as long as the game
    // runs. With `autoClaim` the collectibles are shown one after the other; without it the game claims them.
    template <class T>
    void LoadStorage(T& model, bool autoClaim) {
        LoadStorage(TypeOf<T>(), &model, WriteJson(T{}), autoClaim);
    }
    void SaveStorage();
    bool IsStorageLoaded() const { return model != nullptr; }
    const Storage& Snapshot() const { return loadedStorage; }

    int GetPendingCollectiblesCount() const { return static_cast<int>(collectiblesQueue.size()); }
    bool HasPendingCollectibles() const { return !collectiblesQueue.empty(); }
    std::vector<CollectibleInfo> GetPendingCollectibles() const;
    void ClaimNextCollectible();  // without a loaded model the collectible stays queued

    // The popup confirms by the platform callback "ReceiveCollectibleResponse".
    Signal<const Collectible&> OnCollectibleToShow;
    Signal<> OnCollectibleClaimed;  // by that popup

    Scope Life{"publisher storage"};

private:
    void LoadStorage(const Type& type, void* value, std::string defaults, bool autoClaim);
    void PopulateReference();
    void LoadLocalStorage();
    void SaveLocalStorage() const;
    Task<> PeriodicSaveRoutine(float intervalSeconds);

    Task<> RequestStorage();
    Task<> StorageDownload(float timeOut);
    Task<> GetCollectibles(float timeOut, const Task<>& download);
    void ScheduleStorageUpload(Storage snapshot);
    Task<> StorageUploadRoutine();

    void ShowNextCollectiblePopUp();
    void ReceiveCollectibleResponse(const std::string& message);
    bool ClaimOldest();
    Task<> NotifyClaimed(int id);
    void SaveUnconfirmedClaims() const;

    OrrivantCore& core;
    const Type* modelType = nullptr;
    void* model = nullptr;
    std::string defaultsJson;  // of a new model
    Storage loadedStorage;

    std::optional<Storage> pendingUploadSnapshot;
    Task<> upload;

    std::deque<Collectible> collectiblesQueue;
    std::vector<int> unconfirmedClaims;  // granted, but still listed by the server; kept across runs
    bool autoClaimEnabled = true;
};
