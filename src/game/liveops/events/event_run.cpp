/*
 * Carries a run of a time-limited event from the request to start it until its map is left. A
 * start takes the tickets, creates EventRun and loads the first level; each populated map then
 * resumes the stopwatch, and each completed one leads to the next level or to the rewards and the
 * result popup. EventRun is the state that all systems share, and its Map and IsLoading tell the
 * run's own loads from foreign ones. The saved mark of an open run outlives a crash and is deleted
 * when the run is completed or left.
 */
#include "base/tasks/task.h"
#include "base/text/text.h"
#include "ecs/reactive.h"
#include "game/economy/inventory/inventory.h"
#include "game/economy/rewards/rewards.h"
#include "game/economy/tracking/trovara_tracking.h"
#include "game/level/tracking/level_events.h"
#include "game/liveops/ad_breaks/ad_break_service.h"
#include "game/liveops/events/event_conditions.h"
#include "game/liveops/events/event_service.h"
#include "game/liveops/events/events_feature.h"
#include "game/map/device_time/device_time.h"
#include "game/map/level_timer_records.h"
#include "game/map/loading/custom_level_provider.h"
#include "game/map/map_records.h"
#include "game/map/tracking/level_tracking_info.h"
#include "game/model/events/event_data.h"
#include "game/model/modes/game_mode_data.h"
#include "services/ads/ad_service.h"
#include "ui/texts/durations.h"
#include "ui/texts/localization.h"
#include "ui/views/create_view.h"

// Whole minutes are shown as a bare number and other times as a stopwatch: 120 gives "2", while 90
// goes through StopwatchText.
std::string TimeLimitedEventTimeConditionData::FormattedDescription() const {
    const bool isWhole = Seconds % 60 == 0;
    return Localized(Description, {{"time", isWhole ? std::to_string(Seconds / 60) : StopwatchText(Seconds)}});
}

bool TimeLimitedEventTimeConditionData::Evaluate() const {
    const LevelTimer* timer = Game().Find<LevelTimer>();
    // Without a timer the condition fails. A time that equals the limit still passes.
    return timer && timer->Value <= static_cast<float>(Seconds);
}

std::string TimeLimitedEventLevelConditionData::FormattedDescription() const {
    return Localized(Description, {{"level", std::to_string(Level)}});
}

bool TimeLimitedEventLevelConditionData::Evaluate() const {
    const auto* current = Game().Find<TimeLimitedEventCurrentLevel>();
    // The stored level counts from 0, so Level 3 is met once the value is 2. Outside a run it is
    // not met.
    return current && current->Value + 1 >= Level;
}

namespace {

constexpr double LastFindSeconds = 1.8;  // until the last find has landed on its card

// Gives the first running event other than this one, for tracking, or nothing if it runs alone.
std::optional<std::string> SimultaneousEventId(const TimeLimitedEventData& event) {
    for (const ScheduledEvent& other : GetRunningEvents()) {
        if (other.Event != &event) return other.Event->Id;
    }
    return std::nullopt;
}

// Needs an EventRun and an index inside Levels; at() throws for any other.
void LoadLevel(int index) {
    EventRun& run = Game().Get<EventRun>();
    const EventLevelData& level = run.Occurrence.Event->Levels.at(static_cast<std::size_t>(index));
    // Map is set before the load is requested, because EndEventRunSystem compares the two and
    // would otherwise take this load for a foreign one and end the run.
    run.Map = level.Map.Get();
    run.IsLoading = true;
    Game().Replace(TimeLimitedEventCurrentLevel{index});
    Game().Create(LoadMapRequest{.MapData = level.Map.Get(),
                                 .Options = level.CreateMapLoadingOptions(true),
                                 .TrackingInfo = {"events_menu", "progression"}});
}

// The ticket, the start time and the open run are in one save.
struct StartTimeLimitedEventSystem : Reactive {
    StartTimeLimitedEventSystem() : Reactive(Added<StartTimeLimitedEventRequest>(), Start) {}

    static void Start(GameEntity request) {
        const TimeLimitedEventData* event = request.Get<StartTimeLimitedEventRequest>().EventData;
        // A null event gives no occurrence, so the next line returns before it uses the pointer.
        const std::optional<ScheduledEvent> occurrence = event ? RunningOccurrenceOf(*event) : std::nullopt;
        if (!occurrence || event->LevelsCount() == 0 || !CanPayEntry(*event)) return;
        // Comes before the payment, so a request during another run or a load costs nothing.
        if (Game().Has<PlayableTimeLimitedEvent>() || Game().Has<LevelLoading>()) return;

        // With nothing to pay the currency is not touched, so a free event needs none.
        if (const int tickets = TicketsToPay(*event); tickets > 0) {
            RemoveConsumable(event->EntryCost.CurrencyData->Type, tickets, "event_start");
        }
        saved::EventStarted[event->Id].Set(DeviceTimeUtc());
        saved::EventRunOpen[event->Id].Set(true);

        // LoadLevel reads this record, so it must exist first. The occurrence is a copy, and the
        // run starts with all stars, to be counted again at each completed level.
        Game().Replace(EventRun{.Occurrence = *occurrence, .Stars = TimeLimitedEventData::StarsCount});
        Game().Replace(TimeLimitedEventTracking{ReplaceFirst(event->Id, "TLE_", "TimeLimitedEvent_")});
        Game().Replace(PlayableTimeLimitedEvent{event});
        LoadLevel(0);
        Game().Create(TimeLimitedEventStarted{event});
        TrackTrovaraEventStart(event->Id, DeviceTimeUtc(), SimultaneousEventId(*event));
    }
};

// A load removes the timer, so each level starts it again where the last one ended.
struct StartEventStopwatchSystem : Reactive {
    StartEventStopwatchSystem()
        : Reactive(Added<MapPopulated>(), [](GameEntity) {
              EventRun* run = Game().Find<EventRun>();
              // The exchange clears the flag, so one load starts the stopwatch once, and a map
              // populated outside a run does nothing. If the first level ended at 42.5 seconds,
              // the second begins at 42.5.
              if (!run || !std::exchange(run->IsLoading, false)) return;
              Game().Create(StartLevelTimerRequest{TimerType::Stopwatch, run->Seconds});
          }) {}
};

struct TimeLimitedEventLevelCompleteSystem : Reactive {
    TimeLimitedEventLevelCompleteSystem() : Reactive(Added<MapComplete>(), CompleteLevel) {}

    static void CompleteLevel(GameEntity) {
        EventRun* run = Game().Find<EventRun>();
        // A second completion is ignored while the next level loads or after the run is complete.
        if (!run || !EventInPlay() || run->IsLoading || Game().Has<TimeLimitedEventComplete>()) return;
        // The stars are read first, because stopping sets the timer to 0.
        if (const LevelTimer* timer = Game().Find<LevelTimer>()) run->Seconds = timer->Value;
        run->Stars = EventInPlay()->FulfilledRewardsCount();
        const bool isLast = IsOnLastLevelOfEvent();
        TrackTrovaraTLELevelEnd(isLast);
        // CompleteEvent runs at once, as an argument, and only the popup waits. Leaving the map
        // during the delay therefore loses no reward.
        Scope& map = MapLife();
        (isLast ? ShowResult(map, CompleteEvent(*run)) : LoadNextLevel(map)).Forget();
        Game().Set<LevelTimerStopped>(true);
    }

    // The rewards, the marks of their stars and the end of the run are in one save.
    static TimeLimitedEventCompletedData CompleteEvent(const EventRun& run) {
        const TimeLimitedEventData& event = *run.Occurrence.Event;
        TimeLimitedEventCompletedData result{.Value = &event, .Seconds = run.Seconds, .Stars = run.Stars};
        // The marks belong to the occurrence and not to the event, so the same star can be won
        // again in a later occurrence.
        const Persistent<int> won = saved::EventRewards(run.Occurrence);
        for (int index = 0; index < std::ssize(event.GetRewards()); ++index) {
            const ConditionalRewardsData& star = *event.GetRewards()[static_cast<std::size_t>(index)];
            if (!star.AreConditionsFulfilled() || IsStarWon(run.Occurrence, index)) continue;
            // The shift binds tighter than the or: with star 0 already won, index 2 turns 1 into 1
            // | 4 = 5.
            won.Set(won.Get() | 1 << index);
            GrantRewards(star.Rewards(), "event_reward");
            result.PaidStars.push_back(index);
        }
        // The finished run is closed here and not on leaving, so that a crash at the popup does
        // not leave it open.
        saved::EventRunOpen[event.Id].Delete();
        Game().Set<TimeLimitedEventComplete>(true);
        TrackTrovaraEventEnd(event.Id, DeviceTimeUtc(), result.Seconds, result.Stars, -1, SimultaneousEventId(event));
        return result;
    }

    // The result is passed by value, because the run may be gone by the time the popup is made.
    static Task<> ShowResult(Scope&, TimeLimitedEventCompletedData result) {
        co_await Seconds(LastFindSeconds, Time::Real);
        // The event is checked again after the wait, as the player may have left meanwhile.
        if (EventInPlay()) CreateGamePopup("TimeLimitedEventCompletePopup", std::move(result));
    }

    static Task<> LoadNextLevel(Scope& map) {
        co_await Seconds(LastFindSeconds, Time::Real);
        co_await ShowInterBeforeNextLevel(map);
        // The wait and the ad both take time, so the event must still be in play. The next index
        // is valid, because this task is not started on the last level.
        if (EventInPlay()) LoadLevel(Game().Get<TimeLimitedEventCurrentLevel>().Value + 1);
    }

    static Task<> ShowInterBeforeNextLevel(Scope& map) {
        if (!CanShowInterstitialOnLevelCompleted()) co_return;
        // The delay is reset before the ad is requested and so does not depend on whether one is
        // shown.
        AdBreakService::ResetNextAdBreakDelay();
        co_await The<AdService>().ShowInterstitial(map, GetAdCallParameters("Events", "event_level_complete"));
    }
};

// Leaving ends the run, and so does loading a map that is not its own.
struct EndEventRunSystem : Reactive {
    EndEventRunSystem() : Reactive(Removed<PlayableTimeLimitedEvent>() | Added<MapLoadStarted>(), Always, End) {}

    // Closing the game is leaving, too; a crash is not.
    void TearDown() {
        const EventRun* run = Game().Find<EventRun>();
        // A run that is still loading keeps its mark, just as in End.
        if (run && !run->IsLoading) saved::EventRunOpen[run->Occurrence.Event->Id].Delete();
    }

    static void End(GameEntity cause) {
        const EventRun* run = Game().Find<EventRun>();
        // Stays null when the cause is the removal of the event, and then the run ends without a
        // look at the map.
        const MapLoadStarted* load = cause ? cause.Find<MapLoadStarted>() : nullptr;
        // The load of the run's own next level also arrives here and must not end it.
        if (!run || (load && load->Value == run->Map)) return;
        // A level that could not be loaded is not the player's fault, so the next start is free.
        if (!run->IsLoading) saved::EventRunOpen[run->Occurrence.Event->Id].Delete();
        // The run goes first. Removing PlayableTimeLimitedEvent below triggers this system again,
        // which then finds no run and returns.
        Game().Remove<EventRun>();
        Game().Set<TimeLimitedEventComplete>(false);
        Game().RemoveIfPresent<PlayableTimeLimitedEvent>();
    }
};

}  // namespace

EventRunFeature::EventRunFeature() : Feature("EventRunFeature") {
    Add<EndEventRunSystem>();  // first, so that the end of one run cannot take the next one with it
    Add<StartTimeLimitedEventSystem>();
    Add<StartEventStopwatchSystem>();
    Add<TimeLimitedEventLevelCompleteSystem>();
}
