// What teams collect together: stats, the co-op event and the war.
#include "server/social/answers.h"

namespace social {
namespace {

constexpr std::string_view SampleWar = "w1";
constexpr std::int64_t CoopGoal = 100;

// --- Stats. Each id names one.

void ChangeStat(std::vector<MemberStat>& stats, const std::string& id, StatOp op, std::int64_t value) {
    Require(!id.empty(), 400, "the stat needs an id");
    // An unknown id is no error: it creates a stat that uses the id as its name too. insert may
    // move the elements, so the iterator it returns replaces the old one.
    auto stat = std::ranges::find(stats, id, &MemberStat::StatMetaId);
    if (stat == stats.end()) stat = stats.insert(stat, {.Name = id, .StatMetaId = id});
    // With a stored 4 and a value of 3, Set leaves 3 and any other operation leaves 7.
    stat->Value = op == StatOp::Set ? value : Sum(stat->Value, value);
}

TeamResponse UpdateTeamStat(Call& call, UpdateStatRequest request) {
    ChangeStat(OwnTeam(call).Stats, request.StatMetaId, request.Op, request.Val);
    return Shown(call, OwnTeam(call));
}

TeamResponse IncrementStat(Call& call, IncrementStatRequest request) {
    // Goes through UpdateTeamStat, so an empty id is refused here with 400 as well.
    return UpdateTeamStat(call, {.StatMetaId = request.StatId, .Op = StatOp::Incr, .Val = request.IncrementValue});
}

Empty UpdatePlayerStat(Call& call, UpdateStatRequest request) {
    ChangeStat(call.Me.Stats, request.StatMetaId, request.Op, request.Val);
    return {};
}

// Owners points to the Teams or the Players of SocialState. Both kinds have Stats and a Shown
// overload, and Entry must be the type that takes the result of that overload.
template <class Entry, auto Owners>
std::vector<Entry> TopStat(Call& call, TopStatRequest request) {
    std::vector<Entry> entries;
    for (const auto& owner : call.World.State.*Owners) {
        // An owner without the stat is left out, not listed with 0.
        const auto stat = std::ranges::find(owner.Stats, request.StatMetaId, &MemberStat::StatMetaId);
        if (stat != owner.Stats.end())
            entries.push_back(
                {{.Name = stat->Name, .StatMetaId = stat->StatMetaId, .Value = stat->Value}, Shown(call, owner)});
    }
    entries = HighestFirst(std::move(entries), &Entry::Value);
    // The limit caps the list and never lengthens it: 3 entries with a limit of 10 stay 3. A
    // negative limit gives an empty list. Without max, -1 would turn into a huge size and let all
    // entries through.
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
    // The total is not stored but summed from the members, so a member who leaves or is kicked
    // takes their points away from the team.
    for (const SavedMember& member : MembersOf(OwnTeam(call))) {
        event.TotalScore += member.CoopScore;
        event.Members.push_back(
            {.SocialId = member.SocialId, .Score = member.CoopScore, .PlayerInfo = InfoOf(call, member.SocialId)});
    }
    // The score belongs to the team but the claim to the caller, so two members can see different
    // values of Claimed.
    event.Rewards = {{.RewardId = SampleId, .Goal = CoopGoal, .Claimed = OwnMember(call).HasClaimedCoopReward}};
    return event;
}

TeamCoopEventResponse GetCoopEvent(Call& call, TeamCoopEventRequest request) {
    RequireSample(request.CoopEventId);
    return CheckCoopRewards(call, {});
}

Empty IncrementCoopEvent(Call& call, TeamCoopEventIncrementRequest request) {
    RequireSample(request.CoopEventId);
    // The points go to the caller's own record, from which CheckCoopRewards makes the total.
    OwnMember(call).CoopScore = Sum(OwnMember(call).CoopScore, request.Score);
    return {};
}

Empty ClaimCoopReward(Call& call, TeamCoopEventSetClaimedRequest request) {
    RequireSample(request.RewardId);
    RequireSample(request.ScheduleId);
    // Exactly 100 points are enough. GetCoopEvent also checks the event id of the request.
    Require(GetCoopEvent(call, request).TotalScore >= CoopGoal, 403, "the goal is not reached");
    // exchange sets the flag and returns its old value, so the first claim passes and the second
    // gets 409. It has to follow the goal check, or a claim made too early would use up the
    // reward.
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
    // at(0) throws on an empty ranking. It relies on each saved team having a member: CreateTeam
    // adds the leader, and LeaveTeam erases a team that nobody is left in.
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
        // `own` refers into the same vector, so the address tells the teams apart. The choice need
        // not be mutual: of t1, t2 and t3, the first two face each other, while t3 faces t1. A
        // lone team has no enemy, and its id is sent as an empty text.
        if (&team != &own && !phase.Enemy) phase.Enemy = PhaseOf(team);
    }
    // The phase starts and ends with the current day, so both dates move on daily and the war
    // stays unfinished.
    return {WarState{.EndDate = phase.PhaseEndsAt,
                     .Phase1StartDate = DateText(EndOfToday() - DaySeconds),
                     .MyTeamId = own.TeamId,
                     .EnemyTeamId = phase.Enemy ? phase.Enemy->TeamId : "",
                     .Phases = {phase},
                     .Outcome = "unfinished"}};
}

TeamWarRankingResponse GetWarRanking(Call& call, TeamWarRankingRequest request) {
    RequireWar(request);
    // Without a team id the ranking is that of the caller's team.
    return {RankingOf(request.TeamId ? call.World.TeamWithId(*request.TeamId) : OwnTeam(call))};
}

TeamWarRankingResponse GetWarPhaseRanking(Call& call, TeamWarPhaseRankingRequest request) {
    // Scores are not kept by phase, so once the phase is checked the answer is the ranking of the
    // whole war.
    RequireSample(request.Phase);
    return GetWarRanking(call, request);
}

TeamWarStateResponse AddWarScore(Call& call, TeamWarAddScoreRequest request) {
    RequireWar(request);
    RequireSample(request.Phase);
    // Both checks come first, so a refused request adds nothing. The state returned below already
    // contains the new score.
    OwnMember(call).WarScore = Sum(OwnMember(call).WarScore, request.Score);
    return GetWarState(call, request);
}

using namespace SocialConst;
// TopStat stands here twice, once for teams and once for players.
constexpr SocialRoute Routes[] = {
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
};

}  // namespace

std::span<const SocialRoute> EventRoutes() { return Routes; }

}  // namespace social
