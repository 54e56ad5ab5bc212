// A day from its start to its end: the map's load, the popups and curtains that open it, its result and what follows.
#pragma once

#include <string>

#include "base/tasks/task.h"
#include "ecs/entity.h"
#include "game/modes/journey/journey_records.h"

// The templates of the journey's popups.
namespace JourneyModeKeyedAssetsCatalog {
inline constexpr const char* JourneyAnnouncementPopupRef = "JourneyAnnouncementPopup";
inline constexpr const char* JourneyModeGoalPopupRef = "JourneyModeGoalPopup";
inline constexpr const char* JourneyModeMapCompletePopupRef = "JourneyModeMapCompletePopup";
inline constexpr const char* JourneyModeNewCustomerUnlockedPopupRef = "JourneyModeNewCustomerUnlockedPopup";
inline constexpr const char* JourneyModeNewFoodUnlockedPopupRef = "JourneyModeNewFoodUnlockedPopup";
inline constexpr const char* JourneyModeTimeoutPopupRef = "JourneyModeTimeoutPopup";
inline constexpr const char* JourneyNewRestaurantUnlockedPopupRef = "JourneyNewRestaurantUnlockedPopup";
inline constexpr const char* JourneyUpgradePopupRef = "JourneyUpgradePopup";
inline constexpr const char* JourneyWelcomePopupRef = "JourneyWelcomePopup";
inline constexpr const char* TrovaraGameUiJourneyRef = "TrovaraGameUiJourney";
}  // namespace JourneyModeKeyedAssetsCatalog

// On the entity of the result's popup. The coins are in the wallet already.
struct JourneyDayResult {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "JourneyDayResult"};
    JourneyPosition Day;
    int Stars = 0, Coins = 0;
};

namespace JourneyModeService {

// Starts the saved day, or goes to the Journey tab if there is none or its restaurant is not bought.
void LoadNextJourneyMap();
void PlayFromNode(JourneyPosition day);  // an earlier day is played as a replay
void RestartCurrentMap();                // a replay stays one

// Runs the popups and the curtains, and then lets the clock run. It ends with the map.
Task<> OnJourneyMapLoaded(Scope& map);

// Finishes the day, once: saves it, pays it and opens its result.
void OnJourneyMapCompleted();
void OnMapCompletePopupClosed();
void OnTimeoutPopupClosed();

void GoBackHomeToJourneyMode();
void OnExitJourneyMap();  // called when the day's map is unloaded or replaced, for whatever reason

bool IsWelcomePopupShown();
bool IsAnnouncementPopupShown();
GameEntity ShowWelcomePopup();
void ShowAnnouncementPopup();
void ShowNewRestaurantPopup();

// Returns whether an ad was shown.
Task<bool> ShowInterIfRequirementMet(Scope& scope);

}  // namespace JourneyModeService

namespace JourneyModeTrackingExtension {
void TrackJourneyKitchenUnlock(const std::string& kitchenName, int kitchenIndex);
void TrackJourneyItemUpgrade(const std::string& name, int previousLevel, int currentLevel, int cost, int maxLevel);
}  // namespace JourneyModeTrackingExtension
