// The runs that the server offers and the player's finished ones. The manager refreshes them on a timer. It changes a
// Tournament in place, so one that a screen holds stays current; boards and the list of results do not.
#pragma once

#include <memory>

#include "base/tasks/signal.h"
#include "services/social/core/errors.h"
#include "services/social/tournaments/tournament_records.h"

namespace social {

// A run that is announced or running.
class Tournament : public std::enable_shared_from_this<Tournament> {
public:
    explicit Tournament(TournamentData data) : Data(data) {}

    TournamentData Data;
    bool HasJoined = false;

    int TournamentId() const { return Data.TournamentId; }
    std::int64_t StartTime() const { return Data.StartDateUnix; }
    std::int64_t EndTime() const { return Data.EndDateUnix; }
    bool IsRunning() const { return Data.TournamentState == TournamentState::Running; }
    std::int64_t GetRemainingSeconds() const;  // until it starts or ends, by the server's clock

    void Join(Callback<std::vector<BoardPlayer>> onResponse, OnError onError, int segmentId = 0);
    void AddScore(int score, Callback<> onResponse, OnError onError) const;  // succeeds offline too
    void AddMatch(std::vector<ScoreUpdate> scoreUpdates, Callback<> onResponse, OnError onError) const;
    void ListMatches(Callback<std::vector<TournamentMatchItem>> onResponse, OnError onError) const;
    void GetBoard(Callback<std::vector<BoardPlayer>> onResponse) const;  // offline, the cached one
};

// A finished run of the player.
class TournamentResult {
public:
    explicit TournamentResult(TournamentData data) : Data(data) {}

    TournamentData Data;

    int TournamentId() const { return Data.TournamentId; }
    void GetBoard(Callback<std::vector<BoardPlayer>> onResponse) const;
    void Claim(Callback<> onResponse, OnError onError) const;
};

class TournamentManager {
public:
    using Tournaments = std::vector<std::shared_ptr<Tournament>>;
    using Results = std::vector<std::shared_ptr<TournamentResult>>;

    explicit TournamentManager(Scope& life);

    // Each call fetches, and then starts a refresh loop of its own.
    void Init(Callback<> onInitialized);
    bool IsInitialized() const { return isInitialized; }

    // Before the first fetch has ended, these log an error and give null.
    const Tournaments* GetTournaments() const;
    const Results* GetTournamentResults() const;
    std::shared_ptr<Tournament> GetTournamentById(int tournamentId) const;
    std::shared_ptr<TournamentResult> GetTournamentResultById(int tournamentId) const;  // of the latest run

    std::int64_t GetServerTime() const;  // estimated, in Unix seconds
    void IsOnline(Callback<bool> onResult);

    Signal<> OnTournamentsUpdated;
    Signal<> OnTournamentJoined;           // before the callback of Join
    Signal<int, int> OnTournamentClaimed;  // tournament id and schedule id; after the callback of Claim

    Scope& Life;

private:
    bool CheckInitialized() const;
    Task<> RunRefreshes();
    bool IsRunEndingSoon() const;
    void FetchTournamentData(bool isInitialFetch, Callback<> onComplete);
    void TakeChangedTournaments(const TournamentsResponse& all, bool isInitialFetch, Callback<> onComplete);
    bool HasChanged(const std::vector<TournamentData>& offered) const;
    void SetServerTime(std::int64_t time);
    void UpdateTournamentState(const std::vector<TournamentData>& offered);
    Tournaments ProcessJoinedTournaments(const std::vector<TournamentAndScheduleId>& ids);
    void RebuildResults(const std::vector<TournamentData>& finished);
    void SyncOfflineScores();
    void AbsorbJoin();
    void AbsorbClaim();

    Tournaments tournaments;
    Results results;
    std::int64_t serverTime = 0;
    double lastServerTimeUpdateTime = 0;
    float checkInterval = 0, endingSoonInterval = 0;  // seconds
    bool isInitialized = false;
};

}  // namespace social
