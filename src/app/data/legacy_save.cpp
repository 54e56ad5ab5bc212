/*
 * Takes over progress that earlier versions left in the store as packed texts. ImportLegacySave
 * decodes the copies under a common key prefix, lets Newest choose one by its time, and writes the
 * values of that save over the store's own. The decoded copies are deleted only after that.
 */
#include "app/data/legacy_save.h"

#include "base/core/log.h"
#include "base/records/json.h"
#include "engine/network/encoding.h"
#include "engine/store/store.h"

static const Logger logger{"LegacySave"};

namespace {

constexpr std::string_view ImportedKey = "MigrateFromPlayfabToLocal";
constexpr std::string_view CopyPrefix = "PlayFab.PlayerDataCache.";
constexpr std::string_view SaveTimeKey = "PlayFab.LastSaveTimeUTC";

using LegacySave = OrderedMap<std::string, std::string>;

// Decodes Base64 of compressed JSON.
std::optional<LegacySave> Decode(const std::string& text) {
    const std::optional<std::string> packed = FromBase64(text);
    const std::optional<std::string> json = packed ? FromGZip(*packed) : std::nullopt;
    LegacySave save;
    Problems problems;
    if (json && ReadJson(*json, save, problems)) return save;
    return {};
}

// Also reads 07/15/2022 10:20:30, the format of those versions.
bool ReadTime(std::string text, DateTime& time) {
    if (text.size() >= 10 && text[2] == '/' && text[5] == '/') {
        // Turns 07/15/2022 10:20:30 into 2022-07-15 10:20:30. The size check above keeps these
        // positions inside the text.
        text = fmt::format("{}-{}-{}{}", text.substr(6, 4), text.substr(0, 2), text.substr(3, 2), text.substr(10));
    }
    return FromText(text, time);
}

// A save without a usable time counts only where there is no other.
std::optional<LegacySave> Newest(std::vector<LegacySave> saves) {
    std::optional<LegacySave> newest;
    DateTime newestTime;
    for (LegacySave& save : saves) {
        DateTime time;
        const std::string* text = save.Find(std::string(SaveTimeKey));
        if (text && ReadTime(*text, time)) {
            // Of two saves with the same time, the one found first stays.
            if (time <= newestTime) continue;
            newestTime = time;
        } else {
            if (text) logger.Error("'{}' is no time of a save", *text);
            // A save without a time only fills an empty place. It leaves newestTime alone, so a
            // dated save can still replace it.
            if (newest) continue;
        }
        newest = std::move(save);
    }
    return newest;
}

}  // namespace

void ImportLegacySave(Store& store) {
    if (store.GetInt(ImportedKey) == 1) return;
    // Set before the search, so an installation without a readable save is not searched again at
    // the next start.
    store.SetInt(ImportedKey, 1);

    std::vector<std::string> copies;
    std::vector<LegacySave> saves;
    // The store is sorted by key, so the copies lie next to each other and the first other key
    // ends the search.
    for (auto entry = store.All().lower_bound(CopyPrefix); entry != store.All().end(); ++entry) {
        const std::string& key = entry->first;
        if (!key.starts_with(CopyPrefix)) break;
        if (std::optional<LegacySave> save = Decode(store.GetText(key))) {
            copies.push_back(key);
            saves.push_back(std::move(*save));
        } else {
            logger.Error("'{}' cannot be read and stays where it is", key);
        }
    }
    const std::optional<LegacySave> newest = Newest(std::move(saves));
    if (!newest) return;
    for (const auto& [key, value] : *newest) store.SetText(key, value);
    // Includes the older saves that were not chosen.
    for (const std::string& key : copies) store.Delete(key);
    logger.Info("progress of an earlier version was taken over: {} values", newest->size());
}
