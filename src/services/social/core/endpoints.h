// Every path of the social proxy, for both environments. The development server uses this table too.
#pragma once

#include <string_view>

namespace social {

// A remote value in seconds, which is read for each request.
struct TimeOutKey {
    std::string_view Key;  // empty: no time-out
    int Default = 0;
};

// Holds no host: PostJson asks for the host of the environment at each request, so one constant
// serves both. Path and time-out stay together, and a caller cannot combine them wrongly.
struct SocialEndpoint {
    std::string_view Path;  // below Api; a * stands for one escaped segment
    TimeOutKey TimeOut = {};
};

namespace SocialConst {

// PostJson puts this between the host and the endpoint's path, so "/team/join" is requested as
// "/proxy/api/v1/team/join". The paths below must therefore start with a slash and leave this
// prefix out.
constexpr std::string_view Api = "/proxy/api/v1";
constexpr std::string_view ChatEp = "/chat_server/api/v1";        // on the chat host
// With ChatEp in front, the path on the chat host is "/chat_server/api/v1/ws/es".
constexpr std::string_view ChatSocketPath = "/ws/es";             // below ChatEp
constexpr std::string_view ReportPath = "/report_server/report";  // on the report host
// The function ReportURL in rest.cpp has the same name and returns the live-ops host with this
// path, or an empty text without a host.
constexpr std::string_view ReportURL = "/social";                 // on the live-ops host

// One remote key covers a whole group, so a changed value affects each endpoint that names the
// constant. The number is the default in seconds. SecondsOf turns a negative remote value into 0,
// the same as no time-out.
constexpr TimeOutKey TeamTimeOut{"team_base_timeout", 30};
constexpr TimeOutKey InboxTimeOut{"inbox_base_timeout", 30};
constexpr TimeOutKey TournamentTimeOut{"tournament_base_timeout", 30};

// Has a key of its own with a default of 5 seconds, apart from the three group values.
constexpr SocialEndpoint PlayerEp{"/player", {"social_player_timeout", 5}};
// The same path as PlayerEp, but with the patience of team requests: 30 seconds by default instead
// of 5. A change of the path in PlayerEp reaches both.
constexpr SocialEndpoint TeamPlayerEp{PlayerEp.Path, TeamTimeOut};
// With the path alone, TimeOut keeps its empty key, and SecondsOf returns 0 without reading a
// remote value.
constexpr SocialEndpoint PlayerUp{"/player/save"};
// PostJson puts its segment in place of the star: 42 gives "/player/42/detail". Only the first
// star is replaced, so a path can have just one. The segment must not be empty, or
// "/player//detail" remains.
constexpr SocialEndpoint GetPlayerWithSocialIDEp{"/player/*/detail"};

// The star takes the segment here too, so a caller has to pass one to PostJson.
constexpr SocialEndpoint PlayerScoreEp{"/leaderboard/*/score"};
constexpr SocialEndpoint BoardEp{"/leaderboard/get_board_ext"};
constexpr SocialEndpoint EventGroupEp{"/leaderboard/get_group"};
constexpr SocialEndpoint UserEp{"/leaderboard/get_user"};
constexpr SocialEndpoint HonorWallEp{"/honorwall"};
constexpr SocialEndpoint HonorWallGrantEp{"/honorwall/grant"};
constexpr SocialEndpoint GetInboxEp{"/inbox/get", InboxTimeOut};
constexpr SocialEndpoint InboxReadEp{"/inbox/mark_as_read", InboxTimeOut};

constexpr SocialEndpoint TournamentInit{"/tournament/init"};
// The two score requests have separate keys and a default of 5 seconds, so they can be tuned
// without touching the 30 seconds of the other tournament requests.
constexpr SocialEndpoint TournamentAddScoreEp{"/tournament/score", {"tournament_add_score_timeout", 5}};
constexpr SocialEndpoint TournamentAddScoresEp{"/tournament/scores", {"tournament_add_scores_timeout", 5}};
constexpr SocialEndpoint TournamentsAll{"/tournament/all", TournamentTimeOut};
constexpr SocialEndpoint TournamentsMine{"/tournament/mine", TournamentTimeOut};
constexpr SocialEndpoint TournamentsResult{"/tournament/result", TournamentTimeOut};
constexpr SocialEndpoint TournamentGetBoardEp{"/tournament/get_board", TournamentTimeOut};
constexpr SocialEndpoint TournamentJoinEp{"/tournament/join", TournamentTimeOut};
constexpr SocialEndpoint TournamentClaimEp{"/tournament/result/claim", TournamentTimeOut};
constexpr SocialEndpoint TournamentRefreshEp{"/tournament/refresh", TournamentTimeOut};
constexpr SocialEndpoint TournamentGetStatesEp{"/tournament/states", TournamentTimeOut};
constexpr SocialEndpoint TournamentAddMatchEp{"/tournament/add_match", TournamentTimeOut};
constexpr SocialEndpoint TournamentListMatchesEp{"/tournament/list_matches", TournamentTimeOut};

constexpr SocialEndpoint GetTeamsEp{"/team/suggest", TeamTimeOut};
constexpr SocialEndpoint SearchTeamsEp{"/team/search", TeamTimeOut};
constexpr SocialEndpoint GetTeamDetailEp{"/team/detail", TeamTimeOut};
constexpr SocialEndpoint JoinTeamEp{"/team/join", TeamTimeOut};
constexpr SocialEndpoint CreateTeamEp{"/team/create", TeamTimeOut};
constexpr SocialEndpoint UpdateTeamEp{"/team/update", TeamTimeOut};
constexpr SocialEndpoint LeaveTeamEp{"/team/leave", TeamTimeOut};
constexpr SocialEndpoint PromoteTeamMemberEp{"/team/promote_member", TeamTimeOut};
constexpr SocialEndpoint DemoteTeamMemberEp{"/team/demote_member", TeamTimeOut};
constexpr SocialEndpoint KickTeamMemberEp{"/team/kick_member", TeamTimeOut};
constexpr SocialEndpoint AcceptJoinEp{"/team/accept", TeamTimeOut};
constexpr SocialEndpoint RejectJoinEp{"/team/reject", TeamTimeOut};
constexpr SocialEndpoint JoinRequestsEp{"/team/join_requests", TeamTimeOut};
constexpr SocialEndpoint PlayerJoinRequestsEp{"/team/player_join_requests", TeamTimeOut};

// The player statistics in this group also follow team_base_timeout, not social_player_timeout.
constexpr SocialEndpoint IncrementStatEp{"/team/stat/increment", TeamTimeOut};
constexpr SocialEndpoint UpdateTeamStatEp{"/team/update_stat", TeamTimeOut};
constexpr SocialEndpoint UpdatePlayerStatEp{"/player/update_stat", TeamTimeOut};
constexpr SocialEndpoint TeamTopStatEp{"/team/top_stat", TeamTimeOut};
constexpr SocialEndpoint PlayerTopStatEp{"/player/top_stat", TeamTimeOut};

// Cooperative events and team wars share the team key as well. Raising it for a slow ranking also
// lengthens the wait for joining or leaving a team.
constexpr SocialEndpoint TeamCoopEventEp{"/team_coop_event", TeamTimeOut};
constexpr SocialEndpoint TeamCoopEventIncrementEp{"/team_coop_event/increment", TeamTimeOut};
constexpr SocialEndpoint TeamCoopEventSetClaimedEp{"/team_coop_event/set_claimed", TeamTimeOut};
constexpr SocialEndpoint TeamCoopEventCheckRewardsEp{"/team_coop_event/check_rewards", TeamTimeOut};
constexpr SocialEndpoint TeamWarStateEp{"/team_war/state", TeamTimeOut};
constexpr SocialEndpoint TeamWarRankingEp{"/team_war/ranking", TeamTimeOut};
constexpr SocialEndpoint TeamWarPhaseRankingEp{"/team_war/phase_ranking", TeamTimeOut};
constexpr SocialEndpoint TeamWarAddScoreEp{"/team_war/add_score", TeamTimeOut};

// Only the development server knows these.
constexpr SocialEndpoint DropSocketsEp{"/development/drop_sockets"};
constexpr SocialEndpoint EndRunEp{"/development/end_run"};

}  // namespace SocialConst
}  // namespace social
