// The facade through which a game reaches teams. Every failure is logged. A read then gives a neutral value: an empty
// list or text, false, a team with an empty id, or no record. The creation and the three writes fail again.
#pragma once

#include "services/social/teams/team_service.h"

namespace social::TeamManager {

// Its events are those of the service; OnDispose is not meant for a game.
inline TeamEvents& Events() { return The<TeamEvents>(); }

Task<std::vector<Team>> SuggestedTeams();
Task<std::vector<Team>> Search(std::string term);
Task<Team> CreateTeam(std::string name, int badge, std::optional<std::string> description, TeamType type,
                      int requiredLevel, int capacity);
Task<Team> GetTeam(std::string teamId);
Task<std::string> GetMyTeamId();
Task<std::vector<std::string>> GetMyJoinRequests();
Task<bool> IsUserOnline();

Task<TeamCoopEventResponse> GetTeamCoopEvent(int coopEventId);  // an empty record stands for none
Task<bool> IncrementTeamCoopEvent(int coopEventId, int score);
Task<bool> SetTeamCoopEventClaimed(int coopEventId, int rewardId, int scheduleId);
Task<TeamCoopEventResponse> CheckTeamCoopEventRewards();

Task<TeamTopStatResponse> GetTeamTopStat(std::string statMetaId, int limit);
Task<PlayerTopStatResponse> GetPlayerTopStat(std::string statMetaId, int limit);

Task<std::optional<WarState>> GetWarState(std::string teamWarId);
Task<std::optional<WarRanking>> GetWarRanking(std::string teamWarId, std::optional<std::string> teamId);
Task<std::optional<WarRanking>> GetWarPhaseRanking(std::string teamWarId, int phase, std::optional<std::string> teamId);
Task<bool> AddWarScore(std::string teamWarId, std::int64_t score, int phase);

}  // namespace social::TeamManager
