// The rules of the hunt race. Each find moves the player up a board of simulated players; the top 100 move up a league;
// and each Saturday everybody starts again.
#pragma once

#include <chrono>
#include <optional>

#include "base/core/enums.h"
#include "ecs/entity.h"
#include "game/liveops/hunt_race/leaderboard_config.h"

// The week and the leagues. All times are the device's local time.
namespace LeaderboardService {

inline constexpr int LeagueUpRank = 100, BestPositionOnLeaderboard = 4;
inline constexpr auto LastLeague = static_cast<LeaderboardLeagueType>(ValuesOf<LeaderboardLeagueType>().back().Number);
inline constexpr std::chrono::days Week{7};

bool IsEnd();
void ObserveClock();  // for the end of the week; call it each minute
bool IsRunning();
DateTime GetWeekStartDateTime(DateTime now);  // Saturday at 03:00, also when that is still ahead
std::chrono::sys_days GetLastDateForDay(std::chrono::sys_days date, std::chrono::weekday dayOfWeek);

LeaderboardLeagueType CurrentLeague();
LeaderboardLeagueType NextLeague(LeaderboardLeagueType league);  // the last one stays
std::string NameKey(LeaderboardLeagueType league);               // of its translated name
bool IsLeagueEndless();
int ItemsNeededToLeagueUp();  // in the current league
const LeaderboardLeagueAttributes& GetLeagueAttributes(LeaderboardLeagueType league);
const LeaderboardLeagueSpesification& GetLeagueSpecification(LeaderboardLeagueType league);

// The ranks of a window of rows around `currentRank`, from the top down, and the row of that rank.
std::vector<int> GetRanks(int currentRank, int rowCount);
constexpr int GetPlayerIndex(int rowCount) { return (rowCount - 1) / 2; }

// The places that `finds` gain in a league with a league-up, where `itemsNeeded` finds cross the whole board.
int PlacesGained(int players, int itemsNeeded, int finds);

}  // namespace LeaderboardService

namespace HuntRaceLeaderboardService {

const TrovaraHuntRaceLeaderboardConfig& Settings();
bool IsFeatureEnabled();
bool IsFeatureEnabledAndUnlocked();
bool IsFeatureUnlockStateChanged();  // the finds for the unlock are complete
bool IsPlayingSupportedMap();
int GetAmountOfPlayerOnCurrentLeaderboard();
TimeSpan GetRemainingTimeForWeeklyLeaderboard();
std::optional<DateTime> TryGetWeeklyLeaderboardEndTime();

void UnlockLeaderboardFeature();
void StartNewWeeklyHuntRace();
// The clock stands in the week before this one, which has ended only because the clock was wrong.
bool IsInWeekBefore();
void ReturnToWeekBefore();
void StartLeaderboard(int initialIncrease, LeaderboardLeagueType league);
// Pays the next league's rewards and reports the league-up, once for each board.
void PayLeagueUp();
void MoveToNextLeague();

// --- the progress popup

bool IsShowLeaderboardPopupOnAmountCollectedActive();
bool IsProgressPopupOnlyOnAdBreakModeActive();  // an ad break can come, so the popup waits for it
bool ShouldShowProgressPopupOnAdBreak();
void SetInitialAmountLeftToCollectToShowProgressPopup();
void ShowAdBreakFromLeaderboardProgressPopup();

// --- views. Each returns the popup's entity, or null while the race is locked.

GameEntity ShowLeaderboardIntroPopup();
GameEntity ShowLeaderboardRankPopup();
GameEntity ShowLeaderboardProfilePopup();
GameEntity ShowLeaderboardLeaguesPopup();
GameEntity ShowLeaderboardLeagueUpPopup();
GameEntity ShowLeaderboardEndOfWeek();

}  // namespace HuntRaceLeaderboardService

// The steps of the race's funnel in analytics. Each carries the number of weeks joined.
void TrackLeaderboardStart();
void TrackLeaderboardLeagueUp();  // names the league that is being left
void TrackLeaderboardEnd();
