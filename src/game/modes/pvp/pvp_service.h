// The rules of the duel, and its ways in and out. A match is a series of stages, each on a map of its own. The first
// player to find all its items ends the stage, and the one with the fewest is out.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/modes/pvp/pvp_config.h"
#include "game/modes/pvp/pvp_records.h"

enum class PvpTrackingProgressionFunnelType { Unlock, AvatarSelected, FirstStart };

namespace PvpService {

constexpr int MostOpponents = 3;  // there are words for four places

const TrovaraPvpConfig& Settings();
bool IsPvpEnabled();
void LogPvp(std::string_view message);

// --- players

GameEntity CreatePlayerEntity();  // returns the existing one if there is one
GameEntity CreateRandomPvpAIEntity(std::string id, int playerOrder);
std::vector<GameEntity> CreateRandomOpponents();  // in place of the previous ones
void DestroyOpponents();

GameEntity GetPlayerEntity();  // null until it is created
// All of these are in the players' order.
std::vector<GameEntity> GetAllPvpPlayers();
std::vector<GameEntity> GetAllNonEliminatedPvpOpponents();

// --- a stage

PvpGameState State();
const PvpStageData& Stage();  // all zero outside a match

void BeginStage(int target);
void CountDownOpponents();       // by one second
int FoundBy(GameEntity player);  // in this stage
void Score(GameEntity player);
bool HasReachedTarget(GameEntity player);

// By finds in the stage. On a tie the human comes first, and those who left the match earlier come last.
std::vector<GameEntity> GetPlayersInScoreboardOrderForStageResult();
int GetPlayerScoreboardPlacementInStage(GameEntity player);  // from 0
GameEntity StageLoser();
bool IsLastStage();
bool HasPlayerWon();

void ClearMatch();  // removes the stage, the opponents and the human's elimination, without a state event

int GetRandomQuestCountForStage();
float GetRandomFindPlayerDuration();

// --- the prize of a won match

const ProductReward& GetRandomReward();
// Where the prize needs no video, it is owed from the win on, and paid even if the match or the game ends before the
// player has answered.
void OwePrize(const ProductReward& prize);  // one of those above
const ProductReward& PrizeOnOffer();        // the one that is owed, or else a random one
void ForgetPrizeOwed();                     // it was claimed or declined
void PayPrizeOwed();

// --- screens and maps

void OpenLobbyScreenOrAvatarSelectionOnFirstSession();
// Unless they are forced, these two do nothing while a map is played.
void OpenLobbyScreen(bool forceOpen);
GameEntity OpenAvatarSelectionPopup(bool forceOpen);  // null if it does not open
GameEntity OpenLobbyFor(PvpMatchmaking matchmaking);  // for a race

void LoadPvpMap(int index);  // 0 shuffles the maps first
void LoadNextPvpMap();
void GoBackToPvpMode();  // to the duel's card at home
// After a match: to the map from which a weekend match was entered, or else home.
void ReturnFromMatch();

// --- saved counts and analytics

int GetTotalMatchesPlayed();
void IncrementTotalMatchesPlayed();

// Each step is sent once, and none after a later one.
void TrySendFunnelValueOnTrackingIfNeverTrackedBefore(PvpTrackingProgressionFunnelType funnelType);
void TrackPvpLevelStart();
void TrackStageComplete(bool isLeaving);

}  // namespace PvpService

namespace PvpUserDataService {

int GetEarnedCupCount();
void SetEarnedCupCount(int count);
bool GetAnnouncementPopupShown();
void SetAnnouncementPopupShown();

}  // namespace PvpUserDataService
