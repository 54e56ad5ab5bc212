/*
 * Keeps the game's model as a versioned JSON snapshot in the local store and exchanges it with the
 * server, where the higher version wins. The constructor reads the local snapshot, RequestStorage
 * fetches the server's and the collectibles, and LoadStorage fills the model from `loadedStorage`,
 * before or after the server has answered. A save turns the model back into that snapshot and
 * raises the version if the text changed. Claimed collectibles edit the model directly, and their
 * ids stay in `unconfirmedClaims` until the server confirms them or no longer lists them.
 */
#include "services/publisher/storage/storage_manager.h"

#include <algorithm>
#include <limits>
#include <nlohmann/json.hpp>

#include "engine/store/store.h"
#include "services/publisher/orrivant.h"
#include "services/publisher/orrivant_core.h"
#include "services/publisher/orrivant_log.h"
#include "services/publisher/storage/model_edit.h"

namespace {

constexpr std::string_view Filter = "ORRIVANT-StorageManager", CollectibleFilter = "ORRIVANT-CollectibleOps";
constexpr std::string_view StorageKey = "ORRIVANT_STORAGE_LOCAL", VersionKey = "STORAGE_VERSION";
constexpr std::string_view UnconfirmedClaimsKey = "ORRIVANT_UNCONFIRMED_CLAIMS";
constexpr std::string_view NoData = "Response data is null";

// The parse is told not to throw. Broken text gives a discarded value, which is no object, so it
// is refused just as `[1]` is.
bool HoldsModel(const Storage& storage) {
    return storage.Version >= 1 && nlohmann::json::parse(storage.StorageData, nullptr, false).is_object();
}

}  // namespace

OrrivantStorageManager::OrrivantStorageManager(OrrivantCore& core) : core(core) {
    // Read before the core is given RequestStorage, because the download sends this version and
    // compares the answer with it.
    LoadLocalStorage();
    Problems ignored;
    ReadJson(The<Store>().GetText(UnconfirmedClaimsKey, "[]"), unconfirmedClaims, ignored);
    core.RequestStorage = [this] { return RequestStorage(); };
    core.OnFocusLost.Connect(Life, [this] {
        if (IsStorageLoaded()) SaveStorage();
    });
    The<OrrivantAndroid>().Callback("ReceiveCollectibleResponse").Connect(Life, [this](const std::string& message) {
        ReceiveCollectibleResponse(message);
    });
}

// --- The model

// A damaged snapshot counts as absent, so that the server's copy replaces it.
void OrrivantStorageManager::LoadLocalStorage() {
    loadedStorage = {.Version = The<Store>().GetInt(VersionKey), .StorageData = The<Store>().GetText(StorageKey)};
    if (!HoldsModel(loadedStorage)) loadedStorage = {};
}

void OrrivantStorageManager::SaveLocalStorage() const {
    Store& store = The<Store>();
    // Text and version are both set before the one Save, because a version beside another text
    // would mislead the comparison with the server.
    store.SetText(StorageKey, loadedStorage.StorageData);
    store.SetInt(VersionKey, loadedStorage.Version);
    store.Save();
}

void OrrivantStorageManager::LoadStorage(const Type& type, void* value, std::string defaults, bool autoClaim) {
    OrrivantLog::Log("STORAGE", "Loading storage data");
    if (IsStorageLoaded()) return OrrivantLog::LogError(Filter, "Storage is already loaded!");
    modelType = &type;
    model = value;
    defaultsJson = std::move(defaults);
    if (loadedStorage.Version >= 1) {
        PopulateReference();
    } else {
        OrrivantLog::Log(Filter, "No valid storage data available to initialize the model.");
    }
    // Set before the next call, which reads it. Collectibles that arrived before the model was
    // loaded are shown from there.
    autoClaimEnabled = autoClaim;
    ShowNextCollectiblePopUp();
    PeriodicSaveRoutine(The<RemoteValues>().Get("storage_save_interval_seconds", 30.0f)).Forget();
}

// A stored member replaces the model's. The reader would merge into a nested record, so that is reset first.
void OrrivantStorageManager::PopulateReference() {
    // This parse throws on bad text, so a snapshot must have passed HoldsModel or come from
    // WriteJson before it gets here.
    const nlohmann::json stored = nlohmann::json::parse(loadedStorage.StorageData);
    const nlohmann::json defaults = nlohmann::json::parse(defaultsJson);
    Problems problems;
    for (const Field& field : modelType->Fields) {
        const std::string name(field.Name);
        if (!stored.contains(name) || !defaults.contains(name)) continue;
        // If the sample model's stored Stats is {"Mana":8}, Health first goes back to its default
        // of 100, whatever the model held, and the read below then sets Mana to 8.
        ReadJson(defaults[name].dump(), field.ValueType(), field.In(model), problems);
    }
    if (!ReadJson(loadedStorage.StorageData, *modelType, model, problems)) {
        OrrivantLog::LogError(Filter, problems.Text());
    }
}

void OrrivantStorageManager::SaveStorage() {
    OrrivantLog::Log("STORAGE", "Saving storage data");
    if (!IsStorageLoaded()) return OrrivantLog::LogError(Filter, "Storage not loaded yet!");
    std::string json = WriteJson(*modelType, model);
    // The texts are compared, so a server copy with the same values but other spacing counts as a
    // change and gets the next version.
    if (json == loadedStorage.StorageData) return OrrivantLog::Log(Filter, "No changes to save!");

    loadedStorage.StorageData = std::move(json);
    // At the largest int the version stays as it is. An overflow could make it negative, and
    // HoldsModel refuses versions below 1.
    if (loadedStorage.Version < std::numeric_limits<int>::max()) ++loadedStorage.Version;
    SaveLocalStorage();
    if (core.IsOnline() && core.GetOpenResponse().InternalConfig.StorageRemoteEnabled) {
        ScheduleStorageUpload(loadedStorage);
    }
}

Task<> OrrivantStorageManager::PeriodicSaveRoutine(float intervalSeconds) {
    while (true) {
        co_await Seconds(intervalSeconds);
        co_await NextFrame();  // an interval of 0 must not hold the frame
        SaveStorage();
    }
}

// --- The server

Task<> OrrivantStorageManager::RequestStorage() {
    if (!core.GetOpenResponse().InternalConfig.StorageRemoteEnabled) co_return;
    // At least a second: 0 would mean no time-out, and the start waits for both requests.
    const auto timeOut = static_cast<float>(std::max(The<RemoteValues>().Get("storage_timeout", 10), 1));
    // Started but not yet awaited, so that both requests run at the same time. The task lives in
    // this frame, which outlasts the reference that GetCollectibles holds.
    const Task<> download = StorageDownload(timeOut);
    if (core.HasHost(Endpoint::Collectibles)) co_await GetCollectibles(timeOut, download);
    co_await download;
}

Task<> OrrivantStorageManager::StorageDownload(float timeOut) {
    StorageDownloadRequest request;
    request.ClientId = core.UserId();
    request.Version = loadedStorage.Version;
    const auto response = co_await core.Post<StorageDownloadResponse>(Life, Endpoint::StorageDownload,
                                                                      std::move(request), {.TimeOut = timeOut});
    const auto fail = [](const std::string& error) {
        OrrivantLog::LogError(Filter, "Failed to download storage due to: " + error);
    };
    if (response.IsError()) {
        OrrivantLog::LogError("ORRIVANT-StorageOps", response.ErrorMessage);
        co_return fail(response.ErrorMessage);
    }
    OrrivantLog::Log("ORRIVANT-StorageOps", response.Text);
    if (!response.Data) OrrivantLog::LogError("ORRIVANT-StorageOps", NoData);

    const Storage remote = response.Data.value_or(Storage{});
    if (remote.Version == loadedStorage.Version) co_return OrrivantLog::Log(Filter, "Storage in sync.");
    // With 5 here and 3 on the server the device keeps its copy. With 3 here and 5 there the
    // server's copy replaces it below.
    if (remote.Version < loadedStorage.Version) co_return OrrivantLog::Log(Filter, "Storage is out of sync.");
    if (!HoldsModel(remote)) co_return fail("the data is no JSON object");

    Orrivant::Event("storage_restored", -1, Params().CustomString(WriteJson(remote)));
    loadedStorage = remote;
    SaveLocalStorage();
    // The start does not wait for a slow server. The next save must not replace the newer progress with the older.
    if (IsStorageLoaded()) PopulateReference();
}

Task<> OrrivantStorageManager::GetCollectibles(float timeOut, const Task<>& download) {
    const auto response =
        co_await core.Post<std::vector<Collectible>>(Life, Endpoint::Collectibles, BaseData{}, {.TimeOut = timeOut});
    // Data is absent after an error and after a null answer. Returning here leaves
    // `unconfirmedClaims` untouched, so those claims can be reported later.
    if (!response.Data) {
        OrrivantLog::LogError(CollectibleFilter, response.IsError() ? std::string_view(response.ErrorMessage) : NoData);
        const std::string error = response.IsError() ? response.ErrorMessage : "null";
        co_return OrrivantLog::LogError(Filter, "Failed to get collectibles due to: " + error);
    }
    OrrivantLog::Log(CollectibleFilter, response.Text);
    // A newer model may still come. It would replace one into which a collectible has been claimed.
    co_await Until([&] { return !download.IsRunning(); });
    // The list is built anew from what the server still lists. With claims 4 and 7 and an answer
    // of 7 and 9, 4 is dropped, 7 is reported again without a second reward, and 9 is queued.
    const std::vector<int> claimed = std::exchange(unconfirmedClaims, {});
    for (const Collectible& collectible : *response.Data) {
        if (std::ranges::count(claimed, collectible.Id) > 0) {
            // The id goes back into the list before the report, because NotifyClaimed erases it
            // there on success.
            unconfirmedClaims.push_back(collectible.Id);
            NotifyClaimed(collectible.Id).Forget();
        } else {
            collectiblesQueue.push_back(collectible);
        }
    }
    SaveUnconfirmedClaims();
}

// One upload runs at a time. Of the snapshots that are saved meanwhile, only the newest follows it.
void OrrivantStorageManager::ScheduleStorageUpload(Storage snapshot) {
    pendingUploadSnapshot = std::move(snapshot);
    if (!upload.IsRunning()) upload = StorageUploadRoutine();
}

// A failed upload is not repeated, because the next snapshot contains its changes.
Task<> OrrivantStorageManager::StorageUploadRoutine() {
    while (pendingUploadSnapshot) {
        // The slot is emptied before the wait, so that a snapshot saved during the upload fills it
        // again and gets another round. If 5, 6 and 7 are saved while 4 is under way, 7 is the one
        // that follows.
        StorageUploadRequest request{{}, *std::exchange(pendingUploadSnapshot, std::nullopt)};
        const auto response = co_await core.Post<StorageSyncResponse>(Life, Endpoint::StorageSync, std::move(request));
        if (response.IsError()) {
            OrrivantLog::LogError("StorageOps", response.ErrorMessage);
        } else {
            OrrivantLog::Log("StorageOps", response.Text);
        }
    }
}

// --- Collectibles

std::vector<CollectibleInfo> OrrivantStorageManager::GetPendingCollectibles() const {
    std::vector<CollectibleInfo> infos;
    for (const Collectible& collectible : collectiblesQueue) {
        infos.push_back({.Id = collectible.Id, .Message = collectible.Message, .ButtonName = collectible.ButtonName});
        // Of two edits with the same path the later value is shown, while a claim applies both in
        // order.
        for (const KV& edit : collectible.Payload) infos.back().Payload[edit.Key] = edit.Value;
    }
    return infos;
}

void OrrivantStorageManager::ShowNextCollectiblePopUp() {
    if (collectiblesQueue.empty()) return OrrivantLog::Log(Filter, "No more collectibles to show.");
    if (!autoClaimEnabled) return OrrivantLog::Log(Filter, "AutoClaim disabled. Collectibles queued for manual claim.");
    // The collectible stays at the front until it is claimed, because the popup's answer is taken
    // to mean the front one.
    OnCollectibleToShow.Raise(collectiblesQueue.front());
}

void OrrivantStorageManager::ReceiveCollectibleResponse(const std::string& message) {
    if (collectiblesQueue.empty()) {
        return OrrivantLog::LogError(Filter, "No collectible in queue but ReceiveCollectibleResponse was called.");
    }
    // On success this has already moved on to the next popup, so OnCollectibleToShow for the next
    // collectible is raised before OnCollectibleClaimed for this one.
    if (!ClaimOldest()) return;
    Orrivant::Event("collectible_claimed", -1, Params().CustomString(message));
    OnCollectibleClaimed.Raise();
}

void OrrivantStorageManager::ClaimNextCollectible() {
    if (collectiblesQueue.empty()) return OrrivantLog::Log(Filter, "No collectibles available to claim.");
    ClaimOldest();
}

// The model is saved before the claim is reported, so that a game that is killed in between loses no reward, and gets
// none twice. The claim is reported also if one of its edits was skipped.
bool OrrivantStorageManager::ClaimOldest() {
    if (!IsStorageLoaded()) {
        OrrivantLog::LogError(Filter, "Storage not loaded yet!");
        return false;
    }
    const Collectible collectible = std::move(collectiblesQueue.front());
    collectiblesQueue.pop_front();
    for (const KV& edit : collectible.Payload) {
        const std::string error = ApplyEdit(*modelType, model, edit);
        if (!error.empty()) OrrivantLog::LogError(Filter, error);
    }
    unconfirmedClaims.push_back(collectible.Id);
    // Set before SaveStorage, so that the Save for the changed model covers the id too.
    SaveUnconfirmedClaims();
    SaveStorage();
    NotifyClaimed(collectible.Id).Forget();
    ShowNextCollectiblePopUp();
    return true;
}

Task<> OrrivantStorageManager::NotifyClaimed(int id) {
    // For id 7 the path ends in /7/claim. There is no time-out, as no caller waits for this
    // report.
    PostOptions options{.TimeOut = 0.0f, .PathSuffix = fmt::format("/{}/claim", id)};
    const auto response = co_await core.Post<RawJson>(Life, Endpoint::Collectibles, BaseData{}, std::move(options));
    // After an error the id stays in the list, and a later GetCollectibles reports it again if the
    // server still lists it.
    if (response.IsError()) co_return OrrivantLog::LogError(CollectibleFilter, response.ErrorMessage);
    OrrivantLog::Log(CollectibleFilter, response.Text);
    std::erase(unconfirmedClaims, id);
    SaveUnconfirmedClaims();
}

void OrrivantStorageManager::SaveUnconfirmedClaims() const {
    The<Store>().SetText(UnconfirmedClaimsKey, WriteJson(unconfirmedClaims));
}
