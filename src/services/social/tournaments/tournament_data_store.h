// What the tournaments keep on the device: the last good answer of each read, and the scores that the server has not
// confirmed yet.
#pragma once

#include "services/social/tournaments/tournament_records.h"

namespace social {

struct OfflineScore {
    int Score = 0;
    std::int64_t Timestamp = 0;  // Unix seconds of the device's clock

    friend bool operator==(const OfflineScore&, const OfflineScore&) = default;
};
template <class F>
void Fields(F& f, OfflineScore& r) {
    f("Score", r.Score);
    f("Timestamp", r.Timestamp);
}

namespace TournamentDataStore {

// The keys of the cached answers, for Load and SaveStored.
constexpr std::string_view TournamentsKey = "TournamentResponseStoreKey";
constexpr std::string_view MyTournamentsKey = "MyTournamentsResponseKey";
constexpr std::string_view MyResultsKey = "MyTournamentResultsResponseKey";
std::string BoardKey(TournamentAndScheduleId run);

// Each change is flushed, so that a kill neither loses a score nor lets it be uploaded again.
void SaveOfflineScore(TournamentAndScheduleId run, int score);
std::vector<OfflineScore> GetOfflineScores(TournamentAndScheduleId run);  // oldest first
void DeleteOfflineScores(TournamentAndScheduleId run);
void DeleteUploadedScores(TournamentAndScheduleId run, const std::vector<OfflineScore>& uploaded);  // later ones stay
void CleanupAllOfflineScores();

// The runs of the index, which may list some without scores. Malformed keys are removed.
std::vector<TournamentAndScheduleId> GetAllOfflineScoreTournaments();

}  // namespace TournamentDataStore
}  // namespace social
