// The rules of the jumble: what a step asks for, which taps answer it, and what time and score are worth.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/modes/jumble/jumble_config.h"
#include "game/modes/jumble/jumble_records.h"

class LevelGeneratorJumble;
struct MapData;

// The templates that the jumble creates.
namespace JumbleKeyedAssetsCatalog {
inline constexpr const char* BackgroundPatternRef = "JumbleBackground";
inline constexpr const char* CorrectTapView_JumbleRef = "CorrectTapView_Jumble";
inline constexpr const char* JumbleNextStepPopupRef = "JumbleNextStepPopup";
inline constexpr const char* JumbleStageCompletePopupRef = "JumbleStageCompletePopup";
inline constexpr const char* JumbleStageStartPopupRef = "JumbleStageStartPopup";
inline constexpr const char* JumbleSurfacingPopupRef = "JumbleSurfacingPopupView";
inline constexpr const char* JumbleTimeOutPopupRef = "JumbleTimeOutPopup";
}  // namespace JumbleKeyedAssetsCatalog

namespace JumbleService {

const TrovaraJumbleConfig& Settings();
bool IsJumbleEnabled();
bool IsPlayingJumbleMap();
const MapData* JumbleMap();  // the one on the home screen's card; null if the content has none

// --- the run
JumbleStateType GetJumbleState();
bool IsSearching();  // a step is in progress, and the time has not run out
std::optional<int> TryGetCurrentStageIndex();
bool HasCurrentStage();
const JumbleCurrentStageStep* TryGetCurrentStageStep();  // null if there is none
int CurrentScore();
int GetRequiredCollectItemCountInThisStage();  // the requirements of all its steps
bool AreAllRequirementsOnStepCompleted();
void LogCurrentStageStep();

// Draws the requirements of a new step. The board must have a tagged item.
std::vector<JumbleStageStepRequirement> GetStepRequirements();
int GetCategoryAmountToFindOnRequirement(int available);

// --- items
std::vector<std::string> GetCollectableItemCategoriesAndItemName(GameEntity item);  // its name comes first
bool IsRequiredItem(GameEntity item);
Rect BoundsOnBoard(GameEntity item);  // of its picture at full size, whatever its view is doing
std::string TextKeyOfTag(std::string_view categoryOrItemName);

// --- time, score and ads
void AddTimeToLevelTimer(int seconds);  // the result stays between 0 and the initial time
int GetSecondsToAddOnStageComplete(int stageIndex);
int GetJumbleStarsBasedOnScore(int score);
float BetterThanPercent(int score);
int GetJumbleHighScore(std::string_view mapId);
void SaveJumbleHighScore(std::string_view mapId, int score);  // unless a higher one is stored
bool ShouldShowInterstitial();
void RestartInterstitialInterval();

// --- the board
Vec2 BoardSize();

struct Board {
    GameEntity Area;
    const LevelGeneratorJumble* Generator = nullptr;
};
// Logs why if it returns nothing.
std::optional<Board> CanCreateJumbleItemsOnMap();

}  // namespace JumbleService
