/*
 * Stores the unconfirmed scores of each run as one JSON list under the run's own key, and keeps an
 * index of those keys so that the runs can be found again. Every access to a run's scores builds
 * its key through GetOfflineScoresKey, which also enters it in the index. Removal goes through
 * DeleteKey, which takes away the list and the index entry together.
 */
#include "services/social/tournaments/tournament_data_store.h"

#include <algorithm>

#include "engine/store/store.h"
#include "services/publisher/device_facts.h"
#include "services/publisher/orrivant_log.h"
#include "services/social/core/rest.h"

namespace social::TournamentDataStore {
namespace {

constexpr std::string_view Tag = "TOURNAMENT";
// The index key does not begin with the prefix, so DeleteKey cannot delete the index itself.
constexpr std::string_view KeyPrefix = "OfflineScores_Tournament_", IndexKey = "OfflineScores_KeyIndex";

using Keys = std::vector<std::string>;

Keys GetAllKeysFromIndex() { return Load<Keys>(IndexKey).value_or(Keys{}); }

void SaveAndFlush(std::string_view key, const std::string& json) {
    SaveStored(key, json);
    The<Store>().Save();
}

// Also registers the key in the index.
std::string GetOfflineScoresKey(TournamentAndScheduleId run) {
    std::string key = fmt::format("{0}{1}_{2}", KeyPrefix, run.TournamentId, run.ScheduleId);
    // The index is written before any scores are. A kill in between leaves an entry without
    // scores, not scores that no entry leads to.
    if (Keys keys = GetAllKeysFromIndex(); std::ranges::count(keys, key) == 0) {
        keys.push_back(key);
        SaveAndFlush(IndexKey, WriteJson(keys));
    }
    return key;
}

void DeleteKey(const std::string& key) {
    // A damaged index must not delete the player's other data.
    if (key.starts_with(KeyPrefix)) The<Store>().Delete(key);
    Keys keys = GetAllKeysFromIndex();
    std::erase(keys, key);
    SaveAndFlush(IndexKey, WriteJson(keys));
}

std::optional<TournamentAndScheduleId> ParseTournamentKey(const std::string& key) {
    // "OfflineScores_Tournament_12_3" leaves "12_3", which gives tournament 12 and schedule 3.
    const std::string ids = ReplaceAll(key, KeyPrefix, "");
    const std::vector<std::string_view> parts = Split(ids, '_');
    if (parts.size() != 2) return {};
    TournamentAndScheduleId run;
    if (FromText(parts[0], run.TournamentId) && FromText(parts[1], run.ScheduleId)) return run;
    OrrivantLog::LogError(Tag, "Failed to parse tournament key: " + key + " + " + "an id is no integer");
    return {};
}

}  // namespace

std::string BoardKey(TournamentAndScheduleId run) {
    // Both ids are in the key, so the next schedule of a tournament does not overwrite the board
    // of the last.
    return fmt::format("TournamentBoardResponseKey-{}-{}", run.TournamentId, run.ScheduleId);
}

void SaveOfflineScore(TournamentAndScheduleId run, int score) {
    std::vector<OfflineScore> scores = GetOfflineScores(run);
    // From milliseconds to whole seconds: 5999 becomes 5.
    scores.push_back({.Score = score, .Timestamp = Timestamp() / 1000});
    SaveAndFlush(GetOfflineScoresKey(run), WriteJson(scores));
}

std::vector<OfflineScore> GetOfflineScores(TournamentAndScheduleId run) {
    return Load<std::vector<OfflineScore>>(GetOfflineScoresKey(run)).value_or(std::vector<OfflineScore>{});
}

void DeleteOfflineScores(TournamentAndScheduleId run) { DeleteKey(GetOfflineScoresKey(run)); }

void DeleteUploadedScores(TournamentAndScheduleId run, const std::vector<OfflineScore>& uploaded) {
    std::vector<OfflineScore> scores = GetOfflineScores(run);
    // Removes only the leading entries that equal the uploaded ones in score and time. With 5, 7,
    // 9 stored and 5, 7 uploaded, 9 stays. If the first entries already differ, nothing is
    // removed.
    scores.erase(scores.begin(), std::ranges::mismatch(scores, uploaded).in1);
    if (scores.empty()) return DeleteOfflineScores(run);
    SaveAndFlush(GetOfflineScoresKey(run), WriteJson(scores));
}

void CleanupAllOfflineScores() {
    for (const std::string& key : GetAllKeysFromIndex()) {
        if (key.starts_with(KeyPrefix)) DeleteKey(key);
    }
    OrrivantLog::Log(Tag, "Cleaned up all offline tournament scores");
}

std::vector<TournamentAndScheduleId> GetAllOfflineScoreTournaments() {
    std::vector<TournamentAndScheduleId> runs;
    // The loop runs over its own copy of the index, so DeleteKey may rewrite the stored one
    // meanwhile.
    for (const std::string& key : GetAllKeysFromIndex()) {
        if (const std::optional<TournamentAndScheduleId> run = ParseTournamentKey(key)) {
            runs.push_back(*run);
        } else {
            DeleteKey(key);
        }
    }
    return runs;
}

}  // namespace social::TournamentDataStore
