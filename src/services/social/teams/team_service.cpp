/*
 * Sends the team requests to the server and turns the answers into values or exceptions. A typical
 * method describes itself in an Operation and hands it to Run with a request record and a shape
 * function. Run posts the record, and Finish awaits the answer, reads it and lets the shape make
 * the value. Failures are logged and replaced by a TeamOperationException, unless the operation
 * passes refusals on. The team id lookup and the health check go their own way. The conversions at
 * the start of the class build and refresh Team objects from answers.
 */
#include "services/social/teams/team_service.h"

#include "services/publisher/counters.h"
#include "services/social/core/failure_policy.h"
#include "services/social/core/rest.h"
#include "services/social/core/social.h"

namespace social {
namespace {

using namespace SocialConst;

constexpr std::string_view Tag = "TeamService";

// What is particular to one operation.
struct Operation {
    // A reference, so the endpoint must outlive the operation and the coroutine that holds a copy
    // of it.
    const SocialEndpoint& Endpoint;
    std::string LogText;         // the failure's message follows it
    std::string Message;         // of the exception that replaces the failure
    bool PassesRefusal = false;  // a failed request reaches the caller as it is, with its code and status
};

TeamOperationException ExceptionOf(const Outcome& outcome) {
    TeamOperationException error(outcome.Message);
    error.ErrorCode = outcome.ErrorCode;
    // The status counts only for a refusal. With IsRefused set, a Status of 409 stays 409; without
    // it, even a Status of 200 becomes 0.
    error.HttpStatus = outcome.IsRefused ? outcome.Status : 0;
    error.Body = outcome.Body;
    return error;
}

// The log gets the operation's LogText and the cause, while the caller gets a new exception that
// carries Message. Code, status and body of the cause are not copied into it, so an operation
// whose caller needs them sets PassesRefusal. Being noreturn, it lets Finish and Run end in a
// handler without a value.
[[noreturn]] void FailAs(const Operation& operation, const std::exception& error) {
    OrrivantLog::LogError(Tag, operation.LogText + error.what());
    throw TeamOperationException(operation.Message, error.what());
}

// The operation is taken by value because the coroutine goes on after Run has returned and its
// local copy is gone. An exception thrown while awaiting the request is not caught here and keeps
// its type.
template <class Answer, class Value>
Task<Value> Finish(Scope&, Operation operation, Task<PublisherResponse> request,
                   Value (*shape)(std::optional<Answer>)) {
    Result<Answer> result = Read<Answer>(co_await request);
    // Must stand before the FailAs line, which would log and replace the failure. Nothing is
    // logged on this path, so that is left to the caller.
    if (!result.Succeeded() && operation.PassesRefusal) throw ExceptionOf(result);
    if (!result.Succeeded()) FailAs(operation, ExceptionOf(result));
    // The try covers the shape alone. If it also covered the throw above, the handler would catch
    // a passed refusal and replace it. A shape that throws ends in FailAs even when PassesRefusal
    // is set.
    try {
        co_return shape(std::move(result.Data));
    } catch (const std::exception& error) {
        FailAs(operation, error);
    }
}

// Posts the record and makes the operation's value from the answer.
template <class Answer, class Value, class Request>
Task<Value> Run(Operation operation, Request record, Value (*shape)(std::optional<Answer>)) {
    // Run is a plain function, not a coroutine: what Post throws during the call is caught here
    // and leaves at once, before there is a task to await.
    Scope& life = The<Social>().Life;
    try {
        // The operation is copied and not moved, because the handler below still needs its texts
        // if Post throws.
        return Finish(life, operation, Post(life, operation.Endpoint, std::move(record)), shape);
    } catch (const std::exception& error) {
        FailAs(operation, error);  // the record cannot be written
    }
}

// --- How an operation makes its value from the server's answer

template <class Answer>
std::optional<Answer> WholeAnswer(std::optional<Answer> answer) {
    return answer;
}

// True, for an operation that has no other value. An answer that cannot be read as its record has failed before this.
template <class Answer = TeamResponse>
bool Completion(std::optional<Answer>) {
    return true;
}

// A missing list becomes an empty one, so the caller cannot tell the two apart. The move lets
// value_or take the list out of the parameter without copying it.
template <class List>
List OrEmpty(std::optional<List> list) {
    return std::move(list).value_or(List{});
}

// Gives a reference into the optional it was passed, so the result must not outlive that argument.
// A missing record throws, which Finish turns into the operation's own failure when it happens
// inside a shape.
template <class T>
const T& Needed(const std::optional<T>& record) {
    if (!record) throw InvalidOperation(MissingRecord);
    return *record;
}

// Both the list and its entries may be missing. One missing entry, or an applicant without player
// data, fails the whole operation; nothing is skipped.
std::vector<TeamMember> Applicants(std::optional<JoinRequestsResponse> requests) {
    std::vector<TeamMember> members;
    for (const auto& request : Needed(requests)) members.push_back(TeamMember::FromServerModel(Needed(request)));
    return members;
}

// Keeps the server's order and takes just the team id from an entry. A missing list is a failure
// here, not an empty result as in OrEmpty.
std::vector<std::string> AskedTeams(std::optional<PlayerJoinRequestsResponse> requests) {
    std::vector<std::string> ids;
    for (const auto& request : Needed(requests)) ids.push_back(Needed(request).TeamId);
    return ids;
}

// Folds two cases into one: no answer at all, and an answer without a state, both give no value.
std::optional<WarState> StateIn(std::optional<TeamWarStateResponse> answer) {
    return answer ? answer->State : std::nullopt;
}
std::optional<WarRanking> RankingIn(std::optional<TeamWarRankingResponse> answer) {
    return answer ? answer->Ranking : std::nullopt;
}

// Does not use Run, because a failed request here is to give an empty text and not an exception.
// An empty text therefore stands for a failure, which is logged, or for a player without a team,
// which is not.
Task<std::string> FetchMyTeamId(Scope& scope) {
    const Result<Player> result = Read<Player>(co_await Post(scope, TeamPlayerEp, PlayerRequest{}));
    if (!result.Succeeded()) OrrivantLog::LogError(Tag, "Error getting my team ID: " + result.Message);
    // The order matters: Data is tested before it is dereferenced, and Team before its id is read
    // in the next line.
    if (!result.Succeeded() || !result.Data || !result.Data->Team) co_return "";
    co_return result.Data->Team->TeamId;
}

// Shared by promoting, demoting, kicking, accepting and rejecting, which differ in endpoint and
// texts but send the same record. The answer is read as a TeamResponse and then dropped, so a
// changed roster has to be fetched separately.
Task<bool> ActOnMember(Operation operation, std::string targetSocialId) {
    return Run(std::move(operation), TargetMemberRequest{.TargetSocialId = std::move(targetSocialId)}, Completion<>);
}

}  // namespace

// --- Conversions

Team TeamService::FromTeamResponse(const std::optional<TeamResponse>& response) {
    // Initializers in braces run from left to right, so Needed has checked the response before the
    // next lines dereference it. The four fields set here are the ones that UpdateFromResponse
    // leaves alone.
    Team team{.Id = Needed(response).TeamId,
              .Count = response->OnlineCount,
              .Country = response->Country,
              .TeamStat = response->TeamStat};
    UpdateFromResponse(response, team);
    return team;
}

void TeamService::UpdateFromResponse(const std::optional<TeamResponse>& response, Team& team) {
    // The members are built aside first. If the response is missing or one member cannot be
    // converted, the exception leaves the team as it was, with no mix of old and new fields.
    std::vector<TeamMember> members;
    for (const TeamMemberResponse& member : Needed(response).TeamMembers)
        members.push_back(TeamMember::FromServerModel(member));
    // Replaces the whole list, so pointers and references to the former members, or to their
    // stats, are no longer valid.
    team.Members = std::move(members);
    team.Name = response->Name;
    team.Capacity = response->Capacity;
    team.Size = response->Size;
    team.Description = response->Description;
    team.RequiredLevel = response->RequiredLevel;
    // The server's number is cast without a range check, so a switch over Type has to expect
    // values outside the enumerators.
    team.Type = static_cast<TeamType>(response->TeamType);
    team.BadgeId = response->Badge;
}

// --- Teams

Task<std::optional<Player>> TeamService::GetPlayerAsync() {
    // Asks the same endpoint as GetMyTeamIdAsync, but a failure throws here, and the whole player
    // record comes back.
    return Run({TeamPlayerEp, "Error getting my team: ", "Failed to retrieve team information"}, PlayerRequest{},
               WholeAnswer<Player>);
}

Task<std::string> TeamService::GetMyTeamIdAsync() { return FetchMyTeamId(The<Social>().Life); }

Task<bool> TeamService::IsServerHealthyAsync() {
    return CheckHealth(The<Social>().Life, "TEAM", {"team_health_check_timeout", 5});
}

Task<TeamsListResponse> TeamService::GetTeamsAsync(std::string searchTerm) {
    // This test and the one below must agree, since the endpoint and the type of the record belong
    // together. With an empty term, GetTeamsEp gets the current level; with "abc", SearchTeamsEp
    // gets that text.
    const Operation operation{searchTerm.empty() ? GetTeamsEp : SearchTeamsEp,
                              "Error getting teams: ", "Failed to retrieve teams list"};
    // Two returns are needed because the two records have different types and Run is instantiated
    // for each.
    if (searchTerm.empty())
        return Run(operation, SuggestTeamsRequest{.Level = MetaDataUtils::CurrentLevel.Get()},
                   OrEmpty<TeamsListResponse>);
    return Run(operation, SearchTeamsRequest{.SearchTerm = searchTerm}, OrEmpty<TeamsListResponse>);
}

Task<std::optional<TeamResponse>> TeamService::GetTeamAsync(std::string teamId) {
    // The id goes into both texts: for team 42 the log line starts with "Error getting team 42: "
    // and the exception says "Failed to retrieve team 42". An answer without a record is no
    // failure here; FromTeamResponse rejects it later.
    return Run({GetTeamDetailEp, "Error getting team " + teamId + ": ", "Failed to retrieve team " + teamId},
               GetTeamRequest{.TeamId = teamId}, WholeAnswer<TeamResponse>);
}

Task<std::optional<TeamResponse>> TeamService::CreateTeamAsync(std::string name, int capacity, int requiredLevel,
                                                               TeamType teamType, int badge,
                                                               std::optional<std::string> description) {
    // PassesRefusal keeps the code, status and body for the caller. The failed request is not
    // logged here, which is why TeamManager::CreateTeam logs it.
    return Run({.Endpoint = CreateTeamEp,
                .LogText = "Error creating team: ",
                .Message = "Failed to create team",
                .PassesRefusal = true},
               CreateTeamRequest{.Badge = badge,
                                 .Capacity = capacity,
                                 .Name = name,
                                 .RequiredLevel = requiredLevel,
                                 .TeamType = static_cast<int>(teamType),
                                 .Description = description},
               WholeAnswer<TeamResponse>);
}

// Here the description comes before the badge, the reverse of CreateTeamAsync.
Task<std::optional<TeamResponse>> TeamService::UpdateTeamAsync(std::string name, int capacity, int requiredLevel,
                                                               TeamType teamType,
                                                               std::optional<std::string> description, int badge) {
    return Run({.Endpoint = UpdateTeamEp,
                .LogText = "Error updating team: ",
                .Message = "Failed to update team",
                .PassesRefusal = true},
               UpdateTeamRequest{.Badge = badge,
                                 .Capacity = capacity,
                                 .Name = name,
                                 .RequiredLevel = requiredLevel,
                                 .TeamType = static_cast<int>(teamType),
                                 .Description = description},
               WholeAnswer<TeamResponse>);
}

Task<std::optional<TeamResponse>> TeamService::JoinTeamAsync(std::string teamId) {
    // Without PassesRefusal, a refused join is logged here and reaches Team::JoinAsync as a new
    // exception without the server's code and status.
    return Run({JoinTeamEp, "Error joining team " + teamId + ": ", "Failed to join team " + teamId},
               JoinTeamRequest{.TeamId = teamId}, WholeAnswer<TeamResponse>);
}

Task<bool> TeamService::LeaveTeamAsync() {
    // No team id is sent, so this cannot be aimed at a particular team.
    return Run({LeaveTeamEp, "Error leaving team: ", "Failed to leave team"}, SocialBaseData{}, Completion<>);
}

// --- Members

Task<bool> TeamService::PromoteMemberAsync(std::string targetSocialId) {
    return ActOnMember({PromoteTeamMemberEp, "Error promoting member: ", "Failed to promote team member"},
                       targetSocialId);
}

Task<bool> TeamService::DemoteMemberAsync(std::string targetSocialId) {
    return ActOnMember({DemoteTeamMemberEp, "Error demoting member: ", "Failed to demote team member"}, targetSocialId);
}

Task<bool> TeamService::KickMemberAsync(std::string targetSocialId) {
    return ActOnMember({KickTeamMemberEp, "Error kicking member: ", "Failed to kick team member"}, targetSocialId);
}

Task<bool> TeamService::AcceptJoinRequestAsync(std::string targetSocialId) {
    return ActOnMember({AcceptJoinEp, "Error accepting join request: ", "Failed to accept join request"},
                       targetSocialId);
}

Task<bool> TeamService::RejectJoinRequestAsync(std::string targetSocialId) {
    return ActOnMember({RejectJoinEp, "Error rejecting join request: ", "Failed to reject join request"},
                       targetSocialId);
}

Task<std::vector<TeamMember>> TeamService::GetJoinRequestsAsync() {
    return Run({JoinRequestsEp, "Error getting join requests: ", "Failed to get team join requests"}, SocialBaseData{},
               Applicants);
}

Task<std::vector<std::string>> TeamService::GetPlayerJoinRequestsAsync() {
    return Run({PlayerJoinRequestsEp, "Error getting player join requests: ", "Failed to get team join requests"},
               SocialBaseData{}, AskedTeams);
}

// --- Stats

Task<bool> TeamService::IncrementStatAsync(int incrementValue, std::string statId) {
    // With PassesRefusal set, the two texts serve just the case where posting throws; a failed
    // request goes to the caller with its own message.
    return Run({.Endpoint = IncrementStatEp,
                .LogText = "Error incrementing objective: ",
                .Message = "Failed to increment objective",
                .PassesRefusal = true},
               IncrementStatRequest{.IncrementValue = incrementValue, .StatId = statId}, Completion<>);
}

Task<bool> TeamService::UpdateTeamStatAsync(std::string statMetaId, StatOp op, std::int64_t val) {
    return Run({.Endpoint = UpdateTeamStatEp,
                .LogText = "Error updating team stat: ",
                .Message = "Failed to update team stat",
                .PassesRefusal = true},
               UpdateStatRequest{.StatMetaId = statMetaId, .Op = op, .Val = val}, Completion<>);
}

Task<bool> TeamService::UpdatePlayerStatAsync(std::string statMetaId, StatOp op, std::int64_t val) {
    // Sends the same record as UpdateTeamStatAsync. The endpoint alone decides whether the
    // player's or the team's stat changes.
    return Run({.Endpoint = UpdatePlayerStatEp,
                .LogText = "Error updating player stat: ",
                .Message = "Failed to update player stat",
                .PassesRefusal = true},
               UpdateStatRequest{.StatMetaId = statMetaId, .Op = op, .Val = val}, Completion<>);
}

Task<TeamTopStatResponse> TeamService::GetTeamTopStatAsync(std::string statMetaId, int limit) {
    // The limit goes to the server as given, with no check for zero or negative numbers.
    return Run(
        {TeamTopStatEp, "Error getting team top stat for " + statMetaId + ": ", "Failed to retrieve team top stat"},
        TopStatRequest{.StatMetaId = statMetaId, .Limit = limit}, OrEmpty<TeamTopStatResponse>);
}

Task<PlayerTopStatResponse> TeamService::GetPlayerTopStatAsync(std::string statMetaId, int limit) {
    return Run({PlayerTopStatEp, "Error getting player top stat for " + statMetaId + ": ",
                "Failed to retrieve player top stat"},
               TopStatRequest{.StatMetaId = statMetaId, .Limit = limit}, OrEmpty<PlayerTopStatResponse>);
}

// --- Co-op events

Task<std::optional<TeamCoopEventResponse>> TeamService::GetTeamCoopEventAsync(int coopEventId) {
    return Run(
        {TeamCoopEventEp, fmt::format("Error getting Coop Event{0}: ", coopEventId), "Failed to get team coop_event"},
        TeamCoopEventRequest{.CoopEventId = coopEventId}, WholeAnswer<TeamCoopEventResponse>);
}

Task<bool> TeamService::IncrementTeamCoopEventAsync(int coopEventId, int score) {
    return Run({TeamCoopEventIncrementEp, fmt::format("Error incrementing Coop Event{0}: ", coopEventId),
                "Failed to increment team coop_event"},
               TeamCoopEventIncrementRequest{{.CoopEventId = coopEventId}, score}, Completion<>);
}

Task<bool> TeamService::SetTeamCoopEventClaimedAsync(int coopEventId, int rewardId, int scheduleId) {
    return Run(
        {TeamCoopEventSetClaimedEp, fmt::format("Error claiming Coop Event{0} reward {1}: ", coopEventId, rewardId),
         "Failed to claim team Coop Eventreward"},
        TeamCoopEventSetClaimedRequest{{.CoopEventId = coopEventId}, rewardId, scheduleId}, Completion<>);
}

Task<std::optional<TeamCoopEventResponse>> TeamService::CheckTeamCoopEventRewardsAsync() {
    return Run(
        {TeamCoopEventCheckRewardsEp, "Error checking rewards Coop Event: ", "Failed to check team coop_event rewards"},
        SocialBaseData{}, WholeAnswer<TeamCoopEventResponse>);
}

// --- Wars

Task<std::optional<WarState>> TeamService::GetWarStateAsync(std::string teamWarId) {
    return Run({TeamWarStateEp, "Error getting team war state: ", "Failed to get team war state"},
               TeamWarRequest{.TeamWarId = teamWarId}, StateIn);
}

Task<std::optional<WarRanking>> TeamService::GetWarRankingAsync(std::string teamWarId,
                                                                std::optional<std::string> teamId) {
    // An absent teamId is passed on as absent, not replaced by the player's own team.
    return Run({TeamWarRankingEp, "Error getting team war ranking: ", "Failed to get team war ranking"},
               TeamWarRankingRequest{{.TeamWarId = teamWarId}, teamId}, RankingIn);
}

Task<std::optional<WarRanking>> TeamService::GetWarPhaseRankingAsync(std::string teamWarId, int phase,
                                                                     std::optional<std::string> teamId) {
    return Run(
        {TeamWarPhaseRankingEp, "Error getting team war phase ranking: ", "Failed to get team war phase ranking"},
        TeamWarPhaseRankingRequest{{{.TeamWarId = teamWarId}, teamId}, phase}, RankingIn);
}

Task<bool> TeamService::AddWarScoreAsync(std::string teamWarId, std::int64_t score, int phase) {
    // Completion is given its type here because this answer is read as a TeamWarStateResponse, not
    // as the default TeamResponse. The answer is dropped, so a caller who wants the new state asks
    // GetWarStateAsync.
    return Run({TeamWarAddScoreEp, "Error adding team war score: ", "Failed to add team war score"},
               TeamWarAddScoreRequest{{.TeamWarId = teamWarId}, score, phase}, Completion<TeamWarStateResponse>);
}

}  // namespace social
