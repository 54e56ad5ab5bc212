// Tournaments on the wire. A tournament recurs; each of its runs has a schedule id. Times are Unix seconds.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "services/social/boards/board_records.h"

namespace social {

// Pending comes first, so a value-initialised state is Pending. An empty TournamentData therefore
// says Pending, and a new enumerator put before it would change that.
enum class TournamentState { Pending, Running, Completed };

// One run.
struct TournamentData {
    int TournamentId = 0, ScheduleId = 0;
    std::int64_t StartDateUnix = 0, EndDateUnix = 0;
    // The type is written with its namespace because the member of the same name hides it inside
    // the struct.
    social::TournamentState TournamentState{};

    // Compares the five fields. The repository relies on this to find entries equal to
    // TournamentData{}: one with id 7 and zeros elsewhere differs and stays.
    friend bool operator==(const TournamentData&, const TournamentData&) = default;
};
// Pairs keys with members for a visitor F. The record comes by non-const reference, so that one
// list can serve a visitor that fills the members as well as one that reads them.
template <class F>
void Fields(F& f, TournamentData& r) {
    f("id", r.TournamentId);
    f("schedule_id", r.ScheduleId);
    f("start_date", r.StartDateUnix);
    f("end_date", r.EndDateUnix);
    f("state", r.TournamentState);
}

struct TournamentAndScheduleId {
    int TournamentId = 0, ScheduleId = 0;

    // Both numbers count: {7, 1} and {7, 2} are different runs, so SyncOfflineScores can have
    // uploads of both under way at once.
    friend bool operator==(const TournamentAndScheduleId&, const TournamentAndScheduleId&) = default;
};
template <class F>
void Fields(F& f, TournamentAndScheduleId& r) {
    // TournamentData carries the same number under "id", hence the second name.
    f("tournament_id", r.TournamentId).AlsoNamed("id");
    f("schedule_id", r.ScheduleId);
}

inline TournamentAndScheduleId RunOf(const TournamentData& data) { return {data.TournamentId, data.ScheduleId}; }

// --- Answers

struct TournamentsResponse {
    std::int64_t ServerTime = 0;
    std::vector<TournamentData> Tournaments;
};
template <class F>
void Fields(F& f, TournamentsResponse& r) {
    f("server_time", r.ServerTime);
    f("tournaments", r.Tournaments);
}

struct MyTournamentsResponse {
    std::vector<TournamentAndScheduleId> MyTournamentIds;
};
template <class F>
void Fields(F& f, MyTournamentsResponse& r) {
    f("tournaments", r.MyTournamentIds);
}

struct MyTournamentResultsResponse {
    std::vector<TournamentData> MyTournamentResults;
};
template <class F>
void Fields(F& f, MyTournamentResultsResponse& r) {
    f("tournaments", r.MyTournamentResults);
}

struct TournamentInitResponse {
    std::vector<TournamentData> Tournaments, PlayerTournaments;
};
template <class F>
void Fields(F& f, TournamentInitResponse& r) {
    f("tournaments", r.Tournaments);
    f("player_tournaments", r.PlayerTournaments);
}

struct StateInfo {
    int TournamentId = 0, ScheduleId = 0;
    std::int64_t StartDateUnix = 0, EndDateUnix = 0;
    social::TournamentState TournamentState{};
};
template <class F>
void Fields(F& f, StateInfo& r) {
    // Here the id's key is "tournament_id", while TournamentData has "id". The members are
    // otherwise the same, but the two records cannot stand in for each other on the wire.
    f("tournament_id", r.TournamentId);
    f("schedule_id", r.ScheduleId);
    f("start_date", r.StartDateUnix);
    f("end_date", r.EndDateUnix);
    f("state", r.TournamentState);
}

struct TournamentStatesResponse {
    std::vector<StateInfo> TournamentStates;
};
template <class F>
void Fields(F& f, TournamentStatesResponse& r) {
    f("tournament_states", r.TournamentStates);
}

struct TournamentBoardResponse {
    std::vector<BoardPlayer> BoardPlayers;
};
template <class F>
void Fields(F& f, TournamentBoardResponse& r) {
    f("board_players", r.BoardPlayers);
}

using TournamentJoinResponse = TournamentBoardResponse;

struct TournamentAddScoreResponse {
    // AddScore hands this to its caller in place of the score it sent. If the answer has no body,
    // the caller gets the sent score.
    int AddedScore = 0;
};
template <class F>
void Fields(F& f, TournamentAddScoreResponse& r) {
    f("added_score", r.AddedScore);
}

using TournamentBulkAddScoresResponse = TournamentAddScoreResponse;

struct TournamentFinishResponse {};
template <class F>
void Fields(F&, TournamentFinishResponse&) {}

// --- Matches, which report the scores of several players at once

struct ScoreUpdate {
    std::string SocialId;
    int Score = 0;
};
template <class F>
void Fields(F& f, ScoreUpdate& r) {
    f("social_id", r.SocialId);
    f("score", r.Score);
}

struct TournamentPlayerInfo {
    std::string PlayerName, ProfilePicture;
    int Status = 0, Badge = 0;
    std::string Country;
    int Level = 0;
};
template <class F>
void Fields(F& f, TournamentPlayerInfo& r) {
    f("player_name", r.PlayerName);
    f("profile_picture", r.ProfilePicture);
    f("status", r.Status);
    f("badge", r.Badge);
    f("country", r.Country);
    f("level", r.Level);
}

struct TournamentScoreUpdateWithInfo {
    int Score = 0;
    std::string SocialId;
    // Empty when the entry brings no details, which keeps that case apart from details whose
    // fields are blank.
    std::optional<TournamentPlayerInfo> PlayerInfo;
};
template <class F>
void Fields(F& f, TournamentScoreUpdateWithInfo& r) {
    f("score", r.Score);
    f("social_id", r.SocialId);
    f("player_info", r.PlayerInfo);
}

struct TournamentMatchItem {
    int GameId = 0, ServerId = 0, TournamentId = 0, ScheduleId = 0;
    std::string Metadata;
    std::vector<TournamentScoreUpdateWithInfo> ScoreUpdates;
    // Text, unlike the other times here, so it cannot be compared with StartDateUnix without being
    // parsed.
    std::string CreatedAt;
};
template <class F>
void Fields(F& f, TournamentMatchItem& r) {
    f("game_id", r.GameId);
    f("server_id", r.ServerId);
    f("tournament_id", r.TournamentId);
    f("schedule_id", r.ScheduleId);
    f("metadata", r.Metadata);
    f("score_updates", r.ScoreUpdates);
    f("created_at", r.CreatedAt);
}

// --- Requests

// It has no request id. Its "orrivant_id" is the user id, as in every record that the publisher's core fills.
using GeneralTournamentRequest = BaseData;

// It has no common fields, because the answer is the same for all players.
struct TournamentStatesRequest {
    std::vector<TournamentAndScheduleId> TournamentScheduleIds;
};
template <class F>
void Fields(F& f, TournamentStatesRequest& r) {
    f("tournament_schedule_ids", r.TournamentScheduleIds);
}

// Asks for the board or the matches of a run, refreshes it, or claims its result.
struct TournamentRequest : SocialBaseData {
    int TournamentId = 0, ScheduleId = 0;
};
template <class F>
void Fields(F& f, TournamentRequest& r) {
    // The cast picks the base's overload. With r itself the call would choose this same function
    // again and never end.
    Fields(f, static_cast<SocialBaseData&>(r));
    f("tournament_id", r.TournamentId);
    f("schedule_id", r.ScheduleId);
}

// Built as {RequestFor(run), segmentId}: the base part comes first, then the members in order of
// declaration. The requests derived below are built the same way, so their members must keep their
// order.
struct TournamentJoinRequest : TournamentRequest {
    int SegmentId = 0;
};
template <class F>
void Fields(F& f, TournamentJoinRequest& r) {
    Fields(f, static_cast<TournamentRequest&>(r));
    f("segment_id", r.SegmentId);
}

struct TournamentAddScoreRequest : TournamentRequest {
    int Score = 0;
    // AddScore sends true; the kept scores that SyncOfflineScores uploads go out as PlayerScore
    // entries with false.
    bool Online = false;
};
template <class F>
void Fields(F& f, TournamentAddScoreRequest& r) {
    Fields(f, static_cast<TournamentRequest&>(r));
    f("score", r.Score);
    f("online", r.Online);
}

struct PlayerScore {
    int Score = 0;
    // Taken from the timestamp kept with an offline score, so a late upload carries that time and
    // not the time of sending.
    std::int64_t Date = 0;
    bool Online = false;
};
template <class F>
void Fields(F& f, PlayerScore& r) {
    f("score", r.Score);
    f("date", r.Date);
    f("online", r.Online);
}

struct TournamentAddScoresRequest : TournamentRequest {
    // The scores of a single run. Another run needs a request of its own, since the ids stand
    // once, in the base.
    std::vector<PlayerScore> PlayerScores;
};
template <class F>
void Fields(F& f, TournamentAddScoresRequest& r) {
    Fields(f, static_cast<TournamentRequest&>(r));
    f("player_scores", r.PlayerScores);
}

struct TournamentAddMatchRequest : TournamentRequest {
    std::vector<ScoreUpdate> ScoreUpdates;
};
template <class F>
void Fields(F& f, TournamentAddMatchRequest& r) {
    Fields(f, static_cast<TournamentRequest&>(r));
    f("score_updates", r.ScoreUpdates);
}

}  // namespace social
