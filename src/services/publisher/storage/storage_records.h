// The records of the cloud storage and of collectibles, which are rewards that the live-ops server grants.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "base/records/raw_json.h"
#include "services/publisher/base_data.h"

// A snapshot of the save model. It is also the answer to a download.
struct Storage {
    int Version = 0;          // 0: nothing was ever saved
    std::string StorageData;  // the model as JSON
};
template <class F>
void Fields(F& f, Storage& r) {
    f("version", r.Version);
    f("storage_data", r.StorageData);
}
using StorageDownloadResponse = Storage;

struct StorageDownloadRequest : BaseData {
    std::string ClientId;
    int Version = 0;
};
template <class F>
void Fields(F& f, StorageDownloadRequest& r) {
    Fields(f, static_cast<BaseData&>(r));
    f("client_id", r.ClientId);
    f("version", r.Version);
}

struct StorageUploadRequest : BaseData, Storage {};
template <class F>
void Fields(F& f, StorageUploadRequest& r) {
    Fields(f, static_cast<BaseData&>(r));
    Fields(f, static_cast<Storage&>(r));
}

struct StorageSyncResponse {
    std::string Version;
};
template <class F>
void Fields(F& f, StorageSyncResponse& r) {
    f("version", r.Version);
}

// One edit of the save model.
struct KV {
    std::string Key;  // a path of field names: "Coins/Amount"
    RawJson Value;
    std::string Operation;  // "add" or "set"; an empty one adds to numbers and sets everything else
};
template <class F>
void Fields(F& f, KV& r) {
    f("key", r.Key);
    f("value", r.Value);
    f("operation", r.Operation);
}

struct Collectible {
    int Id = 0;
    std::string Message;
    std::vector<KV> Payload;
    std::string ButtonName;
};
template <class F>
void Fields(F& f, Collectible& r) {
    f("id", r.Id);
    f("message", r.Message);
    f("payload", r.Payload);
    f("button_name", r.ButtonName);
}
