/*
 * Turns server records into member and team values, answers questions about them from memory, and
 * sends the actions a player takes on a team or a member. Lookups read the held lists and make no
 * request. Actions go through TeamService, and those wrapped in OrNeutral run on the scope of
 * The<Social>() and trade a failure for a logged neutral value. Joining and updating write the
 * server's answer back into the same Team. The other actions leave held objects as they were.
 */
#include "services/social/teams/team.h"

#include <algorithm>

#include "services/social/core/failure_policy.h"
#include "services/social/core/social.h"
#include "services/social/teams/team_service.h"

namespace social {
namespace {

constexpr std::string_view TeamTag = "Team", MemberTag = "TeamMember";

template <class T>
Task<T> OrNeutral(Task<T> operation, std::string_view tag, std::string logText) {
    return Logged(The<Social>().Life, std::move(operation), {tag, std::move(logText)});
}

// A closed range over the numeric order of the roles, so inserting or reordering roles changes who
// counts as joined. REQUESTED falls outside it, and so does a number from the server below MEMBER
// or above LEADER.
bool HasJoined(const TeamMember& member) {
    return member.Role >= TeamMemberRole::MEMBER && member.Role <= TeamMemberRole::LEADER;
}

// A missing stat and a stat whose value is 0 both give 0. A caller who must tell them apart uses
// GetStat and tests for null.
std::int64_t ValueOf(const auto* stat) { return stat ? stat->Value : 0; }

}  // namespace

// Hands on the service's task without OrNeutral, so a failure reaches the awaiting caller, unlike
// in Team::UpdateStatAsync.
Task<bool> Player::UpdateStatAsync(std::string statMetaId, StatOp op, std::int64_t val) {
    return TeamService::UpdatePlayerStatAsync(statMetaId, op, val);
}

// --- Members

TeamMember TeamMember::FromServerModel(const TeamMemberResponse& serverModel) {
    // Must come before the dereference below. When a list is converted, one member without player
    // data makes the whole conversion fail.
    if (!serverModel.PlayerInfo) Fail("The member '{}' has no player data.", serverModel.SocialId);
    const PlayerInfo& player = *serverModel.PlayerInfo;
    return {.Id = serverModel.SocialId,
            .Name = player.PlayerName,
            .Score = serverModel.Score,
            .Helps = serverModel.Helps,
            .Role = static_cast<TeamMemberRole>(serverModel.Role),
            .Badge = player.Badge,
            .ProfilePicture = player.ProfilePicture,
            .Status = player.Status,
            .Level = player.Level,
            .IsOnline = player.IsOnline,
            .LastSeen = player.LastSeen,
            .Stats = serverModel.Stats};
}

std::int64_t TeamMember::GetStatValue(std::string_view statMetaId) const { return ValueOf(GetStat(statMetaId)); }

// Fields not named here, such as Team, keep the defaults of Player, so the profile does not tell
// which team the member is in.
Player TeamMember::GetProfile() const {
    return {.PlayerName = Name,
            .SocialId = Id,
            .ProfilePicture = ProfilePicture,
            .Status = Status,
            .Badge = Badge,
            .Level = Level};
}

Task<bool> TeamMember::PromoteMemberAsync() const {
    return OrNeutral(TeamService::PromoteMemberAsync(Id), MemberTag, "Failed to promote member: ");
}

Task<bool> TeamMember::DemoteMemberAsync() const {
    return OrNeutral(TeamService::DemoteMemberAsync(Id), MemberTag, "Failed to demote member: ");
}

// --- Teams

std::vector<TeamMember> Team::GetTeamMembers() const {
    std::vector<TeamMember> joined;
    std::ranges::copy_if(Members, std::back_inserter(joined), HasJoined);
    return joined;
}

bool Team::IsMember() const {
    const std::string socialId = The<Social>().GetPlayer().SocialId;
    // The id is tested first so that an empty one cannot match a member whose own Id is empty. A
    // player whose request is still pending is found in Members but gives false.
    return !socialId.empty() && std::ranges::any_of(Members, [&](const TeamMember& member) {
        return member.Id == socialId && HasJoined(member);
    });
}

// The result points into TeamStat, so it must not be kept after TeamStat is replaced or the Team
// is gone.
const Objective* Team::GetStat(std::string_view statMetaId) const {
    if (!TeamStat || statMetaId.empty()) return nullptr;
    const auto found = std::ranges::find(TeamStat->CurrentObjectives, statMetaId, &Objective::Id);
    return found == TeamStat->CurrentObjectives.end() ? nullptr : &*found;
}

std::int64_t Team::GetStatValue(std::string_view statMetaId) const { return ValueOf(GetStat(statMetaId)); }

Task<bool> Team::JoinAsync(Scope&) {
    // The handler takes TeamOperationException alone; another type of exception passes on to the
    // awaiting caller.
    try {
        TeamService::UpdateFromResponse(co_await TeamService::JoinTeamAsync(Id), *this);
        co_return true;
    } catch (const TeamOperationException& error) {
        OrrivantLog::LogError(TeamTag, fmt::format("Failed to join team: {}", error.what()));
    }
    co_return false;
}

// The service wants the capacity second, not last. Capacity, level and badge are all int, so a
// swapped pair would still compile.
Task<bool> Team::UpdateTeamInfoAsync(Scope&, std::string name, int requiredLevel, TeamType teamType,
                                     std::optional<std::string> description, int badgeId, int capacity) {
    TeamService::UpdateFromResponse(
        co_await TeamService::UpdateTeamAsync(name, capacity, requiredLevel, teamType, description, badgeId), *this);
    co_return true;
}

Task<bool> Team::LeaveAsync() { return OrNeutral(TeamService::LeaveTeamAsync(), TeamTag, "Failed to leave team: "); }

Task<bool> Team::KickMemberAsync(const TeamMember& member) {
    return OrNeutral(TeamService::KickMemberAsync(member.Id), TeamTag, "Failed to kick member: ");
}

Task<std::vector<TeamMember>> Team::GetJoinRequestsAsync() {
    return OrNeutral(TeamService::GetJoinRequestsAsync(), TeamTag, "Failed to get join requests: ");
}

Task<bool> Team::AcceptJoinRequestAsync(std::string requestingSocialId) {
    return OrNeutral(TeamService::AcceptJoinRequestAsync(requestingSocialId), TeamTag,
                     "Failed to accept join request: ");
}

Task<bool> Team::RejectJoinRequestAsync(std::string requestingSocialId) {
    return OrNeutral(TeamService::RejectJoinRequestAsync(requestingSocialId), TeamTag,
                     "Failed to reject join request: ");
}

Task<bool> Team::IncrementStatAsync(int incrementValue, std::string statId) {
    return OrNeutral(TeamService::IncrementStatAsync(incrementValue, statId), TeamTag,
                     "Error incrementing objective: ");
}

Task<bool> Team::UpdateStatAsync(std::string statMetaId, StatOp op, std::int64_t val) {
    return OrNeutral(TeamService::UpdateTeamStatAsync(statMetaId, op, val), TeamTag, "Error updating team stat: ");
}

}  // namespace social
