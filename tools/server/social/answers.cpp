#include "server/social/answers.h"

namespace social {

using enum TeamMemberRole;

void Require(bool holds, int status, const char* reason) {
    if (!holds) throw Refusal(status, reason);
}
void RequireSample(int id) { Require(id == SampleId, 404, "there is nothing with this id"); }

std::int64_t EndOfToday() { return (Now() / DaySeconds + 1) * DaySeconds; }
std::string DateText(std::int64_t seconds) { return ToText(FromUnixSeconds(static_cast<double>(seconds))); }

PlayerInfo InfoOf(Call& call, const std::string& socialId) {
    const SavedPlayer& player = call.World.PlayerWithId(socialId);
    return {.PlayerName = player.PlayerName,
            .ProfilePicture = player.ProfilePicture,
            .Status = player.Status,
            .Badge = player.Badge,
            .Country = player.Country,
            .Level = player.Level,
            .IsOnline = call.World.IsOnline(socialId),
            .LastSeen = player.LastSeen};
}

TeamMemberResponse Shown(Call& call, const SavedTeam& team, const SavedMember& member) {
    return {.Helps = member.Helps,
            .PlayerInfo = InfoOf(call, member.SocialId),
            .Role = static_cast<int>(member.Role),
            .SocialId = member.SocialId,
            .TeamId = team.TeamId,
            .Stats = call.World.PlayerWithId(member.SocialId).Stats};
}

std::vector<SavedMember> MembersOf(const SavedTeam& team) {
    std::vector<SavedMember> members = team.Members;
    std::erase_if(members, [](const SavedMember& member) { return member.Role == REQUESTED; });
    return members;
}

TeamResponse Shown(Call& call, const SavedTeam& team) {
    TeamResponse shown = team;
    for (const SavedMember& member : team.Members) shown.TeamMembers.push_back(Shown(call, team, member));
    for (const SavedMember& member : MembersOf(team)) {
        ++shown.Size;
        shown.OnlineCount += call.World.IsOnline(member.SocialId);
    }
    std::vector<Objective>& objectives = shown.TeamStat.emplace().CurrentObjectives;
    for (const MemberStat& stat : team.Stats)
        objectives.push_back({.Id = stat.StatMetaId, .Name = stat.Name, .Value = stat.Value});
    return shown;
}

Player Shown(Call& call, const SavedPlayer& player) {
    Player shown = player;
    if (const SavedTeam* const team = call.World.TeamOf(player.SocialId)) shown.Team = Shown(call, *team);
    return shown;
}

BoardPlayer EntryOf(Call& call, const std::string& socialId, int score) {
    BoardPlayer entry{.Score = score};
    entry.FillBaseData(call.World.PlayerWithId(socialId));
    if (const SavedTeam* const team = call.World.TeamOf(socialId))
        entry.TeamInfo = {.TeamId = team->TeamId, .TeamName = team->Name};
    return entry;
}

SavedTeam& OwnTeam(Call& call, TeamMemberRole leastRole) {
    SavedTeam* const team = call.World.TeamOf(call.Me.SocialId);
    Require(team, 403, "you are in no team");
    Require(FindMember(*team, call.Me.SocialId)->Role >= leastRole, 403, "your role does not allow this");
    return *team;
}

SavedMember& OwnMember(Call& call) { return *FindMember(OwnTeam(call), call.Me.SocialId); }

}  // namespace social
