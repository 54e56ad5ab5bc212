/*
 * Runs the timed stages of the hunt frenzy as a set of reactive systems that share records on the
 * game's entities. Ordinary finds count down to a start request, which sets up the stage and makes
 * the state Active. Finding the required items or running out of time makes it Completed; the
 * result is then drawn from the progress, and the state returns to Inactive, which resets
 * everything for the next countdown. Leaving the map goes straight to Inactive. Started and
 * completed stages, and a chest still owed, are kept in the save.
 */
#include "game/modes/hunt_frenzy/hunt_frenzy_feature.h"

#include "app/config/config.h"
#include "base/core/log.h"
#include "ecs/reactive.h"
#include "game/economy/flights/flights_config.h"
#include "game/economy/flights/flying_elements_service.h"
#include "game/map/device_time/device_time.h"
#include "game/map/finds.h"
#include "game/map/items/collectable_view.h"
#include "game/map/loading/custom_level_provider.h"
#include "game/map/map_service.h"
#include "game/map/sessions/calm_moment.h"
#include "game/map/sessions/interruption_records.h"
#include "game/map/side_hunt.h"
#include "game/map/taps/find_sound.h"
#include "game/model/menus/ui_slots.h"
#include "game/modes/hunt_frenzy/hunt_frenzy_service.h"
#include "ui/modals/modal_service.h"
#include "ui/sound/sounds.h"
#include "ui/views/create_view.h"

namespace {

using namespace HuntFrenzyService;
using Batch = std::span<const GameEntity>;

const Logger logger{"HuntFrenzy"};

// Several systems wait for this record to be added, so replacing it is what moves the stage on.
// Setting a state has effects beyond the stored value.
void SetState(HuntFrenzyState state) { Game().Replace(HuntFrenzyStateRecord{state}); }

// The progress goes on the entity that holds the result, so the result must be set first.
void SetLastResult(HuntFrenzyLastEventResult result, HuntFrenzyEventProgress progress) {
    Game().Replace(result);
    Game().Holder<HuntFrenzyLastEventResult>().Replace(progress);
}

// A tick that spans a pause of the app or a change of the clock takes no time from the player.
float PlayedSecondsOf(GameEntity tick) {
    // A tick of 0.5 seconds counts in full, while one of 2 seconds or more counts as 0.
    constexpr float LongestTick = 2;
    const float seconds = std::chrono::duration<float>(tick.Get<DeviceTimeSeconds>().Delta).count();
    return seconds < LongestTick ? seconds : 0;
}

// The widget keeps its place while it plays its hiding animation.
bool IsWidgetShown() {
    const auto* widget = Game().Find<HuntFrenzyUIWidget>();
    return GetEventWidgetActiveState() || (widget && widget->Target);
}

// Registers the widget and the side hunt once, then clears the stage at the start and again
// whenever the state becomes Inactive.
struct HuntFrenzyInitializeSystem : Reactive {
    HuntFrenzyInitializeSystem()
        : Reactive(
              Added<HuntFrenzyStateRecord>(), [](GameEntity) { return IsHuntFrenzyState(HuntFrenzyState::Inactive); },
              [](Batch) { Reset(); }) {}

    void Initialise(GameContext& game) {
        AddToSlot({.Slot = UiSlot::HudTopCentre,
                   .Template = "HuntFrenzyUIWidgetView",
                   .Order = 10,
                   .IsShown = IsWidgetShown});
        game.Replace(SideHunt{.IsRunning = IsPlayingHuntFrenzyEvent,
                              .HomeConfirmPopup = Settings().HuntFrenzyHomeConfirmPopupRef.Key});
        Reset();
    }

    static void Reset() {
        if (!IsHuntFrenzyFeatureEnabled()) return;
        DestroyAllHuntFrenzyCollectableItemsFromMap();
        Game().RemoveIfPresent<HuntFrenzyActiveEvent, HuntFrenzyActiveEventTimerCountdown>();
        // Only set if there is none yet. Replacing it each time would trigger this same reset
        // again.
        if (!Game().Has<HuntFrenzyStateRecord>()) SetState(HuntFrenzyState::Inactive);
        if (!HasAnyUncompletedQuest())
            return logger.Warn("Hunt Frenzy: no uncompleted quests, cannot start a new one.");
        // Start removes this count, so each reset begins a new one.
        Game().Replace(HuntFrenzyCollectAmountLeftToNextEvent{GetInitialAmountToCollect()});
    }
};

// Counts ordinary finds down to the next stage. Consumables and the frenzy's own items do not
// count.
struct HuntFrenzyUpdateCollectAmountLeftToNextEventSystem : Reactive {
    HuntFrenzyUpdateCollectAmountLeftToNextEventSystem() : Reactive(Added<Collected>(), Counts, CountDown) {}

    static bool Counts(GameEntity thing) {
        return IsNewFind(thing) && thing.Has<Collectable>() && !thing.Has<CollectableConsumable>() &&
               !thing.Has<HuntFrenzyCollectableItem>() && CanStartNewHuntFrenzyEvent();
    }

    static void CountDown(GameEntity) {
        // The count may fall below zero: from 2 it goes to 1 and 0, and on to -1 and -2 while the
        // start has to wait. That is why the test below is for less than 1 and not for exactly 0.
        const int left = Game().Get<HuntFrenzyCollectAmountLeftToNextEvent>().Value - 1;
        Game().Replace(HuntFrenzyCollectAmountLeftToNextEvent{left});
        // A tutorial is not interrupted, and a map that still loads has no spots yet. The next find tries again.
        const bool mustWait =
            Game().Has<ActiveTutorial>() || Game().Has<CompassTutorialActive>() || !Game().Has<MapPopulated>();
        if (left < 1 && !mustWait) TryStartNextHuntFrenzyEvent();
    }
};

// Turns a request into a running stage. If several requests arrive together, the first one is used
// and the rest are dropped.
struct HuntFrenzyStartEventSystem : Reactive {
    HuntFrenzyStartEventSystem() : Reactive(Added<HuntFrenzyStartEventRequest>(), Start) {}

    static void Start(Batch requests) {
        // Copies the two pointers, because the request that holds them is destroyed on the next
        // line.
        const auto [quest, event] = requests.front().Get<HuntFrenzyStartEventRequest>();
        for (const GameEntity request : requests) request.Destroy();
        logger.Debug("Hunt Frenzy: Start quest: {}, event: {}", quest->ID, event->ID);

        Game().RemoveIfPresent<HuntFrenzyLastEventResult>();  // first, because analytics prefers it to the active event
        Game().RemoveIfPresent<HuntFrenzyCollectAmountLeftToNextEvent>();
        Game().Replace(HuntFrenzyActiveEvent{quest, event});
        // The progress sits on the entity that holds the active event, so the event has to be
        // placed before it. Later systems find the two together.
        Game().Holder<HuntFrenzyActiveEvent>().Replace(HuntFrenzyEventProgress{0, event->TotalItemsToCollect()});
        Game().Replace(HuntFrenzyActiveEventTimerCountdown{event->EventDurationInSeconds()});
        TrackEventStart();
        SpawnHuntFrenzyItemsOnMap(*quest, *event);
        // Set only after the event, its progress and its timer exist, since the systems that work
        // during a stage read them without checking.
        SetState(HuntFrenzyState::Active);
        PlayAfterFind("notification");

        // The flag must be read before it is set on the next line, or the tutorial would not be
        // shown at all.
        if (!saved::frenzy::HasStartedAnyEvent.Get()) Game().Create(HuntFrenzyTutorialPopup{});
        saved::frenzy::HasStartedAnyEvent.Set(true);
        saved::frenzy::EventStarted[event->ID].Set(true);
    }
};

// The request itself becomes the popup's entity, so that the flag ends however the popup does.
struct HuntFrenzyShowTutorialPopupSystem : Reactive {
    HuntFrenzyShowTutorialPopupSystem() : Reactive(Added<HuntFrenzyTutorialPopup>(), Show) {}

    static void Show(GameEntity request) {
        // The stage may be over by the time the request is handled, and then there is nothing left
        // to explain.
        if (!IsHuntFrenzyState(HuntFrenzyState::Active)) return request.Set<Destroyed>(true);
        request.Add(Asset{Settings().HuntFrenzyTutorialPopupViewRef.Key});
        request.Add(OnCanvas{CanvasType::Game});
        request.Set<Modal>(true);
        request.Add(ModalCategoryRecord{ModalCategory::Popup});
    }
};

// Adds a found frenzy item to the progress of the stage and sends its picture to the widget.
struct HuntFrenzyCollectItemSystem : Reactive {
    HuntFrenzyCollectItemSystem() : Reactive(Added<Collected>(), Counts, Count) {}

    // Items found when no stage is being played are ignored, so a late find cannot change a
    // result.
    static bool Counts(GameEntity item) {
        return item.Has<HuntFrenzyCollectableItem>() && IsNewFind(item) && IsPlayingHuntFrenzyEvent();
    }

    static void Count(GameEntity item) {
        const GameEntity stage = Game().Holder<HuntFrenzyActiveEvent>();
        // The amount is raised in place, so Touch has to report the change to the system that
        // checks for completion.
        ++stage.Get<HuntFrenzyEventProgress>().CollectedAmount;
        stage.Touch<HuntFrenzyEventProgress>();
        FlyToWidget(item);
    }

    // Nothing flies while the tutorial hides the widget, as when a dart lands behind its popup.
    static void FlyToWidget(GameEntity item) {
        const auto* widget = Game().Find<HuntFrenzyUIWidget>();
        const CollectableView* view = ViewOf<CollectableView>(item);
        // The find has already been counted here, so only the animation is lost.
        if (!widget || !widget->Target || !view)
            return logger.Warn("[HuntFrenzyCollectItemSystem] : cannot find widget");
        const ItemData& data = *item.Get<HuntFrenzyCollectableItem>().EventData->ItemData;
        const FlightsConfig& flights = Config<FlightsConfig>();
        // All times derive from this one. With 0.8 seconds the picture grows for 0.4, moves for 1
        // after a delay of 0.8, and shrinks for 0.75 after the same delay, so shrinking takes
        // three quarters of the time of the move.
        const float seconds = flights.FlyingConsumableAnimDuration;
        SpawnFlyingElement(data.Id, {.Picture = data.Icon.Key,
                                     .Size = 80,
                                     .StartInWorld = view->Owner().WorldPosition().XY(),
                                     .Target = widget->Target,
                                     .MoveDelay = seconds,
                                     .MoveAnimDuration = 1.25f * seconds,
                                     .MoveEase = flights.FlyingConsumableAnimEase,
                                     .ScaleUpAnimDuration = seconds / 2,
                                     .ScaleDownDelay = seconds,
                                     .ScaleDownAnimDuration = 1.25f * seconds * 0.75f,
                                     .ShowTrail = true})
            .Set<HuntFrenzyFlyingElement>(true);
    }
};

// Takes the mark off a flight that FlyToWidget launched once its animation is complete.
struct HuntFrenzyLandItemSystem : Reactive {
    HuntFrenzyLandItemSystem()
        : Reactive(Added<FlyingAnimationComplete, HuntFrenzyFlyingElement>(),
                   [](GameEntity flight) { flight.Set<HuntFrenzyFlyingElement>(false); }) {}
};

// Takes the played time off the stage's clock, but only while the service allows the timer to run.
struct HuntFrenzyUpdateEventCountdownTimerSystem : Reactive {
    HuntFrenzyUpdateEventCountdownTimerSystem()
        : Reactive(
              Added<DeviceTimeSeconds>(),
              [](GameEntity) { return IsPlayingHuntFrenzyEvent() && CanUpdateTimerOnHuntFrenzy(); }, CountDown) {}

    static void CountDown(GameEntity tick) {
        const float left = Game().Get<HuntFrenzyActiveEventTimerCountdown>().Value - PlayedSecondsOf(tick);
        // The stored time stops at 0 for its readers: with 0.4 seconds left, a tick of 1 second
        // gives -0.6, stores 0 and ends the stage.
        Game().Replace(HuntFrenzyActiveEventTimerCountdown{std::max(left, 0.0f)});
        // Running out of time is not yet a failure. The same state follows a win, and Complete
        // compares the amounts to tell them apart.
        if (left <= 0) SetState(HuntFrenzyState::Completed);
    }
};

// Counts down the time that the widget stays after a failure. The record's presence is the signal,
// so it is removed at the end and not left at 0.
struct HuntFrenzyUpdateFailedEventCooldownSystem : Reactive {
    HuntFrenzyUpdateFailedEventCooldownSystem()
        : Reactive(
              Added<DeviceTimeSeconds>(),
              [](GameEntity) { return Game().Has<HuntFrenzyFailedEventCooldown>() && CanUpdateTimerOnHuntFrenzy(); },
              CountDown) {}

    static void CountDown(GameEntity tick) {
        const float left = Game().Get<HuntFrenzyFailedEventCooldown>().CooldownCountdown - PlayedSecondsOf(tick);
        if (left <= 0) return Game().RemoveIfPresent<HuntFrenzyFailedEventCooldown>();
        Game().Replace(HuntFrenzyFailedEventCooldown{left});
    }
};

// Ends the stage once enough items are found. The active event is required because SetLastResult
// puts a progress on an entity too, and that of a won stage would otherwise pass the check.
struct HuntFrenzyCheckEventComplectedSystem : Reactive {
    HuntFrenzyCheckEventComplectedSystem()
        : Reactive(
              Added<HuntFrenzyEventProgress>(),
              [](GameEntity stage) { return stage.Has<HuntFrenzyActiveEvent>() && HasActiveHuntFrenzyEvent(); },
              Check) {}

    static void Check(GameEntity stage) {
        const auto [collected, total] = stage.Get<HuntFrenzyEventProgress>();
        logger.Debug("Hunt Frenzy progress {}/{}", collected, total);
        // More copies than required may lie on the map, so the amount is not compared for
        // equality.
        if (collected >= total) SetState(HuntFrenzyState::Completed);
    }
};

struct HuntFrenzyEventDismissSystem : Reactive {
    HuntFrenzyEventDismissSystem()
        : Reactive(Added<HuntFrenzyEventDismissRequest>(), [](GameEntity request) {
              DismissHuntFrenzyEvent();
              request.Set<Destroyed>(true);
          }) {}
};

// A map that starts again loses the stage's items too. The failed widget must not follow the player to the next map,
// where its popup could start a stage in any mode.
struct HuntFrenzyOnMapLeftSystem : Reactive {
    HuntFrenzyOnMapLeftSystem() : Reactive(Removed<MapDataRecord>() | Added<MapRespawnRequest>(), Always, Leave) {}

    static void Leave(Batch) {
        Game().RemoveIfPresent<HuntFrenzyFailedEventCooldown>();
        // Inactive and not Completed, so Complete does not run: the player gets no result or
        // popup, and the stage is not saved as completed.
        if (IsPlayingHuntFrenzyEvent()) SetState(HuntFrenzyState::Inactive);
    }
};

// Keeps the flag up for as long as the object lives. As a local of a coroutine it lasts through
// the waiting and is lowered however the coroutine ends.
struct ResultDue {
    ResultDue() { Game().Set<SideHuntResultDue>(true); }
    ~ResultDue() { Game().Set<SideHuntResultDue>(false); }
};

// Draws the result of a stage that has ended, records it and hands over to Win or Lose.
struct HuntFrenzyCompleteEventSystem : Reactive {
    HuntFrenzyCompleteEventSystem()
        : Reactive(
              Added<HuntFrenzyStateRecord>(), [](GameEntity) { return IsHuntFrenzyState(HuntFrenzyState::Completed); },
              Complete) {}

    static void Complete(Batch) {
        const GameEntity stage = Game().Holder<HuntFrenzyActiveEvent>();
        // These and the progress are copies, because the reset that follows Inactive removes the
        // active event.
        const auto [quest, event] = stage.Get<HuntFrenzyActiveEvent>();
        const HuntFrenzyEventProgress progress = stage.Get<HuntFrenzyEventProgress>();
        // Only the amounts decide, so a last item found just as the time runs out still wins.
        const bool isWon = progress.CollectedAmount >= progress.TotalAmountToCollect;
        const HuntFrenzyResultType result = isWon ? HuntFrenzyResultType::Success : HuntFrenzyResultType::Failed;
        // Stored before the end is tracked, since analytics prefers the last result to the active
        // event.
        SetLastResult({quest, event, result}, progress);
        logger.Debug("Hunt Frenzy: event {} completed, result {}", event->ID, NameOf(result));
        SetState(HuntFrenzyState::Inactive);
        TrackEventEnd(std::string(NameOf(result)));
        if (isWon) {
            Win(*quest, *event);
        } else {
            Lose();
        }
    }

    static void Win(const HuntFrenzyQuestData& quest, const HuntFrenzyEventData& event) {
        // The stage is marked before the quest is asked whether it is completed, so that the last
        // stage can complete it.
        saved::frenzy::EventCompleted[event.ID].Set(true);
        // Saved at once, so the chest is not lost if the player leaves before opening it.
        // HuntFrenzyOwedChestSystem offers it again.
        if (quest.IsQuestCompleted()) saved::frenzy::ChestOwed.Set(quest.ID);
        PlayAfterFind("stage-won");
        ShowResult(MapLife()).Forget();
    }

    static Task<> ShowResult(Scope&) {
        const ResultDue due;
        co_await Seconds(Settings().HuntFrenzyPopupProgressCompletedDelay);
        ShowProgressPopup();
    }

    // Later failures interrupt the player only if the map has nothing left to find.
    static void Lose() {
        const bool isMapCompleted = IsPlayingMapCompleted();
        // A first failure on an unfinished map gives both the popup and the failed widget, a later
        // one only the widget, and a finished map only the popup. The flag must be read here,
        // before it is set below.
        if (isMapCompleted || !saved::frenzy::HasFailedEventBefore.Exists()) Later(MapLife(), 0.25, ShowProgressPopup);
        if (!isMapCompleted) {
            Game().Replace(HuntFrenzyFailedEventCooldown{Settings().HuntFrenzyWidgetVisibleDurationOnEventFailed});
        }
        saved::frenzy::HasFailedEventBefore.Set(true);
        CreateGameAudio("stage-lost");
    }
};

// A chest that was earned but never opened is offered again on the next classic map.
struct HuntFrenzyOwedChestSystem : Reactive {
    HuntFrenzyOwedChestSystem()
        : Reactive(
              Removed<LevelLoading>(),
              [](GameEntity) { return IsPlayerOnMapOfModeClassic() && saved::frenzy::ChestOwed.Exists(); },
              [](Batch) { RunWhenCalm(0, Offer).Forget(); }) {}

    static void Offer() {
        // A new stage may have begun while this waited for a calm moment, and its popup would get
        // in the way.
        if (HasActiveHuntFrenzyEvent()) return;
        for (const AssetRef<HuntFrenzyQuestData>& quest : Settings().HuntFrenzyQuests) {
            // A quest without stages is skipped, because back() needs at least one.
            if (quest->ID != saved::frenzy::ChestOwed.Get() || quest->EventsData.empty()) continue;
            const HuntFrenzyEventData& last = quest->EventsData.back();
            // Recreates the win of the quest's last stage with a full count, such as 5 of 5, so
            // that the usual popup can show it.
            SetLastResult({quest.Get(), &last, HuntFrenzyResultType::Success},
                          {last.TotalItemsToCollect(), last.TotalItemsToCollect()});
            ShowProgressPopup();
        }
    }
};

// Refreshes the slots when the widget is due: after a change of state, and when the tutorial popup
// that hid it has gone.
struct HuntFrenzyShowWidgetSystem : Reactive {
    HuntFrenzyShowWidgetSystem()
        : Reactive(
              Added<HuntFrenzyStateRecord>() | Removed<HuntFrenzyTutorialPopup>(),
              [](GameEntity) { return GetEventWidgetActiveState(); }, [](Batch) { RefreshUiSlots(); }) {}
};

}  // namespace

// The order follows a stage: finds are counted and the time is taken before the check, and all of
// these come before the result is drawn. Keep new systems in line with that, or a find could be
// weighed too late.
HuntFrenzyFeature::HuntFrenzyFeature() : Feature("HuntFrenzyFeature") {
    Add<HuntFrenzyInitializeSystem>();
    Add<HuntFrenzyUpdateCollectAmountLeftToNextEventSystem>();
    Add<HuntFrenzyStartEventSystem>();
    Add<HuntFrenzyShowTutorialPopupSystem>();
    Add<HuntFrenzyCollectItemSystem>();
    Add<HuntFrenzyLandItemSystem>();
    Add<HuntFrenzyUpdateEventCountdownTimerSystem>();
    Add<HuntFrenzyUpdateFailedEventCooldownSystem>();
    Add<HuntFrenzyCheckEventComplectedSystem>();
    Add<HuntFrenzyEventDismissSystem>();
    Add<HuntFrenzyOnMapLeftSystem>();
    Add<HuntFrenzyCompleteEventSystem>();
    Add<HuntFrenzyOwedChestSystem>();
    Add<HuntFrenzyShowWidgetSystem>();
}
