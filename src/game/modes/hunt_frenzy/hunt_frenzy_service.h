// The rules of the hunt frenzy: a timed search for extra items inside a classic map.
#pragma once

#include <vector>

#include "app/data/persistent.h"
#include "game/map/item_records.h"
#include "game/map/map_queries.h"
#include "game/modes/hunt_frenzy/hunt_frenzy_data.h"
#include "game/modes/hunt_frenzy/hunt_frenzy_records.h"

namespace saved::frenzy {
inline const Persistent<bool> HasStartedAnyEvent{"Game.Trovara.HuntFrenzy.HasUserStartedAnyHuntFrenzyEvent"};
inline const Persistent<bool> EventStarted{"Game.Trovara.HuntFrenzy.{0}.EventStarted"};
inline const Persistent<bool> EventCompleted{"Game.Trovara.HuntFrenzy.{0}.EventCompleted"};
inline const Persistent<bool> HasFailedEventBefore{"Game.Trovara.HuntFrenzy.HasFailedEventBefore"};
inline const Persistent<bool> TooltipShown{"Game.Trovara.HuntFrenzy.ToolipShown"};    // saves have this spelling
inline const Persistent<std::string> ChestOwed{"Game.Trovara.HuntFrenzy.ChestOwed"};  // a quest's ID
}  // namespace saved::frenzy

inline constexpr auto HuntFrenzyItemsMatcher =
    All<Collectable, HuntFrenzyCollectableItem>().None<Destroyed, GenericCollectable>();
inline constexpr auto UncollectedHuntFrenzyItemsMatcher =
    All<Collectable, HuntFrenzyCollectableItem>().None<Destroyed, GenericCollectable, Collected>();

std::vector<GameEntity> GetHuntFrenzyCollectableItems();  // found or not

namespace HuntFrenzyService {

const TrovaraHuntFrenzyConfig& Settings();
bool IsHuntFrenzyFeatureEnabled();

// --- state

HuntFrenzyState GetHuntFrenzyState();
inline bool IsHuntFrenzyState(HuntFrenzyState state) { return GetHuntFrenzyState() == state; }
bool HasActiveHuntFrenzyEvent();
bool IsPlayingHuntFrenzyEvent();  // a stage is active and has its countdown
bool HasUserStartedAnyHuntFrenzyEvent();
bool HasAnyUncompletedQuest();
bool IsPlayingMapCompleted();
bool IsPlayerOnMapOfModeClassic();
bool GetEventWidgetActiveState();
bool CanUpdateTimerOnHuntFrenzy();

// These return null if there is none.
const HuntFrenzyActiveEvent* TryGetHuntFrenzyEventComponent();
const HuntFrenzyLastEventResult* TryGetLatestEventResult();
GameEntity TryGetLastCompletedOrCurrentEventEntity();
const HuntFrenzyEventData* TryGetCurrentOrLatestCompletedHuntFrenzyEvent();
const HuntFrenzyEventProgress* TryGetLastCompletedOrCurrentEventProgress();
std::string GetCurrentEventItemCollectionProgressText();  // "2/5", or empty

// --- starting and ending a stage

int GetInitialAmountToCollect();
bool CanStartNewHuntFrenzyEvent();  // whether finds count towards the next stage
void LogHuntFrenzyStartNewEventState();
bool CanStartHuntFrenzyEvents();  // logs an error if not
bool HasEnoughSpawnersForHuntFrenzyItems(const HuntFrenzyEventData& event, int& amountLeftToCollect);
bool CanStartHuntFrenzyOrHasAmountLeftToCollect(const HuntFrenzyEventData& event, int& amountLeftToCollect);
std::vector<const HuntFrenzyEventData*> GetAllHuntFrenzyEventsFromAllQuests();
const HuntFrenzyQuestData* GetStartedUncompletedQuestOrRandomUncompletedQuest();
// If the map has too few free spots, the player must first find as many items as spots are missing.
void TryStartNextHuntFrenzyEvent();
float GetEventDurationInSeconds(const HuntFrenzyEventConfigurationData* step);
// Ends the stage without a result, and it is offered again next time. On a finished map it counts as lost.
void DismissHuntFrenzyEvent();

// These report the current or last stage to analytics.
void TrackEventStart();
void TrackEventEnd(std::string result);

// --- items and rewards

void SpawnHuntFrenzyItemsOnMap(const HuntFrenzyQuestData& quest, const HuntFrenzyEventData& event);
void SpawnHuntFrenzyItemOnMap(const HuntFrenzyQuestData& quest, const HuntFrenzyEventData& event, GameEntity spawner);
void DestroyAllHuntFrenzyCollectableItemsFromMap();
std::vector<ProductReward> GetRandomWeightProductRewards();  // each call draws anew
void ShowProgressPopup();                                    // does nothing without a last result

}  // namespace HuntFrenzyService
