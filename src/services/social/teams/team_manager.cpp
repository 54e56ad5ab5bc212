/*
 * Wraps the team service for a game by turning server records into Team values and settling what a
 * failure does. A call goes to TeamService first, then through AsTeam, AsTeams or AsEvent where
 * the record needs converting, and last through a failure wrapper. The conversion sits inside the
 * wrapper, so a record that cannot be converted is handled like a failed request. All wrappers
 * share the scope that Life returns.
 */
#include "services/social/teams/team_manager.h"

#include "services/social/core/failure_policy.h"
#include "services/social/core/social.h"

namespace social::TeamManager {
namespace {

constexpr std::string_view Tag = "TeamManager";

Scope& Life() { return The<Social>().Life; }

template <class T>
Task<T> OrNeutral(Task<T> read, std::string logText) {
    return Logged(Life(), std::move(read), {Tag, std::move(logText)});
}

// For writes. FailsAgain passes the failure on after logging, so the caller must be ready to catch
// it and cannot rely on a false result.
Task<bool> OrFailAgain(Task<bool> write, std::string logText) {
    return Logged(Life(), std::move(write), {.Tag = Tag, .LogText = std::move(logText), .FailsAgain = true});
}

// An answer without a record makes FromTeamResponse throw. Under OrNeutral that becomes a team
// with an empty id, under LogFailedCreation an exception.
Task<Team> AsTeam(Scope&, Task<std::optional<TeamResponse>> response) {
    co_return TeamService::FromTeamResponse(co_await response);
}

// One entry that cannot be converted throws away the teams already built, so Search then gives an
// empty list and not a partial one.
Task<std::vector<Team>> AsTeams(Scope&, Task<TeamsListResponse> responses) {
    std::vector<Team> teams;
    for (const auto& response : co_await responses) teams.push_back(TeamService::FromTeamResponse(response));
    co_return teams;
}

// No event and a failed read look alike to the game: both end as an empty record.
Task<TeamCoopEventResponse> AsEvent(Scope&, Task<std::optional<TeamCoopEventResponse>> response) {
    co_return (co_await response).value_or(TeamCoopEventResponse{});
}

Task<Team> LogFailedCreation(Scope&, Task<Team> creation) {
    try {
        co_return co_await creation;
    } catch (const TeamOperationException& error) {
        OrrivantLog::LogError(Tag, fmt::format(R"(Error creating team: http={0} code={1} msg="{2}" body="{3}")",
                                               error.HttpStatus, error.ErrorCode, error.what(), error.Body));
        // A bare throw passes on the same exception object, so the game can still read its
        // ErrorCode and HttpStatus.
        throw;
    } catch (const std::exception& error) {
        OrrivantLog::LogError(Tag, fmt::format("Error creating team: {}", error.what()));
        throw;
    }
}

}  // namespace

// The empty term makes the service choose its suggestions endpoint and send the player's level.
Task<std::vector<Team>> SuggestedTeams() { return Search(""); }

Task<std::vector<Team>> Search(std::string term) {
    return OrNeutral(AsTeams(Life(), TeamService::GetTeamsAsync(term)), "Error getting suggested teams: ");
}

// The service takes its arguments in another order: capacity and level come before the type, and
// the badge before the description. Three of them are int, so the compiler would not notice a
// mix-up.
Task<Team> CreateTeam(std::string name, int badge, std::optional<std::string> description, TeamType type,
                      int requiredLevel, int capacity) {
    return LogFailedCreation(
        Life(), AsTeam(Life(), TeamService::CreateTeamAsync(name, capacity, requiredLevel, type, badge, description)));
}

Task<Team> GetTeam(std::string teamId) {
    return OrNeutral(AsTeam(Life(), TeamService::GetTeamAsync(teamId)), "Error getting team: ");
}

// The service already logs a failed request and gives an empty text for it, so this wrapper
// matters for exceptions that are thrown.
Task<std::string> GetMyTeamId() { return OrNeutral(TeamService::GetMyTeamIdAsync(), "Error getting my team ID: "); }

Task<std::vector<std::string>> GetMyJoinRequests() {
    return OrNeutral(TeamService::GetPlayerJoinRequestsAsync(), "Error getting my join requests : ");
}

// Reports the health check of the team server, not whether the device has a network.
Task<bool> IsUserOnline() { return OrNeutral(TeamService::IsServerHealthyAsync(), "Error checking online status: "); }

Task<TeamCoopEventResponse> GetTeamCoopEvent(int coopEventId) {
    return OrNeutral(AsEvent(Life(), TeamService::GetTeamCoopEventAsync(coopEventId)),
                     fmt::format("Error getting Coop Event {0}: ", coopEventId));
}

Task<bool> IncrementTeamCoopEvent(int coopEventId, int score) {
    return OrFailAgain(TeamService::IncrementTeamCoopEventAsync(coopEventId, score),
                       fmt::format("Error incrementing Coop Event {0} by {1}: ", coopEventId, score));
}

Task<bool> SetTeamCoopEventClaimed(int coopEventId, int rewardId, int scheduleId) {
    return OrFailAgain(TeamService::SetTeamCoopEventClaimedAsync(coopEventId, rewardId, scheduleId),
                       fmt::format("Error setting Coop Event {0} reward {1} claimed: ", coopEventId, rewardId));
}

Task<TeamCoopEventResponse> CheckTeamCoopEventRewards() {
    return OrNeutral(AsEvent(Life(), TeamService::CheckTeamCoopEventRewardsAsync()),
                     "Error checking rewards Coop Event: ");
}

Task<TeamTopStatResponse> GetTeamTopStat(std::string statMetaId, int limit) {
    // The service gets a copy of statMetaId. Moving it could leave the log text without the name,
    // because the order in which the two arguments are evaluated is not fixed.
    return OrNeutral(TeamService::GetTeamTopStatAsync(statMetaId, limit),
                     "Error getting team top stat for " + statMetaId + ": ");
}

Task<PlayerTopStatResponse> GetPlayerTopStat(std::string statMetaId, int limit) {
    return OrNeutral(TeamService::GetPlayerTopStatAsync(statMetaId, limit),
                     "Error getting player top stat for " + statMetaId + ": ");
}

// No value can mean a failed read, no answer, or an answer that holds no state.
Task<std::optional<WarState>> GetWarState(std::string teamWarId) {
    return OrNeutral(TeamService::GetWarStateAsync(teamWarId), "Error getting team war state: ");
}

Task<std::optional<WarRanking>> GetWarRanking(std::string teamWarId, std::optional<std::string> teamId) {
    return OrNeutral(TeamService::GetWarRankingAsync(teamWarId, teamId), "Error getting team war ranking: ");
}

Task<std::optional<WarRanking>> GetWarPhaseRanking(std::string teamWarId, int phase,
                                                   std::optional<std::string> teamId) {
    return OrNeutral(TeamService::GetWarPhaseRankingAsync(teamWarId, phase, teamId),
                     "Error getting team war phase ranking: ");
}

// Score comes before phase here, whereas GetWarPhaseRanking takes the phase straight after the war
// id.
Task<bool> AddWarScore(std::string teamWarId, std::int64_t score, int phase) {
    return OrFailAgain(TeamService::AddWarScoreAsync(teamWarId, score, phase), "Error adding team war score: ");
}

}  // namespace social::TeamManager
