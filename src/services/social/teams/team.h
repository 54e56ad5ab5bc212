// A team and its members, as snapshots of what the server answered. Read the team again to see a change.
#pragma once

#include "services/social/core/team_records.h"

namespace social {

// A member, or a player who has asked to join.
struct TeamMember {
    std::string Id, Name;
    int Score = 0, Helps = 0;
    TeamMemberRole Role = TeamMemberRole::REQUESTED;
    int Badge = 0;
    std::string ProfilePicture;
    int Status = 0;
    std::int64_t Level = 0;
    bool IsOnline = false;
    std::int64_t LastSeen = 0;
    std::vector<MemberStat> Stats;

    static TeamMember FromServerModel(const TeamMemberResponse& serverModel);  // fails without its player data

    const MemberStat* GetStat(std::string_view statMetaId) const { return FindStat(Stats, statMetaId); }
    std::int64_t GetStatValue(std::string_view statMetaId) const;
    Player GetProfile() const;

    // A failure is logged and gives false.
    Task<bool> PromoteMemberAsync() const;
    Task<bool> DemoteMemberAsync() const;
};
template <class F>
void Fields(F& f, TeamMember& r) {
    f("id", r.Id);
    f("name", r.Name);
    f("score", r.Score);
    f("helps", r.Helps);
    f("role", r.Role);
    f("badge", r.Badge);
    f("profilePicture", r.ProfilePicture);
    f("status", r.Status);
    f("level", r.Level);
    f("isOnline", r.IsOnline);
    f("lastSeen", r.LastSeen);
    f("stats", r.Stats);
}

struct Team {
    std::string Id;  // empty: no team
    std::string Name;
    int Capacity = 50, Size = 0;
    std::string Description;
    int RequiredLevel = 0;
    TeamType Type = TeamType::OPEN;
    int BadgeId = 0;
    std::vector<TeamMember> Members;  // with the applicants
    int Count = 0;                    // of the members who are online
    std::string Country;
    std::optional<social::TeamStat> TeamStat;

    std::vector<TeamMember> GetTeamMembers() const;               // without the applicants
    bool IsMember() const;                                        // the current player
    const Objective* GetStat(std::string_view statMetaId) const;  // among the current objectives
    std::int64_t GetStatValue(std::string_view statMetaId) const;

    // These two refresh the object, which must live as long as the scope. A refused join is logged and gives false; a
    // refused update fails with the TeamOperationException.
    Task<bool> JoinAsync(Scope& scope);
    Task<bool> UpdateTeamInfoAsync(Scope& scope, std::string name, int requiredLevel, TeamType teamType,
                                   std::optional<std::string> description, int badgeId, int capacity);

    // These act on the player's own team, whichever object they are called on. A failure is logged and gives false or
    // an empty list.
    static Task<bool> LeaveAsync();
    static Task<bool> KickMemberAsync(const TeamMember& member);
    static Task<std::vector<TeamMember>> GetJoinRequestsAsync();
    static Task<bool> AcceptJoinRequestAsync(std::string requestingSocialId);
    static Task<bool> RejectJoinRequestAsync(std::string requestingSocialId);
    static Task<bool> IncrementStatAsync(int incrementValue, std::string statId);
    static Task<bool> UpdateStatAsync(std::string statMetaId, StatOp op, std::int64_t val);
};
template <class F>
void Fields(F& f, Team& r) {
    f("id", r.Id);
    f("name", r.Name);
    f("capacity", r.Capacity);
    f("size", r.Size);
    f("description", r.Description);
    f("requiredLevel", r.RequiredLevel);
    f("type", r.Type);
    f("badgeId", r.BadgeId);
    f("members", r.Members);
    f("count", r.Count);
    f("country", r.Country);
    f("teamStat", r.TeamStat);
}

}  // namespace social
