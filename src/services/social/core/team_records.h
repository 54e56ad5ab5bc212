// Players, teams, stats, co-op events and wars on the wire. A null in a list that must not have one is kept as an empty
// optional, so that the reader can refuse the list.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/core/clock.h"
#include "base/core/error.h"
#include "base/tasks/task.h"
#include "base/text/text.h"
#include "services/social/core/base_records.h"

namespace social {

// Teams carry this as a number, so the order is part of the wire format: OPEN is 0 and CLOSED is
// 1.
enum class TeamType { OPEN, CLOSED };
// Also a number on the wire, from REQUESTED as 0 to LEADER as 3. A new role inserted in the middle
// would shift the meaning of those after it.
enum class TeamMemberRole { REQUESTED, MEMBER, COLEADER, LEADER };
// Unlike the two enums above, this one has texts, which the overloads below supply.
enum class StatOp { Incr, Set };

// The overloads below must not hide those for other types.
using ::FromText;
using ::ToText;

inline std::string ToText(StatOp op) {
    // An enum can hold a number that has no enumerator, such as 2 after a cast. Without this check
    // the line below would turn it into "incr".
    if (op != StatOp::Incr && op != StatOp::Set)
        Fail<OutOfRange>("value: {} is no stat operation", static_cast<int>(op));
    return op == StatOp::Set ? "set" : "incr";
}
inline bool FromText(std::string_view text, StatOp& op) {
    // Reading cannot fail: every text but the exact "set", even an empty one, becomes Incr.
    op = text == "set" ? StatOp::Set : StatOp::Incr;
    return true;
}

// --- Teams and their members

struct PlayerInfo {
    std::string PlayerName, ProfilePicture;
    int Status = 0, Badge = 0;
    std::string Country;
    std::int64_t Level = 0;
    bool IsOnline = false;
    std::int64_t LastSeen = 0;
};
// Pairs each member with its JSON key for the visitor `f`. A new member needs a line here as well,
// or it takes no part in the JSON.
template <class F>
void Fields(F& f, PlayerInfo& r) {
    f("player_name", r.PlayerName);
    f("profile_picture", r.ProfilePicture);
    f("status", r.Status);
    f("badge", r.Badge);
    f("country", r.Country);
    f("level", r.Level);
    f("is_online", r.IsOnline);
    f("last_seen", r.LastSeen);
}

struct MemberStat {
    std::string Name, StatMetaId;
    std::int64_t ScheduleId = 0, Value = 0;
};
template <class F>
void Fields(F& f, MemberStat& r) {
    f("name", r.Name);
    f("stat_meta_id", r.StatMetaId);
    f("schedule_id", r.ScheduleId);
    f("value", r.Value);
}

// The result points into `stats`, so it must not be used after the vector has changed or ended. If
// an id occurs twice, the first stat is found.
const MemberStat* FindStat(const std::vector<MemberStat>& stats, std::string_view statMetaId);  // null for an empty id

struct Objective {
    std::string Id, Name, Description;
    // EndDate is a number here, whereas a war gives its end as a text.
    std::int64_t Value = 0, Goal = 0, EndDate = 0;
};
template <class F>
void Fields(F& f, Objective& r) {
    f("id", r.Id);
    f("name", r.Name);
    f("description", r.Description);
    f("value", r.Value);
    f("goal", r.Goal);
    f("end_date", r.EndDate);
}

struct TeamStat {
    std::vector<Objective> PreviousObjectives, CurrentObjectives;
};
template <class F>
void Fields(F& f, TeamStat& r) {
    // The keys say "stats" although the members are called objectives; both lists hold Objective
    // records.
    f("previous_stats", r.PreviousObjectives);
    f("current_stats", r.CurrentObjectives);
}

// A member, or a request to join.
struct TeamMemberResponse {
    int Helps = 0;
    // The type needs its namespace because the member has the same name, which would otherwise
    // hide it inside the struct. The optional tells a member without player details from one whose
    // details are empty.
    std::optional<social::PlayerInfo> PlayerInfo;
    // Kept as the plain number from the server, for example 2 for COLEADER.
    int Role = 0;  // a TeamMemberRole
    int Score = 0, Score2 = 0;
    std::string SocialId, TeamId;
    int Status = 0;
    std::vector<MemberStat> Stats;
};
template <class F>
void Fields(F& f, TeamMemberResponse& r) {
    f("helps", r.Helps);
    f("player_info", r.PlayerInfo);
    f("role", r.Role);
    f("score", r.Score);
    f("score_2", r.Score2);
    f("social_id", r.SocialId);
    f("team_id", r.TeamId);
    f("status", r.Status);
    f("stats", r.Stats);
}

struct TeamResponse {
    int Badge = 0, Capacity = 0;
    std::string Description, Name;
    int RequiredLevel = 0, ServerId = 0, Size = 0;
    std::string TeamId;
    std::vector<TeamMemberResponse> TeamMembers;
    // This member hides the enum of the same name inside the struct, so code in here would have to
    // write social::TeamType for the enum.
    int TeamType = 0;  // a TeamType
    int OnlineCount = 0;
    std::string Country;
    std::optional<social::TeamStat> TeamStat;
};
template <class F>
void Fields(F& f, TeamResponse& r) {
    f("badge", r.Badge);
    f("capacity", r.Capacity);
    f("description", r.Description);
    f("name", r.Name);
    f("required_level", r.RequiredLevel);
    f("server_id", r.ServerId);
    f("size", r.Size);
    f("team_id", r.TeamId);
    f("team_members", r.TeamMembers);
    f("team_type", r.TeamType);
    f("online_count", r.OnlineCount);
    f("country", r.Country);
    f("team_stat", r.TeamStat);
}

using TeamsListResponse = std::vector<std::optional<TeamResponse>>;
using JoinRequestsResponse = std::vector<std::optional<TeamMemberResponse>>;
using PlayerJoinRequestsResponse = JoinRequestsResponse;

// --- Players

struct Player {
    std::string PlayerName, Country;
    std::string SocialId;  // empty until the player is registered
    std::string ProfilePicture, Content;
    int Status = 0, Badge = 0;
    std::int64_t Level = 0;
    int ServerId = 0;
    // The members of a team hold a PlayerInfo and not a Player. That keeps the two types from
    // containing each other, which could not compile.
    std::optional<TeamResponse> Team;
    std::vector<MemberStat> Stats;

    // Gives 0 both for a stat that is missing and for one whose value is 0. Use FindStat where the
    // difference matters.
    std::int64_t GetStatValue(std::string_view statMetaId) const;
    static Task<bool> UpdateStatAsync(std::string statMetaId, StatOp op, std::int64_t val);  // `Stats` stays as it is
};
// The same keys serve the server's answers and the profile in the store. Renaming one would also
// lose that field from the profiles that devices have already stored.
template <class F>
void Fields(F& f, Player& r) {
    f("player_name", r.PlayerName);
    f("country", r.Country);
    f("social_id", r.SocialId);
    f("profile_picture", r.ProfilePicture);
    f("content", r.Content);
    f("status", r.Status);
    f("badge", r.Badge);
    f("level", r.Level);
    f("server_id", r.ServerId);
    f("team", r.Team);
    f("stats", r.Stats);
}

using PlayerRequest = SocialBaseData;

// Carries just the part of a profile that UpdatePlayer sends. No field is marked with SkipEmpty,
// so the caller should fill them all from the current profile and not only the one that changed.
struct PlayerUpdateRequest : SocialBaseData {
    std::string PlayerName, ProfilePicture, Content;
    int Status = 0, Badge = 0;
    std::int64_t Level = 0;
};
template <class F>
void Fields(F& f, PlayerUpdateRequest& r) {
    // The cast selects the overload of the base, which adds the common fields. Without it the call
    // would choose this same function again and never end.
    Fields(f, static_cast<SocialBaseData&>(r));
    f("player_name", r.PlayerName);
    f("profile_picture", r.ProfilePicture);
    f("content", r.Content);
    f("status", r.Status);
    f("badge", r.Badge);
    f("level", r.Level);
}

// --- Requests about teams

struct SuggestTeamsRequest : SocialBaseData {
    std::int64_t Level = 0;
};
template <class F>
void Fields(F& f, SuggestTeamsRequest& r) {
    Fields(f, static_cast<SocialBaseData&>(r));
    f("level", r.Level);
}

struct SearchTeamsRequest : SocialBaseData {
    std::string SearchTerm;
};
template <class F>
void Fields(F& f, SearchTeamsRequest& r) {
    Fields(f, static_cast<SocialBaseData&>(r));
    // The key is shorter than the name of the member.
    f("search", r.SearchTerm);
}

// Joining a team uses this record too, so a field added here is also sent with a request to join.
struct GetTeamRequest : SocialBaseData {
    std::string TeamId;
};
template <class F>
void Fields(F& f, GetTeamRequest& r) {
    Fields(f, static_cast<SocialBaseData&>(r));
    f("team_id", r.TeamId);
}

using JoinTeamRequest = GetTeamRequest;

struct CreateTeamRequest : SocialBaseData {
    int Badge = 0, Capacity = 0;
    std::string Name;
    int RequiredLevel = 0, TeamType = 0;
    // Optional, unlike Name, so that no description can be told from an empty one. The record
    // serves both the creation and the update of a team.
    std::optional<std::string> Description;
};
template <class F>
void Fields(F& f, CreateTeamRequest& r) {
    Fields(f, static_cast<SocialBaseData&>(r));
    f("badge", r.Badge);
    f("capacity", r.Capacity);
    f("name", r.Name);
    f("required_level", r.RequiredLevel);
    f("team_type", r.TeamType);
    f("description", r.Description);
}

using UpdateTeamRequest = CreateTeamRequest;

// Promotes, demotes, kicks, accepts or rejects.
struct TargetMemberRequest : SocialBaseData {
    // The member to act upon. The record does not say which action is meant, so that depends on
    // the endpoint to which it is posted.
    std::string TargetSocialId;
};
template <class F>
void Fields(F& f, TargetMemberRequest& r) {
    Fields(f, static_cast<SocialBaseData&>(r));
    f("target_social_id", r.TargetSocialId);
}

// --- Stats

struct IncrementStatRequest : SocialBaseData {
    // An int, while the value of a stat has 64 bits. A step beyond the range of int fits only into
    // UpdateStatRequest.
    int IncrementValue = 0;
    std::string StatId;
};
template <class F>
void Fields(F& f, IncrementStatRequest& r) {
    Fields(f, static_cast<SocialBaseData&>(r));
    f("incr_val", r.IncrementValue);
    // The same key as for StatMetaId in the other records, despite the shorter name of the member.
    f("stat_meta_id", r.StatId);
}

struct UpdateStatRequest : SocialBaseData {
    std::string StatMetaId;
    // The empty braces give the first enumerator, so a request whose Op was never set is an
    // increment.
    StatOp Op{};
    std::int64_t Val = 0;
};
template <class F>
void Fields(F& f, UpdateStatRequest& r) {
    Fields(f, static_cast<SocialBaseData&>(r));
    f("stat_meta_id", r.StatMetaId);
    f("op", r.Op);
    f("val", r.Val);
}

struct TopStatRequest : SocialBaseData {
    std::string StatMetaId;
    int Limit = 0;
};
template <class F>
void Fields(F& f, TopStatRequest& r) {
    Fields(f, static_cast<SocialBaseData&>(r));
    f("stat_meta_id", r.StatMetaId);
    f("limit", r.Limit);
}

// The part that the rankings of teams and of players share. The two records derived from it add
// whom the entry is about.
struct TopStatEntry {
    std::string Name, StatMetaId;
    std::int64_t ScheduleId = 0;
    std::string Dimension;
    std::int64_t Value = 0;
};
template <class F>
void Fields(F& f, TopStatEntry& r) {
    f("name", r.Name);
    f("stat_meta_id", r.StatMetaId);
    f("schedule_id", r.ScheduleId);
    f("dimension", r.Dimension);
    f("value", r.Value);
}

struct TeamTopStatEntry : TopStatEntry {
    std::optional<TeamResponse> Team;
};
template <class F>
void Fields(F& f, TeamTopStatEntry& r) {
    // The base writes its five keys first, and "team" follows in the same JSON object, not in a
    // nested one.
    Fields(f, static_cast<TopStatEntry&>(r));
    f("team", r.Team);
}

struct PlayerTopStatEntry : TopStatEntry {
    // May be absent, so check it before use. As in the records above, the namespace is needed
    // because the member has the name of its type.
    std::optional<social::Player> Player;
};
template <class F>
void Fields(F& f, PlayerTopStatEntry& r) {
    Fields(f, static_cast<TopStatEntry&>(r));
    f("player", r.Player);
}

using TeamTopStatResponse = std::vector<TeamTopStatEntry>;
using PlayerTopStatResponse = std::vector<PlayerTopStatEntry>;

// --- Co-op events

struct TeamCoopEventRequest : SocialBaseData {
    int CoopEventId = 0;
};
template <class F>
void Fields(F& f, TeamCoopEventRequest& r) {
    Fields(f, static_cast<SocialBaseData&>(r));
    f("coop_event_id", r.CoopEventId);
}

struct TeamCoopEventIncrementRequest : TeamCoopEventRequest {
    std::int64_t Score = 0;
};
template <class F>
void Fields(F& f, TeamCoopEventIncrementRequest& r) {
    // Casts to the direct base, not to SocialBaseData, because that would leave out coop_event_id.
    // The base then adds the common fields itself.
    Fields(f, static_cast<TeamCoopEventRequest&>(r));
    f("score", r.Score);
}

struct TeamCoopEventSetClaimedRequest : TeamCoopEventRequest {
    // TeamCoopEventResponse uses the same two keys: the reward's id stands in its list of rewards,
    // and the schedule's id in the event itself.
    int RewardId = 0, ScheduleId = 0;
};
template <class F>
void Fields(F& f, TeamCoopEventSetClaimedRequest& r) {
    Fields(f, static_cast<TeamCoopEventRequest&>(r));
    f("reward_id", r.RewardId);
    f("schedule_id", r.ScheduleId);
}

struct TeamCoopEventMember {
    std::string SocialId;
    int Score = 0;
    std::optional<social::PlayerInfo> PlayerInfo;
};
template <class F>
void Fields(F& f, TeamCoopEventMember& r) {
    f("social_id", r.SocialId);
    f("score", r.Score);
    f("player_info", r.PlayerInfo);
}

struct TeamCoopEventReward {
    int RewardId = 0;
    std::int64_t Goal = 0;
    bool Claimed = false;
};
template <class F>
void Fields(F& f, TeamCoopEventReward& r) {
    f("reward_id", r.RewardId);
    f("goal", r.Goal);
    f("claimed", r.Claimed);
}

struct TeamCoopEventResponse {
    int Id = 0;
    std::string Name, Description;
    // TotalScore has 64 bits while the score of a single member is an int, so a sum over the
    // members should be formed in 64 bits.
    std::int64_t TotalScore = 0, EndDate = 0;
    std::vector<TeamCoopEventMember> Members;
    std::vector<TeamCoopEventReward> Rewards;
    int ScheduleId = 0;
};
template <class F>
void Fields(F& f, TeamCoopEventResponse& r) {
    f("id", r.Id);
    f("name", r.Name);
    f("description", r.Description);
    f("total_score", r.TotalScore);
    f("end_date", r.EndDate);
    f("members", r.Members);
    f("rewards", r.Rewards);
    f("schedule_id", r.ScheduleId);
}

// --- Wars

struct TeamWarRequest : SocialBaseData {
    std::string TeamWarId;
};
template <class F>
void Fields(F& f, TeamWarRequest& r) {
    Fields(f, static_cast<SocialBaseData&>(r));
    f("team_war_id", r.TeamWarId);
}

struct TeamWarRankingRequest : TeamWarRequest {
    std::optional<std::string> TeamId;
};
template <class F>
void Fields(F& f, TeamWarRankingRequest& r) {
    Fields(f, static_cast<TeamWarRequest&>(r));
    // SkipEmpty leaves the key out when no team is set, so the request then has no team_id at all
    // instead of an empty one.
    f("team_id", r.TeamId).SkipEmpty();
}

// Inherits the optional team, so a ranking of one phase can also be requested without a team_id.
struct TeamWarPhaseRankingRequest : TeamWarRankingRequest {
    int Phase = 0;
};
template <class F>
void Fields(F& f, TeamWarPhaseRankingRequest& r) {
    Fields(f, static_cast<TeamWarRankingRequest&>(r));
    f("phase", r.Phase);
}

// Derives from TeamWarRequest and not from a ranking request, so it names no team.
struct TeamWarAddScoreRequest : TeamWarRequest {
    std::int64_t Score = 0;
    int Phase = 0;
};
template <class F>
void Fields(F& f, TeamWarAddScoreRequest& r) {
    Fields(f, static_cast<TeamWarRequest&>(r));
    f("score", r.Score);
    f("phase", r.Phase);
}

struct WarTeamPhase {
    std::string TeamId;
    std::int64_t PhaseScore = 0;
    std::string MvpSocialId;
};
template <class F>
void Fields(F& f, WarTeamPhase& r) {
    f("team_id", r.TeamId);
    f("phase_score", r.PhaseScore);
    f("mvp_social_id", r.MvpSocialId);
}

struct WarPhase {
    int Phase = 0;
    // Remains a text: only the start and the end of the whole war have a function that converts
    // them.
    std::string PhaseEndsAt;
    // Either side may be absent, so check each of them before use.
    std::optional<WarTeamPhase> Mine, Enemy;
};
template <class F>
void Fields(F& f, WarPhase& r) {
    f("phase", r.Phase);
    f("phase_ends_at", r.PhaseEndsAt);
    f("mine", r.Mine);
    f("enemy", r.Enemy);
}

struct WarState {
    // The dates stay as the server wrote them, and EndDateUtc and StartDateUtc parse them anew at
    // each call.
    std::string EndDate, Phase1StartDate, MyTeamId, EnemyTeamId;
    std::vector<WarPhase> Phases;
    std::string Outcome;

    // The start of the year 1 if the text is no date.
    DateTime EndDateUtc() const;
    // Taken from the start of phase 1, as the record has no separate start of the war.
    DateTime StartDateUtc() const;
    // A war without an outcome is still running, like one marked "unfinished". Any other text
    // counts as finished, even one that this code does not know.
    bool IsFinished() const { return !Outcome.empty() && Outcome != "unfinished"; }
};
template <class F>
void Fields(F& f, WarState& r) {
    f("end_date", r.EndDate);
    f("phase_1_start_date", r.Phase1StartDate);
    f("my_team_id", r.MyTeamId);
    f("enemy_team_id", r.EnemyTeamId);
    f("phases", r.Phases);
    f("outcome", r.Outcome);
}

struct TeamWarStateResponse {
    // Empty if the answer has no state, which differs from a state whose fields are all empty.
    std::optional<WarState> State;
};
template <class F>
void Fields(F& f, TeamWarStateResponse& r) {
    f("state", r.State);
}

// An entry has no rank of its own; a reader can go only by its place in the board or by its score.
struct WarRankingEntry {
    std::string SocialId;
    std::int64_t Score = 0;
};
template <class F>
void Fields(F& f, WarRankingEntry& r) {
    f("social_id", r.SocialId);
    f("score", r.Score);
}

struct WarRanking {
    std::vector<WarRankingEntry> Board;
};
template <class F>
void Fields(F& f, WarRanking& r) {
    f("board", r.Board);
}

struct TeamWarRankingResponse {
    // The entries lie two levels deep, in "board" inside "ranking". A missing ranking stays
    // distinct from one with an empty board.
    std::optional<WarRanking> Ranking;
};
template <class F>
void Fields(F& f, TeamWarRankingResponse& r) {
    f("ranking", r.Ranking);
}

}  // namespace social
