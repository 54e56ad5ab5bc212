/*
 * Sends the tournament requests and turns their answers into callbacks. Reads that may be stale go
 * through ReadThroughCache, which saves a good answer and falls back on the saved one; the other
 * plain requests go through MakeRequest, which reports failures and saves nothing. Scores have
 * their own path: AddScore keeps a score that the server did not complete, and SyncOfflineScores
 * later uploads the kept ones of a run together, with uploadingRuns barring a second upload of
 * that run meanwhile.
 */
#include "services/social/tournaments/tournament_repository.h"

#include <algorithm>

#include "services/publisher/device_facts.h"
#include "services/publisher/orrivant_log.h"
#include "services/social/core/rest.h"
#include "services/social/core/social.h"
#include "services/social/tournaments/tournament_data_store.h"

namespace social {
namespace {

using namespace SocialConst;
using namespace TournamentDataStore;

Scope& Life() { return The<Social>().Life; }

TournamentRequest RequestFor(TournamentAndScheduleId run) {
    return {.TournamentId = run.TournamentId, .ScheduleId = run.ScheduleId};
}

// Needs a refusal as well as a code from 4002 to 4005, which may come as the status or as the
// error code. A refusal with error code 4003 counts; 4006 does not, nor does 4003 without a
// refusal.
bool SaysEnded(const Outcome& outcome) {
    const auto isEnded = [](std::int64_t code) { return code >= 4002 && code <= 4005; };
    return outcome.IsRefused && (isEnded(outcome.Status) || isEnded(outcome.ErrorCode));
}

// An answer without a body gives an empty record.
template <class T, class Request>
void MakeRequest(const SocialEndpoint& to, Request record, Callback<T> onResponse, OnError onError) {
    // The lambda captures copies of both callbacks, because the answer can come after this
    // function has returned.
    Call<T>(Life(), to, std::move(record), [=](Result<T> result) {
        if (!result.Succeeded()) return Notify(onError, result.CodeAndMessage());
        Notify(onResponse, result.Data.value_or(T{}));
    });
}

// A null in a list of runs is read as an empty record.
template <class T>
void DropNullEntries(T&) {}
// Being no template, this overload wins over the general one for its type. It removes entries
// equal to an empty record: from {}, {id 7}, {} only {id 7} is left.
void DropNullEntries(TournamentsResponse& answer) { std::erase(answer.Tournaments, TournamentData{}); }
void DropNullEntries(MyTournamentResultsResponse& answer) { std::erase(answer.MyTournamentResults, TournamentData{}); }

template <class T>
T Stored(std::string_view key) {
    T stored = Load<T>(key).value_or(T{});
    // The saved time is as old as the answer, so the device's clock replaces it, cut from
    // milliseconds to seconds: 1700000000999 becomes 1700000000. The check must be made at compile
    // time, since the other records have no ServerTime.
    if constexpr (std::is_same_v<T, TournamentsResponse>) stored.ServerTime = Timestamp() / 1000;
    return stored;
}

template <class T, class Request>
void ReadThroughCache(const SocialEndpoint& to, Request record, std::string key, Callback<T> onResponse) {
    Call<T>(Life(), to, std::move(record), [=](Result<T> result) {
        // A success without a body also falls back on the store, whereas MakeRequest would hand
        // out an empty record.
        if (!result.Succeeded() || !result.Data) return Notify(onResponse, Stored<T>(key));
        // Comes before the save, so that neither the store nor the caller gets the empty entries.
        DropNullEntries(*result.Data);
        SaveStored(key, WriteJson(*result.Data));
        Notify(onResponse, *result.Data);
    });
}

// Unwraps the board for the caller. In GetBoard this happens after the cache, which therefore
// saves the whole response.
Callback<TournamentBoardResponse> PlayersTo(Callback<std::vector<BoardPlayer>> onResponse) {
    return [=](const TournamentBoardResponse& board) { Notify(onResponse, board.BoardPlayers); };
}

}  // namespace

void TournamentRepository::GetTournaments(Callback<TournamentsResponse> onResponse) {
    ReadThroughCache<TournamentsResponse>(TournamentsAll, GeneralTournamentRequest{}, std::string(TournamentsKey),
                                          std::move(onResponse));
}

void TournamentRepository::GetMyTournaments(Callback<MyTournamentsResponse> onResponse) {
    ReadThroughCache<MyTournamentsResponse>(TournamentsMine, GeneralTournamentRequest{}, std::string(MyTournamentsKey),
                                            std::move(onResponse));
}

void TournamentRepository::GetMyTournamentResults(Callback<MyTournamentResultsResponse> onResponse) {
    ReadThroughCache<MyTournamentResultsResponse>(TournamentsResult, GeneralTournamentRequest{},
                                                  std::string(MyResultsKey), std::move(onResponse));
}

void TournamentRepository::GetBoard(Run run, Callback<std::vector<BoardPlayer>> onResponse) {
    // The key is made from the run, while the three lists above have fixed keys.
    ReadThroughCache<TournamentBoardResponse>(TournamentGetBoardEp, RequestFor(run), BoardKey(run),
                                              PlayersTo(std::move(onResponse)));
}

void TournamentRepository::JoinTournament(Run run, int segmentId, Callback<std::vector<BoardPlayer>> onResponse,
                                          OnError onError) {
    // This board is not saved. If a later GetBoard fails, it falls back on what an earlier
    // GetBoard has saved.
    MakeRequest<TournamentJoinResponse>(TournamentJoinEp, TournamentJoinRequest{RequestFor(run), segmentId},
                                        PlayersTo(std::move(onResponse)), std::move(onError));
}

void TournamentRepository::ClaimTournament(Run run, Callback<> onResponse, OnError onError) {
    MakeRequest<TournamentFinishResponse>(
        TournamentClaimEp, RequestFor(run), [=](const TournamentFinishResponse&) { Notify(onResponse); },
        std::move(onError));
}

void TournamentRepository::AddMatch(Run run, std::vector<ScoreUpdate> updates, Callback<> onSuccess, OnError onError) {
    MakeRequest<RawJson>(
        TournamentAddMatchEp, TournamentAddMatchRequest{RequestFor(run), std::move(updates)},
        [=](const RawJson&) { Notify(onSuccess); }, std::move(onError));
}

void TournamentRepository::ListMatches(Run run, Callback<std::vector<TournamentMatchItem>> onResponse,
                                       OnError onError) {
    // The answer is the list itself, with no record around it, so an answer without a body gives
    // an empty list.
    MakeRequest<std::vector<TournamentMatchItem>>(TournamentListMatchesEp, RequestFor(run), std::move(onResponse),
                                                  std::move(onError));
}

void TournamentRepository::GetTournamentStates(std::vector<Run> runs, Callback<std::vector<StateInfo>> onResponse,
                                               OnError onError) {
    MakeRequest<TournamentStatesResponse>(
        TournamentGetStatesEp, TournamentStatesRequest{std::move(runs)},
        [=](const TournamentStatesResponse& answer) { Notify(onResponse, answer.TournamentStates); },
        std::move(onError));
}

void TournamentRepository::RefreshTournament(Run run, Callback<> onSuccess, OnError onError) {
    MakeRequest<RawJson>(
        TournamentRefreshEp, RequestFor(run), [=](const RawJson&) { Notify(onSuccess); }, std::move(onError));
}

void TournamentRepository::GetTournamentInitialConfig(Callback<TournamentInitResponse> onResponse, OnError onError) {
    MakeRequest<TournamentInitResponse>(TournamentInit, GeneralTournamentRequest{}, std::move(onResponse),
                                        std::move(onError));
}

void TournamentRepository::AddScore(Run run, int score, Callback<int> onSuccess, OnError onError) {
    const auto done = [=](Result<TournamentAddScoreResponse> result) {
        // Must come before the save below: a score for an ended run would otherwise be kept. The
        // scores kept earlier for this run go too, as they can no longer be taken.
        if (SaysEnded(result)) {
            DeleteOfflineScores(run);
            return Notify(onError, "Tournament has ended");
        }
        if (!result.IsCompleted) SaveOfflineScore(run, score);
        // If 50 was sent and the answer says 30, the caller gets 30; with no answer to read, it
        // gets 50.
        Notify(onSuccess, result.Data ? result.Data->AddedScore : score);
    };
    Call<TournamentAddScoreResponse>(Life(), TournamentAddScoreEp,
                                     TournamentAddScoreRequest{RequestFor(run), score, true}, done);
}

void TournamentRepository::SyncOfflineScores(Run run) {
    const std::vector<OfflineScore> scores = GetOfflineScores(run);
    // A second upload before the first is answered would send the same scores again.
    if (scores.empty() || std::ranges::count(uploadingRuns, run) > 0) return;
    uploadingRuns.push_back(run);

    TournamentAddScoresRequest request{RequestFor(run)};
    for (const OfflineScore& kept : scores)
        request.PlayerScores.push_back({.Score = kept.Score, .Date = kept.Timestamp, .Online = false});
    // The body of a success is not read: whatever it says, the server has taken the scores.
    WhenAnswered(Life(), Post(Life(), TournamentAddScoresEp, std::move(request)),
                 [=, this](PublisherResponse response) {
                     // Comes before the branches, so that the run can be uploaded again whatever
                     // the outcome. It reaches the member through this, so the repository must
                     // still exist when the answer comes.
                     std::erase(uploadingRuns, run);
                     const Outcome outcome = OutcomeOf(response);
                     if (outcome.IsCompleted) {
                         // Passes the list that was sent. If three scores went out and a fourth
                         // was kept meanwhile, the fourth is not in it.
                         DeleteUploadedScores(run, scores);
                     } else if (SaysEnded(outcome)) {
                         DeleteOfflineScores(run);
                     } else if (!outcome.IsRefused) {
                         // The scores stay kept here, and also after a refusal for another reason,
                         // so the next call sends them again.
                         OrrivantLog::LogError("TOURNAMENT",
                                               fmt::format("Failed to sync scores for Tournament {0}: {1}",
                                                           run.TournamentId, outcome.Message));
                     }
                 })
        .Forget();
}

}  // namespace social
