// The catalogue of the game's analytics events. Those that describe a level are in level/tracking. The names of events
// and parameters, their order, their types and the versions are a contract with those who read the reports.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "app/tracking/tracking.h"
#include "base/core/clock.h"

enum class GameMode;
struct ItemData;

// Sends an event of version 3, after refreshing the user properties that describe the player's progress. The name of
// the operation starts its debug line.
void TrackWithUserProperties(std::string_view operation, std::string event, FendralParameters parameters);

void TrackTrovaraLevelUnlocked(int levelNumber, std::string levelId, int totalScore);
void TrackTrovaraPopupFlow(std::string flowName, std::string result);

// --- The inventory and the wallet

// `type` is the name of a ConsumableType.
void TrackTrovaraCurrencyReceive(std::string_view type, int amount, int balance, std::string_view location);
void TrackTrovaraCurrencySpend(std::string_view type, int amount, int balance, std::string_view location);

struct CurrencyTransaction {
    std::string TrackingName;  // of the currency
    double Quantity = 0, Balance = 0;
    std::string TriggerLocation, Details;
    FendralParameters OtherParameters;
};
void TrackCurrenciesReceived(const CurrencyTransaction& transaction);
void TrackCurrenciesSpend(const CurrencyTransaction& transaction);

enum class EventSource { RewardedVideo };
enum class MapResultType { Complete, Timeout };
std::string ToTrackingName(EventSource source);
std::string ToTrackingName(MapResultType result);

void TrackTrovaraAddTime(std::string_view worldId, GameMode gameMode, std::string mapId, int secondsAdded,
                         EventSource source);

// --- Ads

struct AdImpressionData {
    std::string NetworkName, AdUnitIdentifier, AdFormat;
    double Revenue = 0;  // in US dollars
};
void OnAdRevenuePaidEvent(const AdImpressionData* impressionData);  // null sends nothing
void TrackSkelvarNoAdsTempPurchase(int durationSeconds, std::string startTime);

// --- Time-limited events. The last argument is the id of an event that runs at the same time.

void TrackTrovaraEventStart(std::string eventId, DateTime time, std::optional<std::string> simultaneousEventId);
void TrackTrovaraEventEnd(std::string eventId, DateTime time, float timerSeconds, int starsCount, int rank,
                          std::optional<std::string> simultaneousEventId);
void TrackTrovaraEventLive(std::string eventId);

// --- The daily bonus and collections

void TrackTrovaraDailyBonusClaimedEvent(std::string dailyBonusType, int day, std::string sceneId);

struct CollectionQuestProgress {
    std::string Name;
    int UncollectedItems = 0, Items = 0;            // of this set
    int TotalUncollectedItems = 0, TotalItems = 0;  // of all sets
};
void TrackTrovaraCollectionsUnlocked(int totalCollectedItems);
void TrackTrovaraCollectionBadgeClaimed(std::string_view badgeTitle);
void TrackTrovaraCollectionBadgeReceived(std::string_view badgeTitle);
void TrackTrovaraCollectionItemCollected(const ItemData& item, const CollectionQuestProgress& quest, bool isAdUnlock);

// --- The progression funnel

void TrackJumbleProgressionFunnel(std::string step);
void TrackDailyCollectionUnlockProgress();
void TrackDailyCollectionTutorialCompleteProgress();
void TrackDailyCollectionQuestCompleteProgress();
void TrackTrovaraEndOfContent();
void TrackExperimentFeatureUnlocked(std::string featureName, int featureVersion);

// --- Social accounts

void TrackTrovaraSocialLogin(std::string platform);
void TrackTrovaraSocialLogout(std::string platform);
