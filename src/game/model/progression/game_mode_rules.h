// Rules derived from GameModeData.
#pragma once

#include "game/model/modes/game_mode.h"

#include <string>
#include <string_view>
#include <vector>

struct GameModeData;
struct MapLoadingOptions;

const GameModeData* FindMode(GameMode type);  // null where it is not configured
std::vector<const GameModeData*> ModesUnlockedBy(const GameModeData& mode);

std::string TextKey(const GameModeData& mode, std::string_view of = "Name");  // or "Text"
std::string UnderscoreTypeName(GameMode mode);                                // elite_hunt_night
std::string CodeName(const GameModeData& mode);
std::string TutorialDescriptionFormatted(const GameModeData& mode);
std::string MapCompletePopup(const GameModeData& mode, bool newContentUnlocked, bool isPlayingHuntFrenzy = false);
std::string TimeoutPopup(const GameModeData& mode);
bool IsTutorialComplete(const GameModeData& mode);
void SetTutorialComplete(const GameModeData& mode);        // for a mode with a tutorial popup
bool HasPauseTimerOnLevelStart(const GameModeData& mode);  // the timer waits until the player starts

bool HasRivals(const GameModeData& mode);  // who go on searching whatever the player does
// Whether offers may treat a map of this mode as a step of the player's usual progress.
bool BelongsToMainFlow(const GameModeData& mode);
// Whether every completion announces new content. Otherwise only the first completion of a classic map does.
bool UnlocksContentOnEveryWin(const GameModeData& mode);

// In seconds. The loading options override the mode's values, and modes with their own configuration add theirs.
float TotalTimerSeconds(const GameModeData& mode, const MapLoadingOptions* options);
float InitialTimerValue(const GameModeData& mode, const MapLoadingOptions* options);
int SecondsToAdd(const GameModeData& mode, const MapLoadingOptions* options);  // added by an hourglass
