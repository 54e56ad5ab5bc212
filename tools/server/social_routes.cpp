/*
 * Answers the HTTP requests of the development server for players, teams, stats, events, boards
 * and tournament runs. Each row of Routes pairs a path with With<handler>, which reads the body
 * into the handler's request type, calls it and writes its answer as JSON. Handlers work directly
 * on call.World.State and on call.Me, the player who asks, and refuse by throwing a Refusal,
 * mostly through Require. They check before they change, since nothing rolls back a change made
 * before a refusal. Team changes are also announced in the chat through SocialWorld.
 */
#include "server/social_routes.h"

#include <algorithm>

#include "base/records/json.h"
#include "engine/network/encoding.h"

namespace social {
namespace {

using enum TeamMemberRole;

constexpr std::int64_t DaySeconds = 24 * 60 * 60;
// The one refusal here whose code differs from its status: RunningRun sends it with status 400.
constexpr int RunHasEnded = 4003;

// The server has one leaderboard, honour, inbox item, co-op event, reward, tournament and war phase, each with this id.
constexpr int SampleId = 1;
constexpr std::string_view SampleWar = "w1";
// Compared with the sum of the scores of all members, not with the score of one.
constexpr std::int64_t CoopGoal = 100;

using Call = SocialCall;
// For handlers that take or return no data. Its Fields visits nothing, as there is nothing to read
// or write.
struct Empty {};
template <class F>
void Fields(F&, Empty&) {}

// The reason reaches the client. It is an ordinary argument, so the condition and the reason are
// both evaluated before the check.
void Require(bool holds, int status, const char* reason) {
    if (!holds) throw Refusal(status, reason);
}
void RequireSample(int id) { Require(id == SampleId, 404, "there is nothing with this id"); }

// Adds with full precision and refuses a result that does not fit T, instead of letting it wrap
// around. With T = int, 2147483647 plus 1 gives a 400. The caller assigns only after this returns,
// so the old total survives a refusal.
template <class T>
T Sum(T total, std::int64_t amount) {
    T sum = 0;
    Require(!__builtin_add_overflow(total, amount, &sum), 400, "the number is too large");
    return sum;
}

// The next midnight in UTC. For 100000 the division gives day 1, so the result is 2 * 86400 =
// 172800. At midnight itself it is the following midnight, never the present second.
std::int64_t EndOfToday() { return (Now() / DaySeconds + 1) * DaySeconds; }
std::string DateText(std::int64_t seconds) { return ToText(FromUnixSeconds(static_cast<double>(seconds))); }

// --- Players and teams, as the answers show them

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

// Works for applicants too, whose role then shows as REQUESTED.
TeamMemberResponse Shown(Call& call, const SavedTeam& team, const SavedMember& member) {
    return {.Helps = member.Helps,
            .PlayerInfo = InfoOf(call, member.SocialId),
            .Role = static_cast<int>(member.Role),
            .SocialId = member.SocialId,
            .TeamId = team.TeamId,
            .Stats = call.World.PlayerWithId(member.SocialId).Stats};
}

// Returns a copy without the applicants, in the order of team.Members. Changes to the copy do not
// reach the team; use FindMember for those.
std::vector<SavedMember> MembersOf(const SavedTeam& team) {
    std::vector<SavedMember> members = team.Members;
    std::erase_if(members, [](const SavedMember& member) { return member.Role == REQUESTED; });
    return members;
}

TeamResponse Shown(Call& call, const SavedTeam& team) {
    TeamResponse shown = team;
    // The list shows applicants along with members, while the two counts below leave applicants
    // out.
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
    // The team is looked up and built for each answer, so it reflects the present members and who
    // is online.
    if (const SavedTeam* const team = call.World.TeamOf(player.SocialId)) shown.Team = Shown(call, *team);
    return shown;
}

BoardPlayer EntryOf(Call& call, const std::string& socialId, int score) {
    BoardPlayer entry{.Score = score};
    entry.FillBaseData(call.World.PlayerWithId(socialId));
    // TeamInfo keeps its defaults for a player without a team, and an application does not count
    // as one.
    if (const SavedTeam* const team = call.World.TeamOf(socialId))
        entry.TeamInfo = {.TeamId = team->TeamId, .TeamName = team->Name};
    return entry;
}

template <class T>
std::vector<T> HighestFirst(std::vector<T> entries, auto value) {
    // The sort is stable, so entries with equal values keep the order in which they came, such as
    // the order of joining.
    std::ranges::stable_sort(entries, std::greater(), value);
    return entries;
}

// --- Players

Player GetOwnPlayer(Call& call, Empty) {
    // This is what moves LastSeen forward: a client that fetches its own player counts as seen.
    call.Me.LastSeen = Now();
    return Shown(call, call.Me);
}

Player GetOtherPlayer(Call& call, Empty) { return Shown(call, call.World.PlayerWithId(call.Segment)); }

Player SavePlayer(Call& call, PlayerUpdateRequest request) {
    // Replaces all six fields at once, so the request must carry the ones that are to stay the
    // same as well.
    call.Me.PlayerName = request.PlayerName;
    call.Me.ProfilePicture = request.ProfilePicture;
    call.Me.Content = request.Content;
    call.Me.Status = request.Status;
    call.Me.Badge = request.Badge;
    call.Me.Level = request.Level;
    return Shown(call, call.Me);
}

// --- Teams

SavedTeam& OwnTeam(Call& call, TeamMemberRole leastRole = MEMBER) {
    // TeamOf passes over teams where the player has only applied, so applicants get the 403.
    SavedTeam* const team = call.World.TeamOf(call.Me.SocialId);
    Require(team, 403, "you are in no team");
    // Relies on the roles being ordered by rank, from REQUESTED up through MEMBER and COLEADER to
    // LEADER. FindMember cannot return null here, because TeamOf has just found the player in this
    // team.
    Require(FindMember(*team, call.Me.SocialId)->Role >= leastRole, 403, "your role does not allow this");
    return *team;
}

// Refuses a player without a team, as OwnTeam does. The reference lasts only until the members of
// the team change.
SavedMember& OwnMember(Call& call) { return *FindMember(OwnTeam(call), call.Me.SocialId); }

void Remove(SavedTeam& team, const std::string& socialId) {
    // The id is captured by value because callers such as Kick pass a reference to the SocialId
    // inside the very entry that is erased. Erasing shifts the entries, so a reference would
    // change in the middle of the comparison.
    std::erase_if(team.Members, [socialId](const SavedMember& member) { return member.SocialId == socialId; });
}

// It withdraws all requests of the player.
void AddMember(Call& call, SavedTeam& team, const std::string& socialId, TeamMemberRole role) {
    // The loop covers the team itself too, so the entry of an accepted applicant is replaced and
    // not doubled. It also keeps a player from being a member of two teams. The socialId must not
    // refer to an entry in Members, since it is read again after the erasing.
    for (SavedTeam& asked : call.World.State.Teams) Remove(asked, socialId);
    // The new entry starts with fresh helps, co-op and war scores, since these belong to the
    // membership and not to the player.
    team.Members.push_back({.SocialId = socialId, .Role = role});
}

// Applicants take up no place, so more players may apply than the team can hold.
bool HasRoom(const SavedTeam& team) { return std::ssize(MembersOf(team)) < team.Capacity; }

JoinRequestData Named(const SavedPlayer& player) { return {player.SocialId, player.PlayerName, player.ProfilePicture}; }

// Names the caller as the one who acts and the target as the one acted on. The target is looked up
// among the players, so this also works after the target has been removed from the team.
MemberActionData ActionOn(Call& call, const std::string& targetId) {
    const SavedPlayer& target = call.World.PlayerWithId(targetId);
    return {Named(call.Me), target.SocialId, target.PlayerName, target.ProfilePicture};
}

// Tells the team's chat, and the player whom it concerns.
void Announce(Call& call, SavedTeam& team, const std::string& concernedId, const char* payloadType,
              MessagePayload payload) {
    // Publish runs first, and the same message with the same id then goes to the personal channel.
    // That second way is what reaches an applicant, or a player who has just been removed, as the
    // team channel no longer serves them. A member who listens to both gets it twice.
    call.World.SendToPlayer(concernedId, call.World.Publish(team, call.Me, payloadType, std::move(payload)));
}

void SetRole(Call& call, SavedTeam& team, SavedMember& member, TeamMemberRole role) {
    // Must be built before the role is assigned, since it reports the old role next to the new
    // one.
    const MemberRoleUpdatedData change{ActionOn(call, member.SocialId), team.TeamId, static_cast<int>(member.Role),
                                       static_cast<int>(role)};
    member.Role = role;
    Announce(call, team, member.SocialId, "member_role_updated", {.MemberRoleUpdated = change});
}

void Configure(Call& call, SavedTeam& team, const CreateTeamRequest& request) {
    // The team is skipped by address, so an update may keep its own name. For a new team, which is
    // not in State.Teams yet, nothing is skipped.
    const auto hasName = [&](const SavedTeam& other) { return &other != &team && other.Name == request.Name; };
    Require(!Trimmed(request.Name).empty(), 400, "the team needs a name");
    Require(std::ranges::none_of(call.World.State.Teams, hasName), 409, "the name is taken");
    // A team cannot shrink below its present members. A new team has none yet, so at least 1 is
    // asked for, to hold its creator. With five members, 5 passes and 4 is refused.
    Require(request.Capacity >= std::max<std::ptrdiff_t>(std::ssize(MembersOf(team)), 1), 400,
            "the capacity is too small");
    // A number that is no TeamType has an empty name, which is how it is recognised.
    Require(!NameOf(static_cast<TeamType>(request.TeamType)).empty(), 400, "there is no such type of team");
    // The assignments start only when the checks have passed, so a refused update leaves the team
    // as it was.
    team.Name = request.Name;
    team.Badge = request.Badge;
    team.Capacity = request.Capacity;
    team.RequiredLevel = request.RequiredLevel;
    team.TeamType = request.TeamType;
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
    // Teams that must approve new members are suggested too, as long as there is room and the
    // level suffices.
    return TeamsThat(call, [&](const SavedTeam& team) { return HasRoom(team) && team.RequiredLevel <= request.Level; });
}

std::vector<TeamResponse> SearchTeams(Call& call, SearchTeamsRequest request) {
    return TeamsThat(call, [&](const SavedTeam& team) {
        // Case does not matter, and an empty search term is found in each name, so it lists all
        // teams.
        return LowerCase(team.Name).find(LowerCase(request.SearchTerm)) != std::string::npos;
    });
}

TeamResponse GetTeam(Call& call, GetTeamRequest request) { return Shown(call, call.World.TeamWithId(request.TeamId)); }

TeamResponse CreateTeam(Call& call, CreateTeamRequest request) {
    Require(!call.World.TeamOf(call.Me.SocialId), 409, "you are in a team");
    SavedTeam team;
    Configure(call, team, request);
    // The number is taken after Configure, so a refused request uses none up. Chat messages draw
    // from the same counter, so team ids grow but may have gaps.
    team.TeamId = fmt::format("t{}", ++call.World.State.LastNumber);
    team.Country = call.Me.Country;
    // The creator joins while the team is still a local variable. This also withdraws the
    // creator's requests to other teams.
    AddMember(call, team, call.Me.SocialId, LEADER);
    // New teams go to the end of the list, on which GetWarState relies to find the oldest. Adding
    // one may move the others, so no SavedTeam& should be kept across this line.
    return Shown(call, call.World.State.Teams.emplace_back(std::move(team)));
}

TeamResponse UpdateTeam(Call& call, UpdateTeamRequest request) {
    SavedTeam& team = OwnTeam(call, COLEADER);
    Configure(call, team, request);
    return Shown(call, team);
}

TeamResponse JoinTeam(Call& call, JoinTeamRequest request) {
    const std::string& me = call.Me.SocialId;
    SavedTeam& team = call.World.TeamWithId(request.TeamId);
    // Checked before anything changes, since AddMember would otherwise take the player out of the
    // present team.
    Require(!call.World.TeamOf(me), 409, "you are in a team");
    Require(HasRoom(team), 409, "the team is full");
    Require(call.Me.Level >= team.RequiredLevel, 403, "your level is too low");
    if (static_cast<TeamType>(team.TeamType) == TeamType::OPEN) {
        AddMember(call, team, me, MEMBER);
        // No member has accepted the player, so none is named.
        Announce(call, team, me, "join_accept",
                 {.JoinAccept = JoinAcceptData{{}, me, call.Me.PlayerName, call.Me.ProfilePicture}});
    } else if (!FindMember(team, me)) {
        team.Members.push_back({.SocialId = me});
        Announce(call, team, me, "join_request", {.JoinRequest = Named(call.Me)});
    }
    return Shown(call, team);
}

TeamResponse LeaveTeam(Call& call, Empty) {
    SavedTeam& team = OwnTeam(call);
    // Must be read before the removal, after which OwnMember would refuse the player.
    const bool wasLeader = OwnMember(call).Role == LEADER;
    Remove(team, call.Me.SocialId);
    // The player is already out, so the team channel skips them and they hear of it on the
    // personal channel alone.
    Announce(call, team, call.Me.SocialId, "member_left", {.MemberLeft = MemberLeftData{Named(call.Me), team.TeamId}});

    const std::vector<SavedMember> rest = MembersOf(team);
    // AddMember appends, so the first of the rest is the one who has been a member longest. That
    // player takes over, whatever their role was.
    if (wasLeader && !rest.empty()) SetRole(call, team, *FindMember(team, rest.front().SocialId), LEADER);
    // The answer is built before the team may be erased, because team is a dangling reference
    // afterwards.
    const TeamResponse left = Shown(call, team);
    // A team without members goes, together with its open applications. The comparison uses the id
    // in the copy, since erasing moves the teams around.
    if (rest.empty())
        std::erase_if(call.World.State.Teams, [&](const SavedTeam& other) { return other.TeamId == left.TeamId; });
    return left;
}

// Finds the target and checks that its role lies between the two given, both included. Passing the
// same role twice asks for exactly that one.
SavedMember& TargetIn(SavedTeam& team, const TargetMemberRequest& request, TeamMemberRole lowest,
                      TeamMemberRole highest) {
    SavedMember* const target = FindMember(team, request.TargetSocialId);
    Require(target, 404, "there is no such member or applicant");
    Require(target->Role >= lowest && target->Role <= highest, 403, "this player's role does not allow it");
    return *target;
}

TeamResponse Accept(Call& call, TargetMemberRequest request) {
    SavedTeam& team = OwnTeam(call, COLEADER);
    // Only the check is wanted. The reference is dropped, as AddMember replaces the applicant's
    // entry.
    TargetIn(team, request, REQUESTED, REQUESTED);
    // Room is checked again here, since the team may have filled up after the player applied.
    Require(HasRoom(team), 409, "the team is full");
    AddMember(call, team, request.TargetSocialId, MEMBER);
    Announce(call, team, request.TargetSocialId, "join_accept", {.JoinAccept = ActionOn(call, request.TargetSocialId)});
    return Shown(call, team);
}

TeamResponse Reject(Call& call, TargetMemberRequest request) {
    SavedTeam& team = OwnTeam(call, COLEADER);
    // Only a request can be removed this way; a full member gives a 403 in TargetIn.
    Remove(team, TargetIn(team, request, REQUESTED, REQUESTED).SocialId);
    Announce(call, team, request.TargetSocialId, "join_reject", {.JoinReject = ActionOn(call, request.TargetSocialId)});
    return Shown(call, team);
}

TeamResponse Kick(Call& call, TargetMemberRequest request) {
    SavedTeam& team = OwnTeam(call, COLEADER);
    // A leader may kick members and co-leaders, a co-leader only plain members. In both cases the
    // caller's own role lies above the range, so nobody can kick themselves and a team keeps its
    // leader.
    Remove(team, TargetIn(team, request, MEMBER, OwnMember(call).Role == LEADER ? COLEADER : MEMBER).SocialId);
    Announce(call, team, request.TargetSocialId, "kick", {.Kick = ActionOn(call, request.TargetSocialId)});
    return Shown(call, team);
}

// A co-leader who is promoted changes places with the leader.
TeamResponse Promote(Call& call, TargetMemberRequest request) {
    SavedTeam& team = OwnTeam(call, LEADER);
    SavedMember& target = TargetIn(team, request, MEMBER, COLEADER);
    // A member becomes a co-leader, and a co-leader becomes the leader.
    SetRole(call, team, target, target.Role == MEMBER ? COLEADER : LEADER);
    // SetRole has already changed target, so this asks whether the team now has two leaders. If
    // so, the caller steps down to co-leader, which leaves exactly one. The order also means that
    // the team is never without a leader.
    if (target.Role == LEADER) SetRole(call, team, OwnMember(call), COLEADER);
    return Shown(call, team);
}

TeamResponse Demote(Call& call, TargetMemberRequest request) {
    SavedTeam& team = OwnTeam(call, LEADER);
    // The range is COLEADER alone: a plain member has no lower rank to go to, and the leader gives
    // up the role only through Promote or by leaving.
    SetRole(call, team, TargetIn(team, request, COLEADER, COLEADER), MEMBER);
    return Shown(call, team);
}

std::vector<TeamMemberResponse> ListJoinRequests(Call& call, Empty) {
    const SavedTeam& team = OwnTeam(call, COLEADER);
    std::vector<TeamMemberResponse> requests;
    for (const SavedMember& member : team.Members) {
        if (member.Role == REQUESTED) requests.push_back(Shown(call, team, member));
    }
    return requests;
}

std::vector<TeamMemberResponse> ListOwnJoinRequests(Call& call, Empty) {
    std::vector<TeamMemberResponse> requests;
    for (SavedTeam& team : call.World.State.Teams) {
        const SavedMember* const member = FindMember(team, call.Me.SocialId);
        // A team where the player is already a member is passed over; only open applications are
        // listed.
        if (member && member->Role == REQUESTED) requests.push_back(Shown(call, team, *member));
    }
    return requests;
}

// --- Stats. Each id names one.

void ChangeStat(std::vector<MemberStat>& stats, const std::string& id, StatOp op, std::int64_t value) {
    Require(!id.empty(), 400, "the stat needs an id");
    auto stat = std::ranges::find(stats, id, &MemberStat::StatMetaId);
    // A stat comes into being with its first change and uses the id as its name. insert returns
    // the place of the new element, which is needed because the old iterator is no longer valid.
    if (stat == stats.end()) stat = stats.insert(stat, {.Name = id, .StatMetaId = id});
    // Anything but Set is treated as an addition.
    stat->Value = op == StatOp::Set ? value : Sum(stat->Value, value);
}

TeamResponse UpdateTeamStat(Call& call, UpdateStatRequest request) {
    // Each member may do this, as OwnTeam asks for no higher role by default.
    ChangeStat(OwnTeam(call).Stats, request.StatMetaId, request.Op, request.Val);
    return Shown(call, OwnTeam(call));
}

TeamResponse IncrementStat(Call& call, IncrementStatRequest request) {
    return UpdateTeamStat(call, {.StatMetaId = request.StatId, .Op = StatOp::Incr, .Val = request.IncrementValue});
}

Empty UpdatePlayerStat(Call& call, UpdateStatRequest request) {
    ChangeStat(call.Me.Stats, request.StatMetaId, request.Op, request.Val);
    return {};
}

// Serves both teams and players: Owners points to the list within SocialState, and Shown picks the
// overload that fits the owner.
template <class Entry, auto Owners>
std::vector<Entry> TopStat(Call& call, TopStatRequest request) {
    std::vector<Entry> entries;
    for (const auto& owner : call.World.State.*Owners) {
        const auto stat = std::ranges::find(owner.Stats, request.StatMetaId, &MemberStat::StatMetaId);
        // Owners that have never had this stat are left out instead of being listed with zero.
        if (stat != owner.Stats.end())
            entries.push_back(
                {{.Name = stat->Name, .StatMetaId = stat->StatMetaId, .Value = stat->Value}, Shown(call, owner)});
    }
    entries = HighestFirst(std::move(entries), &Entry::Value);
    // The size can only shrink here. With 3 entries, a limit of 10 keeps 3, a limit of 2 keeps 2,
    // and a negative limit keeps none.
    entries.resize(std::min<std::size_t>(entries.size(), std::max(request.Limit, 0)));
    return entries;
}

// --- The co-op event

TeamCoopEventResponse CheckCoopRewards(Call& call, Empty) {
    TeamCoopEventResponse event{.Id = SampleId,
                                .Name = "Treasure hunt",
                                .Description = "Collect points together.",
                                .EndDate = EndOfToday(),
                                .ScheduleId = SampleId};
    // Applicants neither appear nor add to the total.
    for (const SavedMember& member : MembersOf(OwnTeam(call))) {
        event.TotalScore += member.CoopScore;
        event.Members.push_back(
            {.SocialId = member.SocialId, .Score = member.CoopScore, .PlayerInfo = InfoOf(call, member.SocialId)});
    }
    // Whether the reward is claimed is kept for each member, so one member's claim does not use it
    // up for the others.
    event.Rewards = {{.RewardId = SampleId, .Goal = CoopGoal, .Claimed = OwnMember(call).HasClaimedCoopReward}};
    return event;
}

TeamCoopEventResponse GetCoopEvent(Call& call, TeamCoopEventRequest request) {
    RequireSample(request.CoopEventId);
    return CheckCoopRewards(call, {});
}

Empty IncrementCoopEvent(Call& call, TeamCoopEventIncrementRequest request) {
    RequireSample(request.CoopEventId);
    // The score belongs to the member's entry, so a player who leaves takes it out of the team's
    // total.
    OwnMember(call).CoopScore = Sum(OwnMember(call).CoopScore, request.Score);
    return {};
}

Empty ClaimCoopReward(Call& call, TeamCoopEventSetClaimedRequest request) {
    RequireSample(request.RewardId);
    RequireSample(request.ScheduleId);
    // The total is worked out anew from the present members, so a claim can fail after members
    // with points have left. GetCoopEvent also checks the event id.
    Require(GetCoopEvent(call, request).TotalScore >= CoopGoal, 403, "the goal is not reached");
    // The old flag is returned while the new one is set: the first claim sees false and passes,
    // the next sees true and is refused. It comes last, so that a claim made before the goal is
    // reached is not marked as used.
    Require(!std::exchange(OwnMember(call).HasClaimedCoopReward, true), 409, "the reward is claimed");
    return {};
}

// --- The war, which has one phase and never ends. The enemy is the oldest other team.

WarRanking RankingOf(const SavedTeam& team) {
    std::vector<WarRankingEntry> board;
    for (const SavedMember& member : MembersOf(team))
        board.push_back({.SocialId = member.SocialId, .Score = member.WarScore});
    return {HighestFirst(std::move(board), &WarRankingEntry::Score)};
}

WarTeamPhase PhaseOf(const SavedTeam& team) {
    const WarRanking ranking = RankingOf(team);
    // The best member is the first of the sorted board, and among equals the one who comes first
    // in the team. at(0) needs a member to be there; LeaveTeam keeps to that by erasing a team
    // when its last member goes.
    WarTeamPhase phase{.TeamId = team.TeamId, .MvpSocialId = ranking.Board.at(0).SocialId};
    for (const WarRankingEntry& entry : ranking.Board) phase.PhaseScore += entry.Score;
    return phase;
}

void RequireWar(const TeamWarRequest& request) { Require(request.TeamWarId == SampleWar, 404, "there is no such war"); }

TeamWarStateResponse GetWarState(Call& call, TeamWarRequest request) {
    RequireWar(request);
    const SavedTeam& own = OwnTeam(call);
    WarPhase phase{.Phase = SampleId, .PhaseEndsAt = DateText(EndOfToday()), .Mine = PhaseOf(own)};
    for (const SavedTeam& team : call.World.State.Teams) {
        // Only the first team other than the caller's is taken. With no other team, Enemy stays
        // empty and the enemy id below is an empty text.
        if (&team != &own && !phase.Enemy) phase.Enemy = PhaseOf(team);
    }
    // The phase runs from this UTC midnight to the next, and both dates move on each day, while
    // the scores are kept.
    return {WarState{.EndDate = phase.PhaseEndsAt,
                     .Phase1StartDate = DateText(EndOfToday() - DaySeconds),
                     .MyTeamId = own.TeamId,
                     .EnemyTeamId = phase.Enemy ? phase.Enemy->TeamId : "",
                     .Phases = {phase},
                     .Outcome = "unfinished"}};
}

TeamWarRankingResponse GetWarRanking(Call& call, TeamWarRankingRequest request) {
    RequireWar(request);
    // Without a team id the caller's own team is meant, so a player in no team is refused. With an
    // id, the ranking of that team can be read by anybody.
    return {RankingOf(request.TeamId ? call.World.TeamWithId(*request.TeamId) : OwnTeam(call))};
}

TeamWarRankingResponse GetWarPhaseRanking(Call& call, TeamWarPhaseRankingRequest request) {
    RequireSample(request.Phase);
    return GetWarRanking(call, request);
}

TeamWarStateResponse AddWarScore(Call& call, TeamWarAddScoreRequest request) {
    RequireWar(request);
    RequireSample(request.Phase);
    // Sum may refuse, in which case the old score stays.
    OwnMember(call).WarScore = Sum(OwnMember(call).WarScore, request.Score);
    return GetWarState(call, request);
}

// --- The leaderboard, the honour wall and the inbox

BoardPlayer GetOwnEntry(Call& call, LeaderboardRequest request) {
    RequireSample(request.LeaderboardId);
    return EntryOf(call, call.Me.SocialId, call.Me.LeaderboardScore);
}

BoardPlayer ChangeScore(Call& call, LeaderboardPlayerRequest request) {
    RequireSample(request.LeaderboardId);
    // The id comes twice, in the path and in the body, and the two must agree.
    Require(call.Segment == std::to_string(request.LeaderboardId), 400, "the path names another leaderboard");
    call.Me.LeaderboardScore =
        request.Operation == StatOp::Set ? request.Score : Sum(call.Me.LeaderboardScore, request.Score);
    return GetOwnEntry(call, request);
}

// All players are in one country, so both lists are the same.
LeaderboardContainer GetLeaderboard(Call& call, LeaderboardRequest request) {
    RequireSample(request.LeaderboardId);
    std::vector<BoardPlayer> entries;
    for (const SavedPlayer& player : call.World.State.Players)
        entries.push_back(EntryOf(call, player.SocialId, player.LeaderboardScore));
    // Each player is listed, also one with no points, and equal scores keep the order in which the
    // players were created.
    const LeaderboardRecords board{.Records = HighestFirst(std::move(entries), &BoardPlayer::Score)};
    return {.Country = call.Me.Country, .Global = board, .Local = board};
}

// All players are in one event group.
std::vector<LeaderboardResponse> GetEventGroup(Call& call, LeaderboardRequest request) {
    std::vector<LeaderboardResponse> group;
    for (const BoardPlayer& player : GetLeaderboard(call, request).Global->GetRecords()) {
        const TeamInfo team = player.GetTeamInfo();
        group.push_back({player.Score, player.Status, player.SocialId, player.PlayerName, player.ProfilePicture,
                         team.TeamId, team.TeamName});
    }
    return group;
}

HonorWallResponse GetHonors(Call& call, Empty) {
    HonorWallResponse wall;
    for (const SavedPlayer& player : call.World.State.Players) {
        // Zero stands for a player without the honour.
        if (player.HonoredAt == 0) continue;
        wall.push_back({.Id = SampleId,
                        .Name = "Sharp eyes",
                        .Description = "Found every item of a map.",
                        .SocialId = player.SocialId,
                        .PlayerName = player.PlayerName,
                        .UnlockedAt = player.HonoredAt});
    }
    return wall;
}

Empty GrantHonor(Call& call, HonorWallGrantRequest request) {
    RequireSample(request.Id);
    // Only the first grant sets the time, so asking again keeps the original date.
    if (call.Me.HonoredAt == 0) call.Me.HonoredAt = Now();
    return {};
}

InboxResponse GetInbox(Call& call, Empty) {
    // Reading the single item empties the inbox for good, as nothing here resets the flag.
    if (call.Me.HasReadInbox) return {};
    return {{{.Id = SampleId,
              .OwnerSocialId = call.Me.SocialId,
              .SenderSocialId = "system-admin",
              .SenderPlayerInfo = PlayerInfo{.PlayerName = "Trovara"},
              .Metadata = R"({"text":"Welcome!"})",
              .CreatedAt = DateText(EndOfToday() - DaySeconds)}}};
}

Empty MarkAsRead(Call& call, MarkAsReadRequest request) {
    RequireSample(request.Id);
    call.Me.HasReadInbox = true;
    return {};
}

// --- The tournament

// A run lasts a day, and the next one starts when it ends. Runs that passed while nobody asked are not kept.
SavedRun& CurrentRun(Call& call) {
    // Each run but the last is completed, since a run is appended only by the code below, which
    // first closes its predecessor.
    std::vector<SavedRun>& runs = call.World.State.Runs;
    const std::int64_t now = Now();
    // A run covers its start second but not its end second, so at the end time the code goes on to
    // open the next run.
    if (!runs.empty() && now < runs.back().EndDateUnix) return runs.back();

    TournamentData next{
        .TournamentId = SampleId, .ScheduleId = 1, .StartDateUnix = now, .TournamentState = TournamentState::Running};
    // The very first run has no predecessor to follow: it gets number 1 and starts now, and its
    // time of day sets the rhythm for those after it.
    if (!runs.empty()) {
        SavedRun& last = runs.back();
        // Counts the full days that went by without a run. If run 1 ended 30 hours ago, that is 1:
        // the new run is number 3, began 6 hours ago and ends in 18 hours.
        const std::int64_t missedDays = (now - last.EndDateUnix) / DaySeconds;
        last.TournamentState = TournamentState::Completed;
        next.ScheduleId = last.ScheduleId + 1 + static_cast<int>(missedDays);
        next.StartDateUnix = last.EndDateUnix + missedDays * DaySeconds;
    }
    next.EndDateUnix = next.StartDateUnix + DaySeconds;
    // The vector may reallocate, so do not hold a SavedRun& across another call that reaches
    // CurrentRun.
    return runs.emplace_back(SavedRun{next});
}

SavedRun& RunNamed(Call& call, const TournamentRequest& request) {
    // Brings the list up to date before it is searched. Without this, a run past its end could
    // still be found as running.
    CurrentRun(call);
    std::vector<SavedRun>& runs = call.World.State.Runs;
    const auto run = std::ranges::find(runs, request.ScheduleId, &SavedRun::ScheduleId);
    Require(request.TournamentId == SampleId && run != runs.end(), 404, "there is no such run");
    return *run;
}

SavedRun& RunningRun(Call& call, const TournamentRequest& request) {
    SavedRun& run = RunNamed(call, request);
    // Thrown directly and not through Require, which has no way to pass a separate error code.
    if (run.TournamentState != TournamentState::Running) throw Refusal(400, "the run has ended", RunHasEnded);
    return run;
}

SavedEntry* FindEntry(SavedRun& run, const std::string& socialId) {
    const auto entry = std::ranges::find(run.Entries, socialId, &SavedEntry::SocialId);
    return entry == run.Entries.end() ? nullptr : &*entry;
}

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
        // Three conditions: the run is over, the player took part, and ClaimResult has not been
        // called for it yet.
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
        // An id that RunNamed does not know ends the loop with a 404, so the states collected so
        // far are not sent.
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
    // A second join adds no second entry, which keeps one score for each player in a run.
    if (!FindEntry(run, call.Me.SocialId)) run.Entries.push_back({.SocialId = call.Me.SocialId});
    return GetRunBoard(call, request);
}

TournamentAddScoreResponse AddScore(Call& call, TournamentAddScoreRequest request) {
    SavedEntry& entry = EntryIn(RunningRun(call, request), call.Me.SocialId);
    // Refused if the sum does not fit; the entry then keeps its score.
    entry.Score = Sum(entry.Score, request.Score);
    return {request.Score};
}

TournamentBulkAddScoresResponse AddScores(Call& call, TournamentAddScoresRequest request) {
    int total = 0;
    // Adds up the whole list first and changes the entry once, in AddScore, so a list is taken
    // completely or not at all.
    for (const PlayerScore& score : request.PlayerScores) total = Sum(total, score.Score);
    return AddScore(call, {request, total});
}

Empty AddMatch(Call& call, TournamentAddMatchRequest request) {
    SavedRun& run = RunningRun(call, request);
    // Called for its refusal alone: the one who reports the match must have joined the run.
    EntryIn(run, call.Me.SocialId);
    SavedRun changed = run;  // a refusal must leave the run as it is
    TournamentMatchItem match{
        .TournamentId = run.TournamentId, .ScheduleId = run.ScheduleId, .CreatedAt = DateText(Now())};
    for (const ScoreUpdate& update : request.ScoreUpdates) {
        // The same player may appear in several updates, and each is added on top of the last.
        // Unknown players and overflows refuse from within this loop, while run is still
        // unchanged.
        SavedEntry& entry = EntryIn(changed, update.SocialId);
        entry.Score = Sum(entry.Score, update.Score);
        const PlayerInfo info = InfoOf(call, update.SocialId);
        match.ScoreUpdates.push_back({update.Score, update.SocialId,
                                      TournamentPlayerInfo{info.PlayerName, info.ProfilePicture, info.Status,
                                                           info.Badge, info.Country, static_cast<int>(info.Level)}});
    }
    changed.Matches.push_back(std::move(match));
    // Puts the new scores and the match in place in one step, once all updates have been accepted.
    run = std::move(changed);
    return {};
}

std::vector<TournamentMatchItem> ListMatches(Call& call, TournamentRequest request) {
    return RunNamed(call, request).Matches;
}

Empty ClaimResult(Call& call, TournamentRequest request) {
    SavedRun& run = RunNamed(call, request);
    // RunNamed has just updated the state, so a run whose last second has passed can be claimed
    // without a prior refresh.
    Require(run.TournamentState == TournamentState::Completed, 400, "the run has not ended");
    Require(!std::exchange(EntryIn(run, call.Me.SocialId).HasClaimed, true), 409, "the result is claimed");
    return {};
}

// --- For testers

Empty EndRun(Call& call, Empty) {
    CurrentRun(call).EndDateUnix = Now();
    // Completes the run that was just cut short and starts the next at once, so its results are
    // ready to claim as soon as this request is answered.
    CurrentRun(call);
    return {};
}

Empty DropSockets(Call& call, Empty) {
    for (const auto& [number, socket] : call.World.Sockets)
        call.World.Outbox.push_back({.Socket = number, .IsDrop = true});
    return {};
}

// --- The table

template <class Answer, class Request>
std::string ReadAndAnswer(Call& call, Answer (*handle)(Call&, Request)) {
    // The request type is deduced from the handler's second parameter, so a new handler needs no
    // reading code of its own.
    Request request;
    // A body that does not fit is refused with a 400 before the handler runs.
    ReadOrRefuse(call.Body, TypeOf<Request>(), &request);
    return WriteJson(handle(call, std::move(request)));
}

// Takes the handler as a template argument, which gives handlers of different types one common
// signature. This is what lets them stand together in the constant table below.
template <auto Handle>
std::string With(Call& call) {
    return ReadAndAnswer(call, Handle);
}

using namespace SocialConst;
// A handler can be reached only through a row here. Handlers that are also called from others,
// such as GetOwnEntry, take part in both ways.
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

    {IncrementStatEp, With<IncrementStat>},
    {UpdateTeamStatEp, With<UpdateTeamStat>},
    {UpdatePlayerStatEp, With<UpdatePlayerStat>},
    {TeamTopStatEp, With<TopStat<TeamTopStatEntry, &SocialState::Teams>>},
    {PlayerTopStatEp, With<TopStat<PlayerTopStatEntry, &SocialState::Players>>},

    {TeamCoopEventEp, With<GetCoopEvent>},
    {TeamCoopEventIncrementEp, With<IncrementCoopEvent>},
    {TeamCoopEventSetClaimedEp, With<ClaimCoopReward>},
    {TeamCoopEventCheckRewardsEp, With<CheckCoopRewards>},
    {TeamWarStateEp, With<GetWarState>},
    {TeamWarRankingEp, With<GetWarRanking>},
    {TeamWarPhaseRankingEp, With<GetWarPhaseRanking>},
    {TeamWarAddScoreEp, With<AddWarScore>},

    {UserEp, With<GetOwnEntry>},
    {PlayerScoreEp, With<ChangeScore>},
    {BoardEp, With<GetLeaderboard>},
    {EventGroupEp, With<GetEventGroup>},
    {HonorWallEp, With<GetHonors>},
    {HonorWallGrantEp, With<GrantHonor>},
    {GetInboxEp, With<GetInbox>},
    {InboxReadEp, With<MarkAsRead>},

    {TournamentsAll, With<ListTournaments>},
    {TournamentsMine, With<ListJoinedRuns>},
    {TournamentsResult, With<ListResults>},
    {TournamentInit, With<InitTournaments>},
    {TournamentRefreshEp, With<RefreshRun>},
    {TournamentGetStatesEp, With<GetStates>, false},
    {TournamentGetBoardEp, With<GetRunBoard>},
    {TournamentJoinEp, With<JoinRun>},
    {TournamentAddScoreEp, With<AddScore>},
    {TournamentAddScoresEp, With<AddScores>},
    {TournamentAddMatchEp, With<AddMatch>},
    {TournamentListMatchesEp, With<ListMatches>},
    {TournamentClaimEp, With<ClaimResult>},

    {EndRunEp, With<EndRun>},
    {DropSocketsEp, With<DropSockets>},
};

}  // namespace

// The span points to constant data with static storage and can be kept for as long as the program
// runs.
std::span<const SocialRoute> SocialRoutes() { return Routes; }

// Returns the player of this user and creates one at the first request, so no separate sign-up is
// needed. Creating one may move the other players in memory, so references to players must be
// taken after this call.
SavedPlayer& EnsurePlayer(SocialWorld& world, const std::string& userId) {
    std::vector<SavedPlayer>& players = world.State.Players;
    const auto known = std::ranges::find(players, userId, &SavedPlayer::UserId);
    if (known != players.end()) return *known;
    // The name counts on from the list: with two players present, the new one is "Player 3". The
    // SocialId is a fresh GUID, by which other players are given this one, while UserId serves for
    // the lookup here.
    return players.emplace_back(SavedPlayer{
        {.PlayerName = fmt::format("Player {}", players.size() + 1), .Country = "US", .SocialId = NewGuid()}, userId});
}

}  // namespace social
