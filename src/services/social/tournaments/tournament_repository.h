// The requests about tournaments. Each calls exactly one of its callbacks.
#pragma once

#include "services/social/core/errors.h"
#include "services/social/tournaments/tournament_records.h"

namespace social {

class TournamentRepository {
public:
    using Run = TournamentAndScheduleId;

    // These never fail: the last good answer, or an empty record, stands in. Its server time is then the device's.
    void GetTournaments(Callback<TournamentsResponse> onResponse);
    void GetMyTournaments(Callback<MyTournamentsResponse> onResponse);
    void GetMyTournamentResults(Callback<MyTournamentResultsResponse> onResponse);
    void GetBoard(Run run, Callback<std::vector<BoardPlayer>> onResponse);

    // The board is empty if the answer had none.
    void JoinTournament(Run run, int segmentId, Callback<std::vector<BoardPlayer>> onResponse, OnError onError);
    void ClaimTournament(Run run, Callback<> onResponse, OnError onError);
    void AddMatch(Run run, std::vector<ScoreUpdate> updates, Callback<> onSuccess, OnError onError);
    void ListMatches(Run run, Callback<std::vector<TournamentMatchItem>> onResponse, OnError onError);
    void GetTournamentStates(std::vector<Run> runs, Callback<std::vector<StateInfo>> onResponse, OnError onError);
    void RefreshTournament(Run run, Callback<> onSuccess, OnError onError);  // the server brings the run up to date
    void GetTournamentInitialConfig(Callback<TournamentInitResponse> onResponse, OnError onError);

    // A score that the server does not confirm is kept for later and counts as accepted. The only error is the run's
    // end.
    void AddScore(Run run, int score, Callback<int> onSuccess, OnError onError);
    void SyncOfflineScores(Run run);  // uploads the kept scores, unless that is under way

private:
    std::vector<Run> uploadingRuns;
};

}  // namespace social
