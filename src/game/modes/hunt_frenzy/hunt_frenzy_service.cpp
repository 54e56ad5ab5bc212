/*
 * Decides which stage of the hunt frenzy comes next, whether it may start, how long it lasts, what
 * it puts on the map and what its quest pays. The functions keep no state of their own: they read
 * the configuration, the saved marks of started and completed events, and the records in Game().
 * TryStartNextHuntFrenzyEvent picks a quest and its first uncompleted event, then either creates a
 * start request or sets a new countdown of finds. Starting and ending are only requested here,
 * through records that other code has to act on.
 */
#include "game/modes/hunt_frenzy/hunt_frenzy_service.h"

#include <algorithm>
#include <cmath>

#include "app/config/config.h"
#include "base/containers/lists.h"
#include "base/core/log.h"
#include "base/math/random.h"
#include "ecs/value_of.h"
#include "game/boosters/spots/spots.h"
#include "game/level/tracking/level_events.h"
#include "game/map/map_service.h"
#include "game/map/sessions/game_sessions.h"
#include "game/map/tracking/mode_tracking_records.h"
#include "game/model/items/items.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/progression/progression_service.h"
#include "ui/views/create_view.h"

namespace {

const Logger logger{"HuntFrenzyService"};

GameEntity EventEntityOrWarning() {
    const GameEntity entity = HuntFrenzyService::TryGetLastCompletedOrCurrentEventEntity();
    if (!entity) logger.Warn("[Hunt Frenzy] Cannot find last completed or current event");
    return entity;
}

// The time left comes from the live countdown, so tracking has to happen while that record exists.
// With no event the duration is 0, and with no progress the required items are -1.
HuntFrenzyFacts FactsOfStage() {
    const HuntFrenzyEventData* event = HuntFrenzyService::TryGetCurrentOrLatestCompletedHuntFrenzyEvent();
    const HuntFrenzyEventProgress* progress = HuntFrenzyService::TryGetLastCompletedOrCurrentEventProgress();
    return {.DurationSeconds = event ? event->EventDurationInSeconds() : 0,
            .RemainingSeconds = ValueOf<HuntFrenzyActiveEventTimerCountdown>(),
            .ItemsRequired = progress ? progress->TotalAmountToCollect : -1};
}

}  // namespace

// --- authored records

const HuntFrenzyEventConfigurationData& HuntFrenzyEventData::EventConfiguration() const {
    // The step is chosen by the event's position in its quest, so the third event uses index 2 of
    // the easy or hard list. QuestData must point to the quest that holds this event.
    const TrovaraHuntFrenzyConfig& config = HuntFrenzyService::Settings();
    const auto& steps =
        config.IsHuntFrenzyOnHardMode ? config.EventConfigurationStepsHard : config.EventConfigurationStepsEasy;
    const int index = QuestData->TryGetIndexOf(*this);
    // A quest with more events than steps, or an event its quest doesn't know (index -1), falls
    // back to the first step. The chosen list therefore needs at least one entry, or at(0) throws.
    if (const auto* step = At(steps, index)) return *step;
    logger.Error("[Hunt Frenzy] cannot find event configuration for index {}", index);
    return steps.at(0);
}

float HuntFrenzyEventData::EventDurationInSeconds() const {
    return HuntFrenzyService::GetEventDurationInSeconds(&EventConfiguration());
}

int HuntFrenzyEventData::GetAmountOfItemsToSpawn() const {
    constexpr float LargestMultiplier = 1000;  // keeps an absurd remote value from overflowing
    // The lower bound of 1 ensures that at least as many items are spawned as must be collected.
    // With 4 to collect, a multiplier of 1.5 gives 6, and 0.5 is raised to 1 and gives 4.
    const float multiplier =
        std::clamp(HuntFrenzyService::Settings().HuntFrenzyExtraItemsSpawnMultiplier, 1.0f, LargestMultiplier);
    return static_cast<int>(std::lrint(multiplier * static_cast<float>(TotalItemsToCollect())));
}

// The existence of the saved entry is the mark, whatever its value. Entries are keyed by ID alone,
// so events of different quests must not share an ID.
bool HuntFrenzyEventData::IsStarted() const { return saved::frenzy::EventStarted[ID].Exists(); }
bool HuntFrenzyEventData::IsCompleted() const { return saved::frenzy::EventCompleted[ID].Exists(); }

// A quest without events counts as completed, since all_of is true for an empty list. That keeps
// it out of the choice of the next quest.
bool HuntFrenzyQuestData::IsQuestCompleted() const {
    return std::ranges::all_of(EventsData, &HuntFrenzyEventData::IsCompleted);
}
bool HuntFrenzyQuestData::IsQuestStarted() const {
    return std::ranges::any_of(EventsData, &HuntFrenzyEventData::IsStarted);
}

// Compares IDs rather than addresses, so a copy of an event is found too. The result is -1 when
// the quest doesn't hold the event.
int HuntFrenzyQuestData::TryGetIndexOf(const HuntFrenzyEventData& event) const {
    const auto found = std::ranges::find(EventsData, event.ID, &HuntFrenzyEventData::ID);
    return found == EventsData.end() ? -1 : static_cast<int>(found - EventsData.begin());
}

// Events are played in list order. The pointer leads into EventsData and is valid only as long as
// that list is unchanged.
const HuntFrenzyEventData* HuntFrenzyQuestData::GetFirstUncompletedEvent() const {
    const auto found = std::ranges::find_if_not(EventsData, &HuntFrenzyEventData::IsCompleted);
    if (found != EventsData.end()) return &*found;
    if (EventsData.empty()) {
        logger.Error("Hunt Frenzy: Quest {}, has not event cannot GetFirstUncompletedEvent", ID);
    } else {
        logger.Error("Hunt Frenzy: quest is fully completed, should not get event, check code");
    }
    return nullptr;
}

std::vector<GameEntity> GetHuntFrenzyCollectableItems() { return Game().Group(HuntFrenzyItemsMatcher).Entities(); }

namespace HuntFrenzyService {

const TrovaraHuntFrenzyConfig& Settings() { return Config<TrovaraHuntFrenzyConfig>(); }
bool IsHuntFrenzyFeatureEnabled() { return Settings().IsHuntFrenzyFeatureEnabled; }

// --- state

HuntFrenzyState GetHuntFrenzyState() {
    // A disabled feature overrides the record: the state reads Inactive even if Active is stored.
    // A missing record reads the same.
    const auto* state = Game().Find<HuntFrenzyStateRecord>();
    return state && IsHuntFrenzyFeatureEnabled() ? state->State : HuntFrenzyState::Inactive;
}

bool HasActiveHuntFrenzyEvent() {
    return IsHuntFrenzyState(HuntFrenzyState::Active) && Game().Has<HuntFrenzyActiveEvent>();
}
// Stricter than HasActiveHuntFrenzyEvent: a stage counts as being played only once its countdown
// exists as well.
bool IsPlayingHuntFrenzyEvent() {
    return HasActiveHuntFrenzyEvent() && Game().Has<HuntFrenzyActiveEventTimerCountdown>();
}
bool HasUserStartedAnyHuntFrenzyEvent() { return saved::frenzy::HasStartedAnyEvent.Exists(); }

bool HasAnyUncompletedQuest() {
    return std::ranges::any_of(Settings().HuntFrenzyQuests,
                               [](const auto& quest) { return !quest->IsQuestCompleted(); });
}

// A map without items counts as completed, since 0 >= 0.
bool IsPlayingMapCompleted() { return FoundCount() >= ItemsCount(); }

bool IsPlayerOnMapOfModeClassic() {
    const GameModeData* mode = GetCurrentMode();
    return mode && IsModeOrEquivalent(mode->Type, GameMode::Classic);
}

bool GetEventWidgetActiveState() {
    // An open tutorial popup hides the widget whatever else holds. Entities already marked
    // Destroyed don't count, here or for the flights below.
    if (Game().Group(All<HuntFrenzyTutorialPopup>().None<Destroyed>()).Count() > 0) return false;
    // Flights keep the widget up after the countdown has gone, so the last found item still has a
    // place to land.
    return Game().Has<HuntFrenzyFailedEventCooldown>() || IsPlayingHuntFrenzyEvent() ||
           Game().Group(All<HuntFrenzyFlyingElement>().None<Destroyed>()).Count() > 0;
}

bool CanUpdateTimerOnHuntFrenzy() { return IsUserOnGameplay({.AllowBoosterUsage = true}); }

const HuntFrenzyActiveEvent* TryGetHuntFrenzyEventComponent() {
    // Null also while the active event exists without its countdown, so a caller can rely on both
    // records when it gets a pointer.
    return IsPlayingHuntFrenzyEvent() ? Game().Find<HuntFrenzyActiveEvent>() : nullptr;
}

const HuntFrenzyLastEventResult* TryGetLatestEventResult() { return Game().Find<HuntFrenzyLastEventResult>(); }

GameEntity TryGetLastCompletedOrCurrentEventEntity() {
    // The result takes precedence over the active event. It has to be gone once a new stage runs,
    // or the callers would go on reading the old stage.
    const GameEntity result = Game().Holder<HuntFrenzyLastEventResult>();
    return result ? result : Game().Holder<HuntFrenzyActiveEvent>();
}

const HuntFrenzyEventData* TryGetCurrentOrLatestCompletedHuntFrenzyEvent() {
    const GameEntity entity = EventEntityOrWarning();
    if (!entity) return nullptr;
    const auto* result = entity.Find<HuntFrenzyLastEventResult>();
    // The entity was found by one of the two records, so without a result it must hold the active
    // event and Get is valid.
    return result ? result->EventData : entity.Get<HuntFrenzyActiveEvent>().EventData;
}

const HuntFrenzyEventProgress* TryGetLastCompletedOrCurrentEventProgress() {
    return EventEntityOrWarning().Find<HuntFrenzyEventProgress>();
}

std::string GetCurrentEventItemCollectionProgressText() {
    // Uses the lookup that doesn't warn, because having no stage is a normal case here and gives
    // an empty text.
    const auto* progress = TryGetLastCompletedOrCurrentEventEntity().Find<HuntFrenzyEventProgress>();
    return progress ? fmt::format("{}/{}", progress->CollectedAmount, progress->TotalAmountToCollect) : "";
}

// --- starting and ending a stage

int GetInitialAmountToCollect() {
    // The saved mark decides, so the initial amount applies until the player has started a first
    // stage, even across sessions.
    return HasUserStartedAnyHuntFrenzyEvent() ? Settings().HuntFrenzyNextEventsStartAtCollectedAmount
                                              : Settings().HuntFrenzyInitialEventStartAtCollectedAmount;
}

// The countdown record is absent during a stage, so requiring it also rules out a start while one
// is running.
bool CanStartNewHuntFrenzyEvent() {
    return IsHuntFrenzyFeatureEnabled() && IsHuntFrenzyState(HuntFrenzyState::Inactive) && HasAnyUncompletedQuest() &&
           Game().Has<HuntFrenzyCollectAmountLeftToNextEvent>() && IsPlayerOnMapOfModeClassic();
}

void LogHuntFrenzyStartNewEventState() {
    // Lists the conditions of CanStartNewHuntFrenzyEvent one by one to show which of them blocks a
    // start. Keep the two in step.
    logger.Info(
        "IsHuntFrenzyFeatureEnabled: {}\nHasActiveHuntFrenzyEvent: {}\nIsHuntFrenzyStateInactive: {}\n"
        "HasAnyUncompletedQuest: {}\nHasHuntFrenzyCollectAmountLeftToNextEvent: {}\nIsPlayerOnMapOfModeClassic: {}\n",
        IsHuntFrenzyFeatureEnabled(), HasActiveHuntFrenzyEvent(), IsHuntFrenzyState(HuntFrenzyState::Inactive),
        HasAnyUncompletedQuest(), Game().Has<HuntFrenzyCollectAmountLeftToNextEvent>(), IsPlayerOnMapOfModeClassic());
}

bool CanStartHuntFrenzyEvents() {
    // Checks neither for uncompleted quests nor for the mode of the map, unlike
    // CanStartNewHuntFrenzyEvent. A refusal is logged as an error.
    if (IsHuntFrenzyFeatureEnabled() && IsPlayingMap() && !HasActiveHuntFrenzyEvent()) return true;
    logger.Error("Hunt Frenzy: cannot start: feature enabled: {}, is on map: {}, event active: {}",
                 IsHuntFrenzyFeatureEnabled(), IsPlayingMap(), HasActiveHuntFrenzyEvent());
    return false;
}

bool HasEnoughSpawnersForHuntFrenzyItems(const HuntFrenzyEventData& event, int& amountLeftToCollect) {
    const int toSpawn = event.GetAmountOfItemsToSpawn();
    // With 6 items to spawn and 4 free spots the shortfall is 2. With 9 free spots the difference
    // of -3 becomes 0 and the stage fits. The output is written in both cases.
    amountLeftToCollect = std::max(toSpawn - FreeSpotsCount(true), 0);
    if (amountLeftToCollect == 0) return true;
    logger.Warn(
        "[Hunt Frenzy]: cannot start, not enough spawners. Frenzy Items to collect {}, Frenzy Items to spawn: {}, "
        "collectable left to collect before spawn: {}",
        event.TotalItemsToCollect(), toSpawn, amountLeftToCollect);
    return false;
}

bool CanStartHuntFrenzyOrHasAmountLeftToCollect(const HuntFrenzyEventData& event, int& amountLeftToCollect) {
    // Evaluated before the return and kept in a variable, so that both checks run every time. The
    // caller gets the shortfall even when the start is refused for another reason.
    const bool canStart = CanStartHuntFrenzyEvents();
    return HasEnoughSpawnersForHuntFrenzyItems(event, amountLeftToCollect) && canStart;
}

std::vector<const HuntFrenzyEventData*> GetAllHuntFrenzyEventsFromAllQuests() {
    std::vector<const HuntFrenzyEventData*> events;
    for (const AssetRef<HuntFrenzyQuestData>& quest : Settings().HuntFrenzyQuests) {
        for (const HuntFrenzyEventData& event : quest->EventsData) events.push_back(&event);
    }
    return events;
}

const HuntFrenzyQuestData* GetStartedUncompletedQuestOrRandomUncompletedQuest() {
    std::vector<const HuntFrenzyQuestData*> uncompleted;
    for (const AssetRef<HuntFrenzyQuestData>& quest : Settings().HuntFrenzyQuests) {
        // A quest already begun is returned at once, so it is finished before another is drawn.
        // Chance decides only when no quest is under way.
        if (quest->IsQuestStartedAndUncompleted()) return quest.Get();
        if (!quest->IsQuestCompleted()) uncompleted.push_back(quest.Get());
    }
    if (!uncompleted.empty()) return The<RandomServices>().Game.Element(uncompleted);
    logger.Error("Hunt Fever: cannot get uncompleted quest, all are completed.");
    return nullptr;
}

void TryStartNextHuntFrenzyEvent() {
    const HuntFrenzyQuestData* quest = GetStartedUncompletedQuestOrRandomUncompletedQuest();
    const HuntFrenzyEventData* event = quest ? quest->GetFirstUncompletedEvent() : nullptr;
    if (!event) return;
    int missingSpots = 0;
    if (CanStartHuntFrenzyOrHasAmountLeftToCollect(*event, missingSpots)) {
        // Only asks for the start. The request carries the chosen quest and event, so whoever
        // handles it needn't choose again, which could draw a different quest.
        Game().Create(HuntFrenzyStartEventRequest{quest, event});
    } else if (missingSpots != 0) {
        // The shortfall becomes the new countdown: 2 missing spots mean 2 more finds before the
        // next attempt. If there are enough spots but the start was refused, nothing changes.
        Game().Replace(HuntFrenzyCollectAmountLeftToNextEvent{missingSpots});
    }
}

// The more areas are unlocked, the further along the percentage list the reduction is read. With
// 300 seconds and a list of 0, 10, 20, two areas select index 1, take off 30 and leave 270. Five
// areas stay at the last entry and leave 240. Without a step the default is returned unreduced.
float GetEventDurationInSeconds(const HuntFrenzyEventConfigurationData* step) {
    constexpr float DefaultSeconds = 300;
    if (!step) return DefaultSeconds;
    const float seconds = step->EventDurationInSeconds;
    const std::vector<int>& percentages = Settings().EventDurationUnlockedAreasReduction;
    if (percentages.empty()) return seconds;
    const int areas = Game().Group(UnlockedAreaMatcher).Count();
    const int index = ClampedIndex(areas - 1, percentages.size());
    const float reduction = seconds * static_cast<float>(percentages[index]) / 100;
    logger.Debug(
        "Time calculation :Unlocked areas {}\nselected index {}\nreduction percentage {}\nreduction {}\n"
        "normal duration {}\nduration minus red. {}",
        areas, index, percentages[index], reduction, seconds, seconds - reduction);
    return seconds - reduction;
}

void DismissHuntFrenzyEvent() {
    // Makes a second dismissal harmless, because the first has already moved the state away from
    // Active.
    if (!IsPlayingHuntFrenzyEvent()) return;
    // On a finished map only the popup of the result leads on.
    if (IsPlayingMapCompleted()) return Game().Replace(HuntFrenzyStateRecord{HuntFrenzyState::Completed});
    // Must come before the state changes, while the event and countdown that the facts are read
    // from are certain to exist.
    TrackEventEnd("Dismiss");
    Game().Replace(HuntFrenzyStateRecord{HuntFrenzyState::Inactive});
}

void TrackEventStart() { TrackHuntFrenzyEventStart(FactsOfStage()); }
void TrackEventEnd(std::string result) { TrackTrovaraHuntFrenzyEventEnd(FactsOfStage(), std::move(result)); }

// --- items and rewards

void SpawnHuntFrenzyItemsOnMap(const HuntFrenzyQuestData& quest, const HuntFrenzyEventData& event) {
    // Passes the same true as the FreeSpotsCount call in HasEnoughSpawnersForHuntFrenzyItems. The
    // check and the spawning have to look at the same kind of spots.
    const std::vector<GameEntity> spots = GetAllGenericOrReusableSpawners(true);
    const int wanted = event.GetAmountOfItemsToSpawn(), available = static_cast<int>(spots.size());
    logger.Debug("Hunt Frenzy: spawn items: amount To collect {}, amount to spawn: {}, spawners count: {}",
                 event.TotalItemsToCollect(), wanted, available);
    if (available < wanted) {
        // The check before the start should rule this out. If it happens anyway, the loop below
        // fills the spots there are and doesn't read past the end of the list.
        logger.Error(
            "Hunt Frenzy Error: amount to spawn {},amount to collect: {}, not enough, check code on "
            "HasEnoughSpawnersForHuntFrenzyItems",
            wanted, available);
    }
    for (int i = 0; i < std::min(wanted, available); ++i) SpawnHuntFrenzyItemOnMap(quest, event, spots[i]);
}

void SpawnHuntFrenzyItemOnMap(const HuntFrenzyQuestData& quest, const HuntFrenzyEventData& event, GameEntity spawner) {
    if (!spawner) return logger.Error("Hunt Frenzy: spawner is null");
    const GameEntity item =
        TrySpawnCollectableOnGenericOrReusableSpawner(*event.ItemData, spawner, {.IsHighPriority = true});
    if (!item) return logger.Error("[Hunt Frenzy] item spawn failed");
    // The record stores pointers, not copies, so the quest and event passed in must outlive the
    // item. They belong to the configuration's assets, not to the caller's stack.
    item.Add(HuntFrenzyCollectableItem{&quest, &event});
    item.Add(HuntFrenzyItemTracking{std::string(TrackingId(*event.ItemData))});
    item.Set<FallbackHintTarget>(true);
}

void DestroyAllHuntFrenzyCollectableItemsFromMap() {
    if (!IsPlayingMap()) return;
    const std::vector<GameEntity> items = GetHuntFrenzyCollectableItems();
    // Items are only marked here, and the list is a copy, so the loop isn't disturbed by changes
    // to the group.
    for (const GameEntity item : items) item.Set<Destroyed>(true);
    logger.Debug("Hunt Frenzy: destroyed {} items", items.size());
}

std::vector<ProductReward> GetRandomWeightProductRewards() {
    const std::vector<HuntFrenzyQuestReward>& tables = Settings().HuntFrenzyQuestRewards;
    // A version beyond the tables uses the last one: 5 with three tables gives index 2. There must
    // be at least one table.
    const HuntFrenzyQuestReward& table =
        tables.at(ClampedIndex(Settings().HuntFrenzyQuestRewardsVersion, tables.size()));
    std::vector<ProductReward> rewards;
    for (const ProductRewardRandomWeighted& line : table.HuntFrenzyQuestRewards) {
        // The drawn amount is remembered by the line, which lives in the shared configuration.
        // Clearing it first gives each call a new draw.
        line.ClearPreviousCalculateWeightedRandomAmount();
        ProductReward reward = line.GetProductReward(The<RandomServices>().Game);
        // Lines that drew an amount of 0 are left out, so the list can be shorter than the table,
        // or empty.
        if (*reward.Amount != 0) rewards.push_back(std::move(reward));
    }
    return rewards;
}

void ShowProgressPopup() {
    // Without a result there is nothing to show, so the result record has to be added before this
    // is called.
    if (TryGetLatestEventResult()) CreateGamePopup("HuntFrenzyProgressPopupView");
}

}  // namespace HuntFrenzyService
