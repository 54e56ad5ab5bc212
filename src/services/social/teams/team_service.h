// The requests about teams. A failure is a TeamOperationException. An operation without a record gives true, and one
// with a record gives nothing if the server's body was empty. Who may do what is for the server to decide.
#pragma once

#include "base/tasks/signal.h"
#include "services/social/core/errors.h"
#include "services/social/teams/team.h"

namespace social {

struct JoinAcceptMessage;
struct MemberLeftMessage;
struct MemberRoleUpdatedMessage;

// The chat raises these. Reach them as The<TeamEvents>().
struct TeamEvents {
    Signal<> OnTeamJoined;  // the player's request was accepted
    Signal<> OnDispose;     // just before OnPlayerKicked: whoever holds something of the team lets it go
    Signal<> OnPlayerKicked;
    Signal<const JoinAcceptMessage&> OnMemberJoined;  // another player
    Signal<const MemberLeftMessage&> OnMemberLeft;
    Signal<const MemberRoleUpdatedMessage&> OnMemberRoleUpdated;
};

namespace TeamService {

inline void TriggerTeamJoined() { The<TeamEvents>().OnTeamJoined.Raise(); }
inline void TriggerDispose() { The<TeamEvents>().OnDispose.Raise(); }
inline void TriggerPlayerKicked() { The<TeamEvents>().OnPlayerKicked.Raise(); }
inline void TriggerMemberJoined(const JoinAcceptMessage& message) { The<TeamEvents>().OnMemberJoined.Raise(message); }
inline void TriggerMemberLeft(const MemberLeftMessage& message) { The<TeamEvents>().OnMemberLeft.Raise(message); }
inline void TriggerMemberRoleUpdated(const MemberRoleUpdatedMessage& message) {
    The<TeamEvents>().OnMemberRoleUpdated.Raise(message);
}

// Both fail without a response, or if a member lacks player data. The team is then unchanged.
Team FromTeamResponse(const std::optional<TeamResponse>& response);
void UpdateFromResponse(const std::optional<TeamResponse>& response, Team& team);  // keeps id, count, country and stats

Task<std::optional<Player>> GetPlayerAsync();
Task<std::string> GetMyTeamIdAsync();  // empty without a team, and after a failure
Task<bool> IsServerHealthyAsync();     // never fails

Task<TeamsListResponse> GetTeamsAsync(std::string searchTerm);  // an empty term asks for suggestions
Task<std::optional<TeamResponse>> GetTeamAsync(std::string teamId);
Task<std::optional<TeamResponse>> CreateTeamAsync(std::string name, int capacity, int requiredLevel, TeamType teamType,
                                                  int badge, std::optional<std::string> description);
Task<std::optional<TeamResponse>> UpdateTeamAsync(std::string name, int capacity, int requiredLevel, TeamType teamType,
                                                  std::optional<std::string> description, int badge);
Task<std::optional<TeamResponse>> JoinTeamAsync(std::string teamId);
Task<bool> LeaveTeamAsync();

Task<bool> PromoteMemberAsync(std::string targetSocialId);
Task<bool> DemoteMemberAsync(std::string targetSocialId);
Task<bool> KickMemberAsync(std::string targetSocialId);
Task<std::vector<TeamMember>> GetJoinRequestsAsync();
Task<std::vector<std::string>> GetPlayerJoinRequestsAsync();  // the ids of the teams that the player has asked
Task<bool> AcceptJoinRequestAsync(std::string targetSocialId);
Task<bool> RejectJoinRequestAsync(std::string targetSocialId);

Task<bool> IncrementStatAsync(int incrementValue, std::string statId);
Task<bool> UpdateTeamStatAsync(std::string statMetaId, StatOp op, std::int64_t val);
Task<bool> UpdatePlayerStatAsync(std::string statMetaId, StatOp op, std::int64_t val);
Task<TeamTopStatResponse> GetTeamTopStatAsync(std::string statMetaId, int limit);
Task<PlayerTopStatResponse> GetPlayerTopStatAsync(std::string statMetaId, int limit);

Task<std::optional<TeamCoopEventResponse>> GetTeamCoopEventAsync(int coopEventId);
Task<bool> IncrementTeamCoopEventAsync(int coopEventId, int score);
Task<bool> SetTeamCoopEventClaimedAsync(int coopEventId, int rewardId, int scheduleId);
Task<std::optional<TeamCoopEventResponse>> CheckTeamCoopEventRewardsAsync();

Task<std::optional<WarState>> GetWarStateAsync(std::string teamWarId);
Task<std::optional<WarRanking>> GetWarRankingAsync(std::string teamWarId, std::optional<std::string> teamId);
Task<std::optional<WarRanking>> GetWarPhaseRankingAsync(std::string teamWarId, int phase,
                                                        std::optional<std::string> teamId);
Task<bool> AddWarScoreAsync(std::string teamWarId, std::int64_t score, int phase);

}  // namespace TeamService
}  // namespace social
