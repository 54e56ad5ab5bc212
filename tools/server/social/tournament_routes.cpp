// The tournament.
#include "server/social/answers.h"

namespace social {
namespace {

// RunningRun sends this as the error code beside status 400, so a client can tell a run that has
// ended from other bad requests.
constexpr int RunHasEnded = 4003;

// --- The tournament

// A run lasts a day, and the next one starts when it ends. Runs that passed while nobody asked are not kept.
SavedRun& CurrentRun(Call& call) {
    // Only the last run can still be running, because the call that appends a run also completes
    // the one before it.
    std::vector<SavedRun>& runs = call.World.State.Runs;
    const std::int64_t now = Now();
    // The end second no longer belongs to the run: at now == EndDateUnix the next run starts.
    if (!runs.empty() && now < runs.back().EndDateUnix) return runs.back();

    TournamentData next{
        .TournamentId = SampleId, .ScheduleId = 1, .StartDateUnix = now, .TournamentState = TournamentState::Running};
    if (!runs.empty()) {
        SavedRun& last = runs.back();
        // Whole days between the end of the last run and now. If run 4 ended two and a half days
        // ago, missedDays is 2, so the next run gets number 7, starts two days after that end and
        // ends half a day from now. The numbers 5 and 6 are skipped and stay unknown to RunNamed.
        const std::int64_t missedDays = (now - last.EndDateUnix) / DaySeconds;
        last.TournamentState = TournamentState::Completed;
        next.ScheduleId = last.ScheduleId + 1 + static_cast<int>(missedDays);
        next.StartDateUnix = last.EndDateUnix + missedDays * DaySeconds;
    }
    next.EndDateUnix = next.StartDateUnix + DaySeconds;
    // Appending may move the runs in memory, so a SavedRun& taken before a call to CurrentRun must
    // not be used after it.
    return runs.emplace_back(SavedRun{next});
}

// CurrentRun comes first, so that a run whose time is up is completed, and its successor exists,
// before the search and before a caller looks at the state.
SavedRun& RunNamed(Call& call, const TournamentRequest& request) {
    CurrentRun(call);
    std::vector<SavedRun>& runs = call.World.State.Runs;
    const auto run = std::ranges::find(runs, request.ScheduleId, &SavedRun::ScheduleId);
    Require(request.TournamentId == SampleId && run != runs.end(), 404, "there is no such run");
    return *run;
}

SavedRun& RunningRun(Call& call, const TournamentRequest& request) {
    SavedRun& run = RunNamed(call, request);
    if (run.TournamentState != TournamentState::Running) throw Refusal(400, "the run has ended", RunHasEnded);
    return run;
}

SavedEntry* FindEntry(SavedRun& run, const std::string& socialId) {
    const auto entry = std::ranges::find(run.Entries, socialId, &SavedEntry::SocialId);
    return entry == run.Entries.end() ? nullptr : &*entry;
}

// For callers that need the player to have joined; FindEntry is for those to whom a missing entry
// is an ordinary answer.
SavedEntry& EntryIn(SavedRun& run, const std::string& socialId) {
    SavedEntry* const entry = FindEntry(run, socialId);
    Require(entry, 403, "the player has not joined this run");
    return *entry;
}

TournamentsResponse ListTournaments(Call& call, Empty) {
    return {.ServerTime = Now(), .Tournaments = {CurrentRun(call)}};
}

MyTournamentsResponse ListJoinedRuns(Call& call, Empty) {
    SavedRun& run = CurrentRun(call);
    return FindEntry(run, call.Me.SocialId) ? MyTournamentsResponse{{RunOf(run)}} : MyTournamentsResponse{};
}

MyTournamentResultsResponse ListResults(Call& call, Empty) {
    CurrentRun(call);
    MyTournamentResultsResponse results;
    for (SavedRun& run : call.World.State.Runs) {
        const SavedEntry* const entry = FindEntry(run, call.Me.SocialId);
        // A result stays in this list until ClaimResult sets HasClaimed.
        if (run.TournamentState == TournamentState::Completed && entry && !entry->HasClaimed)
            results.MyTournamentResults.push_back(run);
    }
    return results;
}

TournamentInitResponse InitTournaments(Call& call, Empty) {
    SavedRun& run = CurrentRun(call);
    TournamentInitResponse response{.Tournaments = {run}};
    if (FindEntry(run, call.Me.SocialId)) response.PlayerTournaments = {run};
    return response;
}

TournamentStatesResponse GetStates(Call& call, TournamentStatesRequest request) {
    TournamentStatesResponse response;
    for (const TournamentAndScheduleId& id : request.TournamentScheduleIds) {
        // One unknown id refuses the whole request, not just its own line of the answer.
        const SavedRun& run = RunNamed(call, {.TournamentId = id.TournamentId, .ScheduleId = id.ScheduleId});
        response.TournamentStates.push_back(
            {run.TournamentId, run.ScheduleId, run.StartDateUnix, run.EndDateUnix, run.TournamentState});
    }
    return response;
}

// Every request brings the runs up to date.
Empty RefreshRun(Call& call, TournamentRequest request) {
    RunNamed(call, request);
    return {};
}

TournamentBoardResponse GetRunBoard(Call& call, TournamentRequest request) {
    std::vector<BoardPlayer> board;
    for (const SavedEntry& entry : RunNamed(call, request).Entries)
        board.push_back(EntryOf(call, entry.SocialId, entry.Score));
    return {HighestFirst(std::move(board), &BoardPlayer::Score)};
}

TournamentJoinResponse JoinRun(Call& call, TournamentJoinRequest request) {
    SavedRun& run = RunningRun(call, request);
    // Joining twice is harmless: the existing entry keeps its score and the board is returned as
    // usual.
    if (!FindEntry(run, call.Me.SocialId)) run.Entries.push_back({.SocialId = call.Me.SocialId});
    return GetRunBoard(call, request);
}

TournamentAddScoreResponse AddScore(Call& call, TournamentAddScoreRequest request) {
    SavedEntry& entry = EntryIn(RunningRun(call, request), call.Me.SocialId);
    entry.Score = Sum(entry.Score, request.Score);
    // The answer holds the amount that was added, not the new score.
    return {request.Score};
}

TournamentBulkAddScoresResponse AddScores(Call& call, TournamentAddScoresRequest request) {
    int total = 0;
    // The scores are summed before the entry is touched, so an overflow within the list changes
    // nothing. Scores of 10, 20 and 5 reach AddScore as a single 35.
    for (const PlayerScore& score : request.PlayerScores) total = Sum(total, score.Score);
    return AddScore(call, {request, total});
}

Empty AddMatch(Call& call, TournamentAddMatchRequest request) {
    SavedRun& run = RunningRun(call, request);
    // Only the check matters here: a player who has not joined may not report a match, even one
    // between others who have.
    EntryIn(run, call.Me.SocialId);
    SavedRun changed = run;  // a refusal must leave the run as it is
    TournamentMatchItem match{
        .TournamentId = run.TournamentId, .ScheduleId = run.ScheduleId, .CreatedAt = DateText(Now())};
    for (const ScoreUpdate& update : request.ScoreUpdates) {
        // Works on the copy. If the first update is fine and the second names a player who has not
        // joined, the 403 throws away the first one too.
        SavedEntry& entry = EntryIn(changed, update.SocialId);
        entry.Score = Sum(entry.Score, update.Score);
        const PlayerInfo info = InfoOf(call, update.SocialId);
        match.ScoreUpdates.push_back({update.Score, update.SocialId,
                                      TournamentPlayerInfo{info.PlayerName, info.ProfilePicture, info.Status,
                                                           info.Badge, info.Country, static_cast<int>(info.Level)}});
    }
    changed.Matches.push_back(std::move(match));
    // Nothing after this point can refuse, so scores and match appear together.
    run = std::move(changed);
    return {};
}

std::vector<TournamentMatchItem> ListMatches(Call& call, TournamentRequest request) {
    return RunNamed(call, request).Matches;
}

Empty ClaimResult(Call& call, TournamentRequest request) {
    SavedRun& run = RunNamed(call, request);
    Require(run.TournamentState == TournamentState::Completed, 400, "the run has not ended");
    // exchange sets the flag and returns its old value, so the first claim passes and a second one
    // gets the 409.
    Require(!std::exchange(EntryIn(run, call.Me.SocialId).HasClaimed, true), 409, "the result is claimed");
    return {};
}

// --- For testers

Empty EndRun(Call& call, Empty) {
    // With the end set to now, the next call of CurrentRun finds the run over, completes it and
    // starts its successor at this same second. Later runs follow the new time of day.
    CurrentRun(call).EndDateUnix = Now();
    CurrentRun(call);
    return {};
}

Empty DropSockets(Call& call, Empty) {
    // Only queues the orders. The sockets stay in the map here, so the loop does not change what
    // it walks through.
    for (const auto& [number, socket] : call.World.Sockets)
        call.World.Outbox.push_back({.Socket = number, .IsDrop = true});
    return {};
}

using namespace SocialConst;
constexpr SocialRoute Routes[] = {
    {TournamentsAll, With<ListTournaments>},   {TournamentsMine, With<ListJoinedRuns>},
    {TournamentsResult, With<ListResults>},    {TournamentInit, With<InitTournaments>},
    {TournamentRefreshEp, With<RefreshRun>},   {TournamentGetStatesEp, With<GetStates>, false},
    {TournamentGetBoardEp, With<GetRunBoard>}, {TournamentJoinEp, With<JoinRun>},
    {TournamentAddScoreEp, With<AddScore>},    {TournamentAddScoresEp, With<AddScores>},
    {TournamentAddMatchEp, With<AddMatch>},    {TournamentListMatchesEp, With<ListMatches>},
    {TournamentClaimEp, With<ClaimResult>},    {EndRunEp, With<EndRun>},
    {DropSocketsEp, With<DropSockets>},
};

}  // namespace

// The table is a constant with static storage, so the span stays valid as long as the program
// runs.
std::span<const SocialRoute> TournamentRoutes() { return Routes; }

}  // namespace social
