/*
 * Works out from the schedule which events run at the device's time, launches new occurrences and
 * announces them with a banner. A tick of the clock or a changed setting leads to a fresh list,
 * from which RunningEvents and the records of ended and activated events follow. The banner
 * systems react to a reschedule, a new map or a find, and hand a request to the system that shows
 * the banner after a delay. The saved dates keep a restart from launching or announcing the same
 * occurrence again.
 */
#include "game/liveops/events/events_feature.h"

#include <algorithm>

#include "app/assets/assets.h"
#include "app/config/config.h"
#include "app/config/config_catalog.h"
#include "app/data/saved_record.h"
#include "base/core/log.h"
#include "ecs/reactive.h"
#include "engine/tween/tween.h"
#include "game/boosters/activation/booster_queries.h"
#include "game/boosters/lantern/lantern_feature.h"
#include "game/economy/automatic_popups/automatic_popups.h"
#include "game/economy/store/store_content.h"
#include "game/economy/tracking/trovara_tracking.h"
#include "game/level/navigation/home_records.h"
#include "game/liveops/events/event_service.h"
#include "game/map/device_time/device_time.h"
#include "game/map/loading/custom_level_provider.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/map/progress/find_counters.h"
#include "game/map/sessions/interruption_records.h"
#include "game/model/events/event_data.h"
#include "game/model/menus/page_rules.h"
#include "game/model/menus/ui_slots.h"
#include "game/model/modes/game_mode_data.h"

namespace {

const Logger logger{"Events"};

// The start of the last occurrence that was launched, and of the last one whose banner was shown.
const Persistent<DateTime> Launched{"Game.Trovara.TimeLimitedEvents.{0}.Launched"};
// A start is kept instead of a flag, so the next occurrence of the same event differs from it and
// needs no reset.
const Persistent<DateTime> Announced{"Game.Trovara.TimeLimitedEvents.{0}.Announced"};
const FindsReminder Reminder{"Game.Trovara.TimeLimitedEvents"};

constexpr float DelayOnNewMap = 4, ReminderDelay = 1, BannerSeconds = 5;

const EventsConfig& Settings() { return Config<EventsConfig>(); }

// --- the schedule

std::vector<const TimeLimitedEventData*> AllEvents() {
    // Begins with every event and then takes out the variants that are not current, so an event
    // without variants stays and a group of variants leaves at most one.
    std::vector<const TimeLimitedEventData*> events;
    for (const auto& [key, event] : Assets<TimeLimitedEventData>()) events.push_back(&event);
    for (const auto& [key, versions] : Assets<TimeLimitedEventVariantsData>()) {
        for (const AssetRef<TimeLimitedEventData>& variant : versions.Variants) {
            if (variant.Get() != versions.GetCurrentVariant()) std::erase(events, variant.Get());
        }
    }
    return events;
}

// The authored schedule has passed the content check, so this concerns a remote one.
void ReportUnusableRows() {
    for (const EventScheduleRow& row : Settings().Schedules) {
        if (!row.IsComplete()) logger.Warn("a row of the schedule needs Ids, Every and Lasts, and is left out");
        for (const std::string& id : row.Ids) {
            if (!TimeLimitedEventData::FindById(id)) logger.Warn("the schedule names the unknown event '{}'", id);
        }
    }
}

// Needs the TimeLimitedEvents record, which ReadSettings sets before it reschedules. A forced
// seasonal event is on sale outside its active span too.
SeasonsOnSale SeasonsToSell() {
    SeasonsOnSale sale;
    for (const TimeLimitedEventData* event : Game().Get<TimeLimitedEvents>().Value) {
        const bool isForced = event->IsSeasonal() && Settings().SeasonalEventForceEnableBundles;
        if (isForced || IsOnActiveTimeSpan(*event)) sale.Events.push_back(event);
    }
    for (const auto& [key, versions] : Assets<TimeLimitedEventVariantsData>()) {
        if (std::ranges::count(sale.Events, versions.GetCurrentVariant()) > 0) sale.Variants.push_back(&versions);
    }
    if (const TimeLimitedEventData* season = GetActiveSeasonalEvent()) sale.ActiveSeasonalEventId = season->Id;
    return sale;
}

// Runs once for each occurrence, also if that began while the game was closed. The unlock launches all that run.
void Launch(const ScheduledEvent& occurrence) {
    const Persistent<DateTime> launched = Launched[occurrence.Event->Id];
    // Compared for equality, not order: if the clock goes back to an occurrence other than the
    // last one launched, that one is launched again.
    if (launched.Get() == occurrence.Start) return;
    launched.Set(occurrence.Start);
    ResetTimeLimitedEventProgress(*occurrence.Event);
    TrackTrovaraEventLive(occurrence.Event->Id);
    Game().Set<TimeLimitedEventsSeen>(false);
    SavedRecords<TimeLimitedEventsSeen>::Save();  // together with the launch, which is not repeated
    Game().Set<MainMenuNotificationEnabled>(true);
}

// Keeps RunningEvents up to date. A second in which nothing changes allocates nothing.
class UpdateTimeLimitedEventsSystem : public Reactive {
public:
    UpdateTimeLimitedEventsSystem()
        : Reactive(Added<DeviceTimeSeconds>() | Added<MapWon>() | Added<UiSlotsChanged>(),
                   [this](std::span<const GameEntity> changes) {
                       const auto isTick = [](GameEntity change) { return change.Has<DeviceTimeSeconds>(); };
                       // A batch of nothing but ticks keeps the cached answer; one won map or slot
                       // change among them is enough to ask again.
                       if (!std::ranges::all_of(changes, isTick)) isUnlocked = AreEventsUnlocked();
                       Update();
                   }) {}

    void Initialise(GameContext& game) {
        ReadSettings();
        // The name has to match the one under which RegisterEvents adds EventsConfig, or a change
        // would not refresh the list of events and the seasons on sale at once.
        The<ConfigCatalog>().Changed.Connect(life, [this](std::string_view name) {
            if (name == "TrovaraEvents") ReadSettings();
        });
        SetTabRules(UiTab::Events,
                    {.Lock = [] { return LockedUntilWorlds(Settings().EventsUnlockMapsCountRequirement); },
                     .HasNews = [&game] { return !game.Has<TimeLimitedEventsSeen>(); }});
    }

private:
    struct Schedule : IEventSchedule {
        bool IsOnActiveSpan(const TimeLimitedEventData& event) const override { return IsOnActiveTimeSpan(event); }
    };

    // The order matters: SeasonsToSell, called by Reschedule, reads the TimeLimitedEvents set
    // here, and FindRunning needs isUnlocked. Reschedule runs even if the same events run as
    // before, since a setting can change the sale alone.
    void ReadSettings() {
        Game().Replace(TimeLimitedEvents{AllEvents()});
        ReportUnusableRows();
        isUnlocked = AreEventsUnlocked();
        FindRunning();
        Reschedule();
    }

    void Update() {
        FindRunning();
        if (!std::ranges::equal(running, GetRunningEvents())) Reschedule();
    }

    void FindRunning() {
        // Clearing keeps the capacity, so the list can be filled again each second without an
        // allocation. While the events are locked it stays empty, and Reschedule then ends
        // whatever ran before.
        running.clear();
        if (!isUnlocked) return;
        const DateTime now = DeviceTimeUtc();
        for (const EventScheduleRow& row : Settings().Schedules) {
            const std::optional<EventOccurrence> occurrence = OccurrenceAt(row, now);
            const TimeLimitedEventData* event = occurrence ? TimeLimitedEventData::FindById(occurrence->Id) : nullptr;
            // An event runs once even if two rows name it: the first row in the schedule gives its
            // start and end. The null covers a row with no occurrence now as well as an unknown
            // id.
            if (!event || std::ranges::count(running, event, &ScheduledEvent::Event) > 0) continue;
            running.push_back({event, occurrence->Start, occurrence->End});
        }
    }

    void Reschedule() const {
        GameContext& game = Game();
        // A view of the list that is still published, so RunningEvents may be replaced only after
        // both loops.
        const std::span<const ScheduledEvent> before = GetRunningEvents();
        for (const ScheduledEvent& old : before) {
            if (std::ranges::count(running, old) == 0) game.Create(TimeLimitedEventEnded{old.Event});
        }
        for (const ScheduledEvent& occurrence : running) {
            // New to the list, not necessarily new to the player: after a restart a running
            // occurrence can be activated again, and Launch itself stops at the saved start.
            if (std::ranges::count(before, occurrence) > 0) continue;
            game.Create(TimeLimitedEventActivated{occurrence.Event});
            Launch(occurrence);
        }
        game.Replace(RunningEvents{running});
        game.Replace(SeasonsToSell());
        game.Create(TimeLimitedEventReschedulePerformed{});
        RefreshUiSlots();
    }

    bool isUnlocked = false;
    std::vector<ScheduledEvent> running;
    Schedule schedule;
    Provide<IEventSchedule> scheduleHere{schedule};
    // Declared last and so destroyed first, before the members that the config callback uses.
    Scope life{"event schedule"};
};

// --- the banner

// Its button leaves the map, so it does not come by itself where that costs something.
bool CanAnnounce() {
    // Asked when a reminder is due and again just before a banner appears, because a tutorial or
    // the end of the map can come during the delay.
    const GameModeData* mode = GetCurrentMode();
    const GameContext& game = Game();
    return mode && IsMainMode(mode->Type) && CanInterruptMap() && !game.Has<ActiveTutorial>() &&
           !game.Has<MapComplete>();
}

template <class Test>
std::optional<ScheduledEvent> FirstRunning(Test test) {
    const std::span<const ScheduledEvent> running = GetRunningEvents();
    const auto found = std::ranges::find_if(running, test);
    return found == running.end() ? std::nullopt : std::optional(*found);
}

bool IsWaiting(const ScheduledEvent& occurrence) { return !WasStarted(occurrence); }
bool IsUnannounced(const ScheduledEvent& occurrence) {
    return IsWaiting(occurrence) && Announced[occurrence.Event->Id].Get() != occurrence.Start;
}

struct TimeLimitedEventCheckLaunchNotificationSystem : Reactive {
    TimeLimitedEventCheckLaunchNotificationSystem()
        : Reactive(Added<MapDataRecord>() | Added<TimeLimitedEventReschedulePerformed>(), Check) {}

    static void Check(std::span<const GameEntity> causes) {
        const std::optional<ScheduledEvent> due = FirstRunning(IsUnannounced);
        if (!due || !IsPlayingMap()) return;
        // If a new map and a reschedule come in one batch, the map decides and the banner waits 4
        // seconds instead of 0.
        const bool isNewMap = std::ranges::any_of(causes, [](GameEntity cause) { return cause.Has<MapDataRecord>(); });
        if (!IsMainMode(GetCurrentMode()->Type)) return;
        Game().Create(TimeLimitedEventShowLaunchNotificationRequest{due->Event, isNewMap ? DelayOnNewMap : 0});
    }
};

// The launch banner counts as the reminder's first time.
struct TimeLimitedEventCheckSurfacingNotificationSystem : Reactive {
    TimeLimitedEventCheckSurfacingNotificationSystem() : Reactive(Added<TotalCollectedItemsInAllMaps>(), Check) {}

    static void Check(GameEntity) {
        // After the launch banner TimesShown is 1, so reminded is 0 and the first reminder is
        // allowed; before it, reminded is -1 and nothing is shown. With EventsReminderMaxTimes at
        // 1, reminded is 1 after one reminder, and that was the last.
        const int reminded = Reminder.TimesShown() - 1;
        if (GetRunningEvents().empty() || !CanAnnounce() || reminded < 0) return;
        if (reminded >= Settings().EventsReminderMaxTimes) return;
        if (!Reminder.IsDue(Settings().EventsReminderFindsBetween, Reminder.TimesShown() + 1)) return;
        if (!FirstRunning(IsWaiting)) return;
        // No event means a reminder: Show picks the first waiting occurrence itself.
        Game().Create(TimeLimitedEventShowLaunchNotificationRequest{nullptr, ReminderDelay});
    }
};

struct ShowLaunchNotificationSystem : Reactive {
    ShowLaunchNotificationSystem() : Reactive(Added<TimeLimitedEventShowLaunchNotificationRequest>(), Schedule) {}

    static void Schedule(GameEntity entity) {
        if (EventInPlay()) return logger.Info("Event Banners disabled within adventure mode and event levels");
        if (!IsPlayingMap()) return;
        const auto [event, delay] = entity.Get<TimeLimitedEventShowLaunchNotificationRequest>();
        // Bound to the map's life and counted in real time. Just the event is captured, since its
        // occurrence can end during the delay; Show looks it up again.
        The<Tweens>().After(MapLife(), delay, [event] { Show(event); }).On(Time::Real);
    }

    // Marked only here: a launch that the player has missed comes on the next map, and a reminder at the next find.
    static void Show(const TimeLimitedEventData* launched) {
        const std::optional<ScheduledEvent> shown = launched ? RunningOccurrenceOf(*launched) : FirstRunning(IsWaiting);
        if (!shown || !CanAnnounce() || !Game().Group(All<EventBannerData, UiSlotItem>().None<Destroyed>()).IsEmpty())
            return;
        if (launched) {
            Announced[launched->Id].Set(shown->Start);
            // Comes before MarkShown, which then counts the launch banner as 1; the other way
            // round that count would be lost.
            Reminder.Reset();
        }
        Reminder.MarkShown();
        SlideInBanner("TimeLimitedEventLaunchNotificationBanner", BannerSeconds)
            .Add(EventBannerData{shown->Event, !launched});
    }
};

// The St Patrick event gives the lantern to players who have not unlocked it yet.
struct UnlockLanternOnStPatrickEventSystem : Reactive {
    UnlockLanternOnStPatrickEventSystem()
        : Reactive(Added<TimeLimitedEventStarted>(), [](GameEntity started) {
              // Reacts to the start of a run, so an occurrence that merely begins does not give
              // the lantern.
              const bool isStPatrick = started.Get<TimeLimitedEventStarted>().EventData->Id == "TLE_St_Patrick";
              if (isStPatrick && Settings().StPatrickVersion == 2) UnlockLanternForFree();
          }) {}
};

}  // namespace

TimeLimitedEventsFeature::TimeLimitedEventsFeature() : Feature("TimeLimitedEventsFeature") {
    Add<UserDataSystem<TimeLimitedEventsSeen>>();  // first, since an event may be launched at once
    Add<UpdateTimeLimitedEventsSystem>();
    Add<EventRunFeature>();
    Add<UnlockLanternOnStPatrickEventSystem>();
    Add<SeasonalEventTicketsFeature>();
    Add<TimeLimitedEventCheckLaunchNotificationSystem>();
    Add<TimeLimitedEventCheckSurfacingNotificationSystem>();
    Add<ShowLaunchNotificationSystem>();
}
