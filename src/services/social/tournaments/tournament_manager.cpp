/*
 * Keeps the offered runs and the player's results in step with the server, and passes the player's
 * actions on to the repository. A refresh reads the list of runs first, and asks for the joined
 * runs and the results only if that list differs from the known one. A successful join or claim
 * raises a signal of the manager, which then reads again just the part that it affects. Init has
 * to come before the getters are used, since they give null until its fetch has ended. Scores kept
 * offline are uploaded or dropped after each answer to the list of runs.
 */
#include "services/social/tournaments/tournament_manager.h"

#include <algorithm>

#include "app/config/remote_values.h"
#include "services/publisher/orrivant_log.h"
#include "services/social/core/rest.h"
#include "services/social/core/social.h"
#include "services/social/tournaments/tournament_data_store.h"
#include "services/social/tournaments/tournament_repository.h"

namespace social {
namespace {

TournamentRepository& Repository() { return The<TournamentRepository>(); }

// Keeps a server's time in a range in which sums and differences cannot overflow.
std::int64_t Plausible(std::int64_t seconds) { return std::clamp<std::int64_t>(seconds, 0, std::int64_t{1} << 60); }

// Goes by the tournament's id alone, so a new schedule of a known tournament finds the existing
// object.
std::shared_ptr<Tournament> FindById(const TournamentManager::Tournaments& tournaments, int id) {
    const auto found = std::ranges::find(tournaments, id, &Tournament::TournamentId);
    return found == tournaments.end() ? nullptr : *found;
}

bool IsOffered(const std::vector<TournamentData>& offered, int id) {
    return std::ranges::count(offered, id, &TournamentData::TournamentId) > 0;
}

// So that the player's own row shows the score before the server's board does.
void AddToCachedBoard(TournamentAndScheduleId run, std::vector<BoardPlayer> board, int score) {
    // The board is a copy, changed here and then stored whole. If the player has no row on it, the
    // cache stays as it was.
    const std::string socialId = The<Social>().GetPlayer().SocialId;
    for (BoardPlayer& entry : board) {
        if (entry.SocialId != socialId) continue;
        entry.AddToScore(score);
        SaveStored(TournamentDataStore::BoardKey(run), WriteJson(TournamentBoardResponse{board}));
    }
}

}  // namespace

// --- Runs

std::int64_t Tournament::GetRemainingSeconds() const {
    // A pending run counts down to its start and a running one to its end; other states give 0.
    // With an end at 1000 and a server time of 940 this gives 60, and from 1000 on it gives 0.
    if (!IsRunning() && Data.TournamentState != TournamentState::Pending) return 0;
    return std::max<std::int64_t>(
        Plausible(IsRunning() ? EndTime() : StartTime()) - The<TournamentManager>().GetServerTime(), 0);
}

void Tournament::Join(Callback<std::vector<BoardPlayer>> onResponse, OnError onError, int segmentId) {
    // Goes by the state from the last refresh, not by the clock.
    if (!IsRunning()) return Notify(onError, "Tournament is not in a running state.");
    // Holding the run itself keeps it alive until the answer comes, even if a refresh has dropped
    // it from the list by then. This requires that a shared_ptr owns the Tournament. The mark is
    // set before the signal, so listeners already see the run as joined.
    const auto joined = [self = shared_from_this(), onResponse](const std::vector<BoardPlayer>& board) {
        self->HasJoined = true;
        The<TournamentManager>().OnTournamentJoined.Raise();
        Notify(onResponse, board);
    };
    Repository().JoinTournament(RunOf(Data), segmentId, joined, std::move(onError));
}

void Tournament::AddScore(int score, Callback<> onResponse, OnError onError) const {
    const TournamentAndScheduleId run = RunOf(Data);
    if (!HasJoined || !IsRunning()) {
        // HasJoined may be false only because the list of joined runs could not be read, so that alone deletes nothing.
        if (!IsRunning()) TournamentDataStore::DeleteOfflineScores(run);
        return Notify(onError, "Cannot add score to this tournament.");
    }
    // Captures the run's ids by value, because a refresh may put another schedule into Data before
    // the answer arrives. The caller hears of the success only after the board has been read and
    // the cached copy raised.
    const auto accepted = [=](int added) {
        Repository().GetBoard(run, [=](const std::vector<BoardPlayer>& board) {
            AddToCachedBoard(run, board, added);
            Notify(onResponse);
        });
    };
    Repository().AddScore(run, score, accepted, std::move(onError));
}

void Tournament::AddMatch(std::vector<ScoreUpdate> scoreUpdates, Callback<> onResponse, OnError onError) const {
    // Unlike AddScore, a refusal here leaves the stored offline scores alone.
    if (!HasJoined || !IsRunning()) return Notify(onError, "Cannot add match to this tournament.");
    Repository().AddMatch(RunOf(Data), std::move(scoreUpdates), std::move(onResponse), std::move(onError));
}

void Tournament::ListMatches(Callback<std::vector<TournamentMatchItem>> onResponse, OnError onError) const {
    Repository().ListMatches(RunOf(Data), std::move(onResponse), std::move(onError));
}

void Tournament::GetBoard(Callback<std::vector<BoardPlayer>> onResponse) const {
    Repository().GetBoard(RunOf(Data), std::move(onResponse));
}

void TournamentResult::GetBoard(Callback<std::vector<BoardPlayer>> onResponse) const {
    Repository().GetBoard(RunOf(Data), std::move(onResponse));
}

void TournamentResult::Claim(Callback<> onResponse, OnError onError) const {
    if (Data.TournamentState != TournamentState::Completed) return Notify(onError, "Tournament is not completed.");
    // Copies the ids, so the callback needs nothing of this object, which may be gone from the
    // results by then.
    const auto claimed = [run = RunOf(Data), onResponse] {
        Notify(onResponse);
        The<TournamentManager>().OnTournamentClaimed.Raise(run.TournamentId, run.ScheduleId);
    };
    Repository().ClaimTournament(RunOf(Data), claimed, std::move(onError));
}

// --- The manager

TournamentManager::TournamentManager(Scope& life) : Life(life) {
    // Tournament and TournamentResult raise these signals without knowing what has to be read
    // again; that is decided here. The connections are tied to Life.
    OnTournamentJoined.Connect(Life, [this] { AbsorbJoin(); });
    OnTournamentClaimed.Connect(Life, [this](int, int) { AbsorbClaim(); });
}

void TournamentManager::Init(Callback<> onInitialized) {
    // Not in the constructor, which runs before the remote values have come.
    if (!isInitialized) {
        // Read until the first fetch has ended; a later Init keeps the intervals. The defaults are
        // 30 and 5 seconds.
        checkInterval = The<RemoteValues>().Get("tournament_update_interval", 30.0f);
        endingSoonInterval = The<RemoteValues>().Get("tournament_ending_soon_update_interval", 5.0f);
    }
    FetchTournamentData(true, [=, this] {
        // Set before the callback, so that the callback can already use the getters.
        isInitialized = true;
        Notify(onInitialized);
        RunRefreshes().Forget();
    });
}

bool TournamentManager::CheckInitialized() const {
    if (!isInitialized) OrrivantLog::LogError("SocialTournament", "TournamentManager is not initialized.");
    return isInitialized;
}

const TournamentManager::Tournaments* TournamentManager::GetTournaments() const {
    // The pointer leads to the live list. A refresh replaces its contents, so iterators and
    // references into it must not be kept across one; a copied shared_ptr may be.
    return CheckInitialized() ? &tournaments : nullptr;
}
const TournamentManager::Results* TournamentManager::GetTournamentResults() const {
    return CheckInitialized() ? &results : nullptr;
}

std::shared_ptr<Tournament> TournamentManager::GetTournamentById(int tournamentId) const {
    return CheckInitialized() ? FindById(tournaments, tournamentId) : nullptr;
}

std::shared_ptr<TournamentResult> TournamentManager::GetTournamentResultById(int tournamentId) const {
    if (!CheckInitialized()) return nullptr;
    std::shared_ptr<TournamentResult> latest;
    for (const auto& result : results) {
        // A tournament can have several finished runs. Of schedules 3 and 5 the result of 5 is
        // returned, whatever their order in the list.
        if (result->TournamentId() == tournamentId && (!latest || result->Data.ScheduleId > latest->Data.ScheduleId))
            latest = result;
    }
    return latest;
}

std::int64_t TournamentManager::GetServerTime() const {
    // Adds the time since the last answer, without its fraction: 1000 received at clock 20.0 gives
    // 1007 at 27.9. The unscaled clock keeps a change of the game's speed out of the estimate.
    return serverTime + static_cast<std::int64_t>(The<Clock>().UnscaledTime() - lastServerTimeUpdateTime);
}

void TournamentManager::SetServerTime(std::int64_t time) {
    // The time and the moment of its arrival belong together. Changing one without the other would
    // shift every later estimate.
    serverTime = Plausible(time);
    lastServerTimeUpdateTime = The<Clock>().UnscaledTime();
}

void TournamentManager::IsOnline(Callback<bool> onResult) {
    CheckHealth(Life, "TOURNAMENT", {"tournament_health_check_timeout", 5}, std::move(onResult)).Forget();
}

Task<> TournamentManager::RunRefreshes() {
    constexpr float ShortestWait = 0.001f;  // a wait of 0 would not end the frame
    while (true) {
        // The fetch is started but not awaited, so the wait runs from the request and not from its
        // answer.
        FetchTournamentData(false, {});
        co_await Seconds(std::max(ShortestWait, IsRunEndingSoon() ? endingSoonInterval : checkInterval), Time::Real);
    }
}

bool TournamentManager::IsRunEndingSoon() const {
    return std::ranges::any_of(tournaments, [this](const auto& tournament) {
        // Counts from the time in the last answer, not from the running estimate. With a check
        // interval of 30, a run with 20 seconds left calls for the shorter wait; one with 31 left
        // does not yet, and one with 0 left no longer does.
        const auto left = static_cast<float>(Plausible(tournament->EndTime()) - serverTime);
        return left >= 1 && left <= checkInterval;
    });
}

void TournamentManager::FetchTournamentData(bool isInitialFetch, Callback<> onComplete) {
    Repository().GetTournaments([=, this](const TournamentsResponse& all) {
        // An unchanged list costs one request, corrects the clock and raises no update.
        if (HasChanged(all.Tournaments)) {
            TakeChangedTournaments(all, isInitialFetch, onComplete);
        } else {
            SetServerTime(all.ServerTime);
            Notify(onComplete);
        }
        // Does not wait for the further reads that a changed list starts. It can do without them
        // because it goes by the cached list and not by the manager's own.
        SyncOfflineScores();
    });
}

void TournamentManager::TakeChangedTournaments(const TournamentsResponse& all, bool isInitialFetch,
                                               Callback<> onComplete) {
    // The captures copy the whole answer, so it is still there when the later reads come back.
    // Nothing of the manager changes until both have, and then everything changes in one go, so no
    // listener meets new runs with old results.
    Repository().GetMyTournaments([=, this](const MyTournamentsResponse& mine) {
        Repository().GetMyTournamentResults([=, this](const MyTournamentResultsResponse& finished) {
            // Has to come before the joined runs are marked: the marks are set on the merged list
            // and compare the new schedule ids.
            UpdateTournamentState(all.Tournaments);
            SetServerTime(all.ServerTime);
            for (const auto& joined : ProcessJoinedTournaments(mine.MyTournamentIds))
                joined->GetBoard({});  // fills the cache
            RebuildResults(finished.MyTournamentResults);
            // The first fetch reports through the callback of Init instead.
            if (!isInitialFetch) OnTournamentsUpdated.Raise();
            Notify(onComplete);
        });
    });
}

bool TournamentManager::HasChanged(const std::vector<TournamentData>& offered) const {
    // Looks in both directions. With 1 and 2 known and 2 and 3 offered, 1 is gone and 3 is new,
    // and either is enough. A known run also counts as news if its data differs.
    const auto isGone = [&](const auto& known) { return !IsOffered(offered, known->TournamentId()); };
    const auto isNews = [this](const TournamentData& data) {
        const std::shared_ptr<Tournament> known = FindById(tournaments, data.TournamentId);
        return !known || known->Data != data;
    };
    return std::ranges::any_of(tournaments, isGone) || std::ranges::any_of(offered, isNews);
}

void TournamentManager::UpdateTournamentState(const std::vector<TournamentData>& offered) {
    for (const auto& known : tournaments) {
        // The run is about to leave the list and will get no more updates, so a screen that still
        // holds it must see that it is over.
        if (!IsOffered(offered, known->TournamentId())) known->Data.TournamentState = TournamentState::Completed;
    }
    Tournaments merged;
    for (const TournamentData& data : offered) {
        std::shared_ptr<Tournament> tournament = FindById(tournaments, data.TournamentId);
        if (!tournament) tournament = std::make_shared<Tournament>(data);
        // Compared before Data is overwritten. Another schedule is another run, so when tournament
        // 7 goes from schedule 2 to 3, the join of schedule 2 no longer counts.
        if (tournament->Data.ScheduleId != data.ScheduleId) tournament->HasJoined = false;
        tournament->Data = data;
        merged.push_back(std::move(tournament));
    }
    tournaments = std::move(merged);
}

// Returns the runs that it marked as joined. An empty list leaves the marks as they are.
TournamentManager::Tournaments TournamentManager::ProcessJoinedTournaments(
    const std::vector<TournamentAndScheduleId>& ids) {
    Tournaments joined;
    if (ids.empty()) return joined;
    for (const auto& tournament : tournaments) {
        // Both ids must match. A run that a non-empty list does not name loses its mark.
        tournament->HasJoined = std::ranges::count(ids, RunOf(tournament->Data)) > 0;
        if (tournament->HasJoined) joined.push_back(tournament);
    }
    return joined;
}

void TournamentManager::RebuildResults(const std::vector<TournamentData>& finished) {
    Results rebuilt;
    for (const TournamentData& data : finished) {
        // Matched by tournament and schedule, since one tournament may appear with several runs. A
        // known result keeps its object and gets the new data; one that the server no longer lists
        // falls out.
        const auto known =
            std::ranges::find(results, RunOf(data), [](const auto& result) { return RunOf(result->Data); });
        rebuilt.push_back(known == results.end() ? std::make_shared<TournamentResult>(data) : *known);
        rebuilt.back()->Data = data;
    }
    results = std::move(rebuilt);
}

void TournamentManager::SyncOfflineScores() {
    // Without a list nobody knows which runs have ended.
    const std::optional<TournamentsResponse> cached = Load<TournamentsResponse>(TournamentDataStore::TournamentsKey);
    if (!cached) return;
    for (const TournamentAndScheduleId run : TournamentDataStore::GetAllOfflineScoreTournaments()) {
        const auto isRunning = [&](const TournamentData& data) {
            return RunOf(data) == run && data.TournamentState == TournamentState::Running;
        };
        // Only a run that the cached list shows as running can still take scores. For a run that
        // has ended or is missing from the list, the stored scores are deleted.
        if (std::ranges::any_of(cached->Tournaments, isRunning)) {
            Repository().SyncOfflineScores(run);
        } else {
            TournamentDataStore::DeleteOfflineScores(run);
        }
    }
}

void TournamentManager::AbsorbJoin() {
    Repository().GetMyTournaments([this](const MyTournamentsResponse& mine) {
        const Tournaments joined = ProcessJoinedTournaments(mine.MyTournamentIds);
        if (!joined.empty()) joined.front()->GetBoard({});
        // Raised even if the list came back empty, because Join has already set its mark.
        OnTournamentsUpdated.Raise();
    });
}

void TournamentManager::AbsorbClaim() {
    // A claim affects the results alone, so the offered runs are not read again.
    Repository().GetMyTournamentResults([this](const MyTournamentResultsResponse& finished) {
        RebuildResults(finished.MyTournamentResults);
        OnTournamentsUpdated.Raise();
    });
}

}  // namespace social
