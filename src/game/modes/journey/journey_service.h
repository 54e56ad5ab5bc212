// The player's progress in the journey: where they stand, what a day asks for and pays, and what can be bought.
// day_flow.h starts and ends days, and orders.h serves the customers.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/modes/journey/journey_records.h"

struct ItemData;
struct JourneyModeItemUpgradeCoinsData;
struct JourneyModeItemUpgradeData;
struct JourneyModeLevelConfig;

namespace JourneyModeService {

// --- switches and the saved record

bool IsFeatureEnabled();
bool IsFeatureUnlocked();
bool IsJourneyUpgradableVersionEnabled();
bool IsUpgradableVersionPlayed();
void OnUpgradableVersionPlayed();
void UnlockJourneyMode();

std::optional<JourneyModeUserData> GetUserData();
// The only way to change the record. What `change` does not touch stays as it is.
void SaveUserData(const std::function<void(JourneyModeUserData&)>& change);
void SetMapAndStepIndex(int mapIndex, int stepIndex, bool hasPurchasedCurrentMap);  // forgets stars and upgrades
// Makes a record that is unreadable or lies beyond the content valid again, and logs one line if it had to.
void RepairUserData();
// Gives full stars to the days that were played without stars.
void UpdatePlayedMapsForUpgradableJourney();

// --- the position

JourneyPosition NextDay();       // the saved one, on which the journey goes on
JourneyPosition CurrentDay();    // the one being played, also in a replay and while its result shows; else the next
JourneyPosition FollowingDay();  // the one after the current day once that is finished; until then, the current day

int GetTotalStepsForMap(int mapIndex);  // 0 for "coming soon"
int TotalIndexOf(JourneyPosition day);  // counts the days of all restaurants, from 0
JourneyPosition DayAfter(JourneyPosition day);
bool HasNextMapStep();
bool HasNextMap();
std::string GetNextMapName();  // a text key
std::string GetMapImage(int mapIndex);

// --- what a day holds

const JourneyModeLevelConfig* GetStepConfig(int mapIndex, int step);  // null where there is no such day
const JourneyModeLevelConfig* GetCurrentStepConfig();
int GetGoalForSpecificStep(int mapIndex, int stepIndex);
int GetGoalForCurrentStep();
int GetRandomSeed(const JourneyModeLevelConfig& config);
const ItemData* GetCurrentItemUnlockData();                 // null if no dish joins today
const JourneyCustomerData* GetCurrentCustomerUnlockData();  // null if no customer joins today
bool IsItemUnlockedOn(JourneyPosition day, std::string_view itemId);

// --- buying the restaurant of the next day

int GetNextMapUnlockCost();
int GetNextMapUnlockStarCost();
bool HasPurchasedMap();  // a restaurant without a price needs no purchase
bool CanUnlockNextMap();
void UnlockNextMap();

// --- upgrades

JourneyItemUpgradeData GetItemUpgradeData(std::string_view itemId);
const JourneyModeItemUpgradeCoinsData* GetItemUpgradeCoinsDataByItemData(const ItemData& item);  // null without prices
int PricePerPortion(const ItemData& item);                                                       // 0 without prices
void OnItemUpgrade(const JourneyModeItemUpgradeData& itemUpgradeData, int level);
bool HasAllItemsUpgraded();
std::vector<const JourneyModeItemUpgradeData*> UpgradesOnOffer();

// --- stars

int GetTotalStarsCollected();
int GetStarDataForLevel(int mapIndex, int stepIndex);
void OnJourneyItemCollected(const ItemData& item);
int CalculateStarsForLevel(const JourneyModeBeingPlayed& played);
// Saves the day's best stars and, unless it is a replay, moves on to the next day. Returns the coins that it earned.
int SaveFinishedDay(const JourneyModeBeingPlayed& played);

// --- the nodes of the tab

bool IsDayOpen(JourneyPosition day);
bool CanPlayFromNode(JourneyPosition day);

}  // namespace JourneyModeService
