// Players and their teams.
#include "server/social/answers.h"

namespace social {
namespace {

using enum TeamMemberRole;

// --- Players

Player GetOwnPlayer(Call& call, Empty) {
    // Reading one's own player renews the time, while saving it does not.
    call.Me.LastSeen = Now();
    return Shown(call, call.Me);
}

Player GetOtherPlayer(Call& call, Empty) { return Shown(call, call.World.PlayerWithId(call.Segment)); }

Player SavePlayer(Call& call, PlayerUpdateRequest request) {
    // All six fields are copied whether they changed or not, so the client has to send the values
    // it wants to keep. The country, the ids and the scores cannot be changed this way.
    call.Me.PlayerName = request.PlayerName;
    call.Me.ProfilePicture = request.ProfilePicture;
    call.Me.Content = request.Content;
    call.Me.Status = request.Status;
    call.Me.Badge = request.Badge;
    call.Me.Level = request.Level;
    return Shown(call, call.Me);
}

// --- Teams

void Remove(SavedTeam& team, const std::string& socialId) {
    // The id is captured by copy on purpose. Reject and Kick pass the id inside the very record
    // that is erased, and erase_if moves records while it compares.
    std::erase_if(team.Members, [socialId](const SavedMember& member) { return member.SocialId == socialId; });
}

// It withdraws all requests of the player.
void AddMember(Call& call, SavedTeam& team, const std::string& socialId, TeamMemberRole role) {
    // The loop reaches this team as well, so an accepted applicant is not listed twice. References
    // to the player's old records are invalid afterwards.
    for (SavedTeam& asked : call.World.State.Teams) Remove(asked, socialId);
    team.Members.push_back({.SocialId = socialId, .Role = role});
}

bool HasRoom(const SavedTeam& team) { return std::ssize(MembersOf(team)) < team.Capacity; }

JoinRequestData Named(const SavedPlayer& player) { return {player.SocialId, player.PlayerName, player.ProfilePicture}; }

MemberActionData ActionOn(Call& call, const std::string& targetId) {
    // The target is looked up among all players, not in the team, so this still works after Reject
    // or Kick has removed the record.
    const SavedPlayer& target = call.World.PlayerWithId(targetId);
    return {Named(call.Me), target.SocialId, target.PlayerName, target.ProfilePicture};
}

// Tells the team's chat, and the player whom it concerns.
void Announce(Call& call, SavedTeam& team, const std::string& concernedId, const char* payloadType,
              MessagePayload payload) {
    // A player who was kicked, was rejected or has left is no longer in the team's list at this
    // point, hence the separate message.
    call.World.SendToPlayer(concernedId, call.World.Publish(team, call.Me, payloadType, std::move(payload)));
}

void SetRole(Call& call, SavedTeam& team, SavedMember& member, TeamMemberRole role) {
    // The change is recorded before the role is overwritten, or the old role would be lost. A
    // member made co-leader is announced as 1 to 2.
    const MemberRoleUpdatedData change{ActionOn(call, member.SocialId), team.TeamId, static_cast<int>(member.Role),
                                       static_cast<int>(role)};
    member.Role = role;
    Announce(call, team, member.SocialId, "member_role_updated", {.MemberRoleUpdated = change});
}

void Configure(Call& call, SavedTeam& team, const CreateTeamRequest& request) {
    // Leaving out the team itself lets an update keep its name. The comparison is exact, so "Owls"
    // and "owls" can both exist.
    const auto hasName = [&](const SavedTeam& other) { return &other != &team && other.Name == request.Name; };
    // All checks come before the first assignment, so a refused update leaves the team as it was.
    Require(!Trimmed(request.Name).empty(), 400, "the team needs a name");
    Require(std::ranges::none_of(call.World.State.Teams, hasName), 409, "the name is taken");
    // A team of 4 cannot shrink to 3 places. A new team has no members yet, so the lower bound of
    // 1 applies.
    Require(request.Capacity >= std::max<std::ptrdiff_t>(std::ssize(MembersOf(team)), 1), 400,
            "the capacity is too small");
    Require(!NameOf(static_cast<TeamType>(request.TeamType)).empty(), 400, "there is no such type of team");
    team.Name = request.Name;
    team.Badge = request.Badge;
    team.Capacity = request.Capacity;
    team.RequiredLevel = request.RequiredLevel;
    team.TeamType = request.TeamType;
    // A request without a description clears the old one.
    team.Description = request.Description.value_or("");
}

std::vector<TeamResponse> TeamsThat(Call& call, auto fits) {
    std::vector<TeamResponse> teams;
    for (const SavedTeam& team : call.World.State.Teams) {
        if (fits(team)) teams.push_back(Shown(call, team));
    }
    return teams;
}

std::vector<TeamResponse> SuggestTeams(Call& call, SuggestTeamsRequest request) {
    // The level comes from the request, whereas JoinTeam checks the saved one, so a suggested team
    // can still refuse the player.
    return TeamsThat(call, [&](const SavedTeam& team) { return HasRoom(team) && team.RequiredLevel <= request.Level; });
}

std::vector<TeamResponse> SearchTeams(Call& call, SearchTeamsRequest request) {
    return TeamsThat(call, [&](const SavedTeam& team) {
        // Case is ignored, and an empty search term is found in every name.
        return LowerCase(team.Name).find(LowerCase(request.SearchTerm)) != std::string::npos;
    });
}

TeamResponse GetTeam(Call& call, GetTeamRequest request) { return Shown(call, call.World.TeamWithId(request.TeamId)); }

TeamResponse CreateTeam(Call& call, CreateTeamRequest request) {
    Require(!call.World.TeamOf(call.Me.SocialId), 409, "you are in a team");
    // The team stays a local until it is complete, so a refusal in Configure leaves nothing behind
    // and uses up no number.
    SavedTeam team;
    Configure(call, team, request);
    // Messages draw on the same counter, so the numbers of the teams can have gaps.
    team.TeamId = fmt::format("t{}", ++call.World.State.LastNumber);
    team.Country = call.Me.Country;
    AddMember(call, team, call.Me.SocialId, LEADER);
    return Shown(call, call.World.State.Teams.emplace_back(std::move(team)));
}

TeamResponse UpdateTeam(Call& call, UpdateTeamRequest request) {
    // COLEADER is the lowest role that may do this, so the leader may too.
    SavedTeam& team = OwnTeam(call, COLEADER);
    Configure(call, team, request);
    return Shown(call, team);
}

TeamResponse JoinTeam(Call& call, JoinTeamRequest request) {
    const std::string& me = call.Me.SocialId;
    SavedTeam& team = call.World.TeamWithId(request.TeamId);
    Require(!call.World.TeamOf(me), 409, "you are in a team");
    // Room and level are checked for every type of team, so a full team takes no applications
    // either.
    Require(HasRoom(team), 409, "the team is full");
    Require(call.Me.Level >= team.RequiredLevel, 403, "your level is too low");
    if (static_cast<TeamType>(team.TeamType) == TeamType::OPEN) {
        AddMember(call, team, me, MEMBER);
        // No member has accepted the player, so none is named.
        Announce(call, team, me, "join_accept",
                 {.JoinAccept = JoinAcceptData{{}, me, call.Me.PlayerName, call.Me.ProfilePicture}});
    } else if (!FindMember(team, me)) {
        // The role is left at its default, REQUESTED. A player can apply to several teams, but a
        // second request to the same one adds nothing and is not announced.
        team.Members.push_back({.SocialId = me});
        Announce(call, team, me, "join_request", {.JoinRequest = Named(call.Me)});
    }
    return Shown(call, team);
}

TeamResponse LeaveTeam(Call& call, Empty) {
    SavedTeam& team = OwnTeam(call);
    // The role has to be read before the record is removed.
    const bool wasLeader = OwnMember(call).Role == LEADER;
    Remove(team, call.Me.SocialId);
    Announce(call, team, call.Me.SocialId, "member_left", {.MemberLeft = MemberLeftData{Named(call.Me), team.TeamId}});

    const std::vector<SavedMember> rest = MembersOf(team);
    // `rest` holds copies with the oldest member first, so FindMember fetches the real record for
    // the new role.
    if (wasLeader && !rest.empty()) SetRole(call, team, *FindMember(team, rest.front().SocialId), LEADER);
    // The answer is made before the team may be erased, because `team` is not valid after that.
    // The erasure compares with the id in this copy for the same reason.
    const TeamResponse left = Shown(call, team);
    if (rest.empty())
        std::erase_if(call.World.State.Teams, [&](const SavedTeam& other) { return other.TeamId == left.TeamId; });
    return left;
}

SavedMember& TargetIn(SavedTeam& team, const TargetMemberRequest& request, TeamMemberRole lowest,
                      TeamMemberRole highest) {
    SavedMember* const target = FindMember(team, request.TargetSocialId);
    Require(target, 404, "there is no such member or applicant");
    // The roles are compared by rank, with REQUESTED below MEMBER. Equal bounds allow one role
    // alone. The reference returned holds until the member list changes.
    Require(target->Role >= lowest && target->Role <= highest, 403, "this player's role does not allow it");
    return *target;
}

TeamResponse Accept(Call& call, TargetMemberRequest request) {
    SavedTeam& team = OwnTeam(call, COLEADER);
    // Called for its checks alone, since AddMember replaces the applicant's record.
    TargetIn(team, request, REQUESTED, REQUESTED);
    // Others may have joined since the player applied, so the room is checked again.
    Require(HasRoom(team), 409, "the team is full");
    AddMember(call, team, request.TargetSocialId, MEMBER);
    Announce(call, team, request.TargetSocialId, "join_accept", {.JoinAccept = ActionOn(call, request.TargetSocialId)});
    return Shown(call, team);
}

TeamResponse Reject(Call& call, TargetMemberRequest request) {
    SavedTeam& team = OwnTeam(call, COLEADER);
    Remove(team, TargetIn(team, request, REQUESTED, REQUESTED).SocialId);
    // The applicant's record is gone by now, so the id comes from the request.
    Announce(call, team, request.TargetSocialId, "join_reject", {.JoinReject = ActionOn(call, request.TargetSocialId)});
    return Shown(call, team);
}

TeamResponse Kick(Call& call, TargetMemberRequest request) {
    SavedTeam& team = OwnTeam(call, COLEADER);
    // The leader may kick co-leaders and members, a co-leader just members. The caller's own role
    // is above the range in both cases, so nobody can kick themselves or the leader.
    Remove(team, TargetIn(team, request, MEMBER, OwnMember(call).Role == LEADER ? COLEADER : MEMBER).SocialId);
    Announce(call, team, request.TargetSocialId, "kick", {.Kick = ActionOn(call, request.TargetSocialId)});
    return Shown(call, team);
}

// A co-leader who is promoted changes places with the leader.
TeamResponse Promote(Call& call, TargetMemberRequest request) {
    SavedTeam& team = OwnTeam(call, LEADER);
    SavedMember& target = TargetIn(team, request, MEMBER, COLEADER);
    // A member becomes co-leader, and a co-leader becomes leader.
    SetRole(call, team, target, target.Role == MEMBER ? COLEADER : LEADER);
    // SetRole has already changed the target, so this asks for the new role. The caller steps down
    // here, which keeps the team at one leader.
    if (target.Role == LEADER) SetRole(call, team, OwnMember(call), COLEADER);
    return Shown(call, team);
}

TeamResponse Demote(Call& call, TargetMemberRequest request) {
    SavedTeam& team = OwnTeam(call, LEADER);
    // A co-leader is the one role that can be demoted. The leader cannot step down this way and
    // leave the team without one.
    SetRole(call, team, TargetIn(team, request, COLEADER, COLEADER), MEMBER);
    return Shown(call, team);
}

std::vector<TeamMemberResponse> ListJoinRequests(Call& call, Empty) {
    // Applicants are visible to the leader and the co-leaders.
    const SavedTeam& team = OwnTeam(call, COLEADER);
    std::vector<TeamMemberResponse> requests;
    for (const SavedMember& member : team.Members) {
        if (member.Role == REQUESTED) requests.push_back(Shown(call, team, member));
    }
    return requests;
}

std::vector<TeamMemberResponse> ListOwnJoinRequests(Call& call, Empty) {
    std::vector<TeamMemberResponse> requests;
    // The player needs no team for this. Applications are stored with the teams, so all of them
    // are searched.
    for (SavedTeam& team : call.World.State.Teams) {
        const SavedMember* const member = FindMember(team, call.Me.SocialId);
        if (member && member->Role == REQUESTED) requests.push_back(Shown(call, team, *member));
    }
    return requests;
}

using namespace SocialConst;
constexpr SocialRoute Routes[] = {
    {PlayerEp, With<GetOwnPlayer>},
    {PlayerUp, With<SavePlayer>},
    {GetPlayerWithSocialIDEp, With<GetOtherPlayer>},
    {GetTeamsEp, With<SuggestTeams>},
    {SearchTeamsEp, With<SearchTeams>},
    {GetTeamDetailEp, With<GetTeam>},
    {CreateTeamEp, With<CreateTeam>},
    {UpdateTeamEp, With<UpdateTeam>},
    {JoinTeamEp, With<JoinTeam>},
    {LeaveTeamEp, With<LeaveTeam>},
    {AcceptJoinEp, With<Accept>},
    {RejectJoinEp, With<Reject>},
    {KickTeamMemberEp, With<Kick>},
    {PromoteTeamMemberEp, With<Promote>},
    {DemoteTeamMemberEp, With<Demote>},
    {JoinRequestsEp, With<ListJoinRequests>},
    {PlayerJoinRequestsEp, With<ListOwnJoinRequests>},
};

}  // namespace

std::span<const SocialRoute> TeamRoutes() { return Routes; }

}  // namespace social
