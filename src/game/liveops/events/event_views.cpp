// The Events page, an event's own page, the popup after a run, and what the HUD and the top bar show of events.
#include <algorithm>

#include "app/startup/registry.h"
#include "base/records/fields.h"
#include "base/tasks/task.h"
#include "game/economy/inventory_records.h"
#include "game/economy/store/shop_popups.h"
#include "game/economy/tracking/trovara_tracking.h"
#include "game/economy/widgets/bullets_and_stars.h"
#include "game/economy/widgets/currency_panel.h"
#include "game/economy/widgets/reward_rows.h"
#include "game/level/flow/map_popup.h"
#include "game/level/hud/timers.h"
#include "game/level/navigation/going_home.h"
#include "game/level/navigation/main_menu_service.h"
#include "game/liveops/events/event_service.h"
#include "game/liveops/events/register.h"
#include "game/map/device_time/day_rule.h"
#include "game/map/device_time/device_time.h"
#include "game/menu/home/tab_screen.h"
#include "game/model/events/event_data.h"
#include "game/model/menus/ui_slots.h"
#include "ui/texts/durations.h"

namespace {

// The key of the navigation step for an open page. Adding and removing must use the same key, or a
// step would stay behind.
constexpr std::string_view PageStep = "event";
constexpr std::size_t UpcomingShown = 4;

// One card in the lists of the Events page. Event and Until are not passed to the template by
// Fields; they serve taps, sorting and the countdown.
struct EventRow {
    const TimeLimitedEventData* Event = nullptr;
    DateTime Until;  // its end, or the start of one that is to come
    std::string Name, Card, Icon, Color, Time;
    bool HasFirstStar = false, HasSecondStar = false, HasThirdStar = false, IsNew = false;
};
struct EventStarRow {
    std::string Condition, Icon, Amount;
    bool IsWon = false;
};

template <class F>
void Fields(F& f, EventRow& r) {
    f("Name", r.Name);
    f("Card", r.Card);
    f("Icon", r.Icon);
    f("Color", r.Color);
    f("Time", r.Time);
    f("HasFirstStar", r.HasFirstStar);
    f("HasSecondStar", r.HasSecondStar);
    f("HasThirdStar", r.HasThirdStar);
    f("IsNew", r.IsNew);
}
template <class F>
void Fields(F& f, EventStarRow& r) {
    f("Condition", r.Condition);
    f("Icon", r.Icon);
    f("Amount", r.Amount);
    f("IsWon", r.IsWon);
}

// The caller chooses the moment to count down to: the end for a running event, the start for one
// to come. The stars and IsNew belong to the given occurrence, so an event that returns can be new
// again.
EventRow RowOf(const ScheduledEvent& occurrence, DateTime until) {
    const TimeLimitedEventData& event = *occurrence.Event;
    return {.Event = &event,
            .Until = until,
            .Name = "@" + event.Name,
            .Card = event.Card.Key,
            .Icon = event.Icon.Key,
            .Color = ToText(event.MainColor),
            .Time = DurationText(TimeUntil(until), DurationFormat::Event),
            .HasFirstStar = IsStarWon(occurrence, 0),
            .HasSecondStar = IsStarWon(occurrence, 1),
            .HasThirdStar = IsStarWon(occurrence, 2),
            .IsNew = !WasStarted(occurrence)};
}

EventStarRow RowOf(const ConditionalRewardsData& star, bool isWon) {
    // Shows only the first reward, so a star must have at least one. The leading :: reaches the
    // global RowOf for rewards, which the overloads in this namespace hide from plain lookup.
    const RewardRow reward = ::RowOf(star.Rewards().front());
    const std::string condition = star.Conditions.empty() ? "@Events.Star.Finish" : star.ConditionsDescription();
    return {condition, reward.Icon, reward.Amount, isWon};
}

// An event's own page. While the event does not run, it counts down to the next start.
class TimeLimitedEventBaseScreen : public UiView {
public:
    void Describe(Names& names) override {
        names("Name", Name)("Description", Description)("Card", Card)("Color", MainColor)("Stars", Stars);
        names("IsRunning", IsRunning)("HasTime", HasTime)("PlayText", PlayText)("Ticket", Ticket)("Cost", Cost);
        names("HasCost", HasCost)("HasTicketsHint", HasTicketsHint)("TicketsLeft", TicketsLeft);
        names("HasAllStars", HasAllStars);
        names("Play", &TimeLimitedEventBaseScreen::Play);
    }

    // Null is allowed: TabSwipeEvents passes it on returning to its lists. The values on screen
    // then stay as they were, and Refresh and Play do nothing until an event is set.
    void Setup(const TimeLimitedEventData* shown) {
        event = shown;
        Refresh();
    }

private:
    void OnLinked() override {
        // A reschedule can start or end the event, and a new day renews the free tickets, so
        // either one rebuilds the page.
        Listeners.On<Added<TimeLimitedEventReschedulePerformed>>(Game(), [this] { Refresh(); });
        Listeners.On<Added<CurrentDay>>(Game(), [this] { Refresh(); });
    }

    void Refresh() {
        if (!event) return;
        const std::optional<ScheduledEvent> running = RunningOccurrenceOf(*event);
        // May still be empty, when the event neither runs nor has a next start. The page then
        // shows no time and no won stars.
        const std::optional<ScheduledEvent> shown = running ? running : NextOccurrenceOf(*event);
        Name = "@" + event->Name;
        Description = "@" + event->Description;
        Card = event->Card.Key;
        MainColor = ToText(event->MainColor);
        IsRunning = running.has_value();
        HasTime = shown.has_value();
        if (shown) Part<RemainingEventTimeUiView>()->Setup(running ? shown->End : shown->Start);

        std::vector<EventStarRow> rows;
        for (int index = 0; const auto& star : event->GetRewards()) {
            // The index advances only if there is an occurrence. Without one it is not needed,
            // because each star is then shown as not won.
            rows.push_back(RowOf(*star, shown && IsStarWon(*shown, index++)));
        }
        Stars.Show(std::move(rows));
        // Must follow the assignment of IsRunning, which ShowCost reads back.
        ShowCost();
    }

    void ShowCost() {
        const int tickets = TicketsToPay(*event);
        // True only for a running event with a paid entry. HasCost does not depend on it, so an
        // event that is still to come shows its price too.
        const bool needsTickets = *IsRunning && !event->IsFreeEntry();
        HasCost = tickets > 0;
        Cost = tickets;
        // A paid event whose last run was cut off needs 0 tickets and says "PlayFree". An event
        // with free entry also needs 0, but keeps the plain "Play".
        PlayText = needsTickets && tickets == 0 ? "@Events.PlayFree" : "@Events.Play";
        TicketsLeft = FreeTicketsLeftToday(*event);
        HasAllStars = AreAllStarsWon(*event);
        // Once all stars are won the hint goes away, as further runs pay nothing.
        HasTicketsHint = needsTickets && !*HasAllStars;
        // An event with free entry may have no currency, so its icon is read only behind this
        // check.
        if (needsTickets) Ticket = event->EntryCost.CurrencyData->Icon.Key;
    }

    void Play() {
        if (!event) return;
        if (CanPayEntry(*event)) {
            Game().Create(StartTimeLimitedEventRequest{event});
        } else {
            // Reached only when tickets are missing, so the event has a paid entry and a currency
            // to sell.
            ShowTicketsShopPopup(*event->EntryCost.CurrencyData);
        }
    }

    const TimeLimitedEventData* event = nullptr;
    Value<std::string> Name, Description, Card, MainColor{"lagoon"}, PlayText, Ticket;
    Value<bool> IsRunning, HasTime, HasCost, HasTicketsHint, HasAllStars;
    Value<int> Cost, TicketsLeft;
    List<EventStarRow> Stars;
};

// Keeps the rows twice: the vectors hold the data that the countdown edits, the lists hold what is
// on screen. Both have the same order, and a tap's row number picks the event from the list.
class TabSwipeEvents : public TabScreen {
public:
    void Describe(Names& names) override {
        names("Running", Running)("Upcoming", Upcoming)("IsPageOpen", IsPageOpen);
        names("OpenRunning", &TabSwipeEvents::OpenRunning)("OpenUpcoming", &TabSwipeEvents::OpenUpcoming);
    }

    void OnForeground(const HomeTarget& target) override {
        Game().Set<TimeLimitedEventsSeen>(true);
        ShowLists();
        // Comes after the lists are filled. If the target names no known event, FindById's null
        // closes any open page and the lists show.
        ShowPage(TimeLimitedEventData::FindById(target.EventId));
    }

    // Finds only events that have a card. One beyond the upcoming limit gives an empty widget,
    // like an unknown id.
    Widget CardOf(std::string_view id) const override {
        for (const List<EventRow>* list : {&Running, &Upcoming}) {
            for (int i = 0; i < list->Count(); ++i) {
                if ((*list)[i].Event->Id == id) return list->Row(i);
            }
        }
        return {};
    }

private:
    void OnLinked() override {
        GameContext& game = Game();
        Listeners.On<Added<TimeLimitedEventReschedulePerformed>>(game, [this] {
            // Events count as seen only if the tab is in view when the schedule changes. Otherwise
            // the flag is left as it is.
            if (Root().IsSeen()) Game().Set<TimeLimitedEventsSeen>(true);
            ShowLists();
        });
        Listeners.On<Added<CurrentActiveMainMenuUiTab>>(game, [](const CurrentActiveMainMenuUiTab& tab) {
            // Leaving the tab drops the page's step, so that going back elsewhere does not act on
            // a page out of sight.
            if (tab.Value != UiTab::Events) RemoveNavigationSteps(PageStep);
        });
        // The loop has no end of its own; the WhileLinked scope passed here bounds it.
        CountDown(WhileLinked).Forget();
    }

    // Seasons come first, because they are rare.
    void ShowLists() {
        running.clear();
        upcoming.clear();
        for (const ScheduledEvent& occurrence : GetRunningEvents())
            running.push_back(RowOf(occurrence, occurrence.End));
        // Stable, so the order within each group survives: A, Season, B becomes Season, A, B.
        std::ranges::stable_partition(running, [](const EventRow& row) { return row.Event->IsSeasonal(); });
        for (const ScheduledEvent& occurrence : GetUpcomingEvents()) {
            // The events arrive with the soonest first, so of six the two latest are dropped.
            if (upcoming.size() < UpcomingShown) upcoming.push_back(RowOf(occurrence, occurrence.Start));
        }
        // The vectors are not moved from, because the countdown still compares and updates their
        // texts.
        Running.Show(running);
        Upcoming.Show(upcoming);
    }

    Task<> CountDown(Scope&) {
        for (;;) {
            co_await Seconds(1, Time::Real);
            // Checks each second, but shows a list again only when a visible text differs.
            if (UpdateTimes(running)) Running.Show(running);
            if (UpdateTimes(upcoming)) Upcoming.Show(upcoming);
        }
    }

    // Returns whether a text has changed.
    static bool UpdateTimes(std::vector<EventRow>& rows) {
        bool hasChanged = false;
        for (EventRow& row : rows) {
            const std::string time = DurationText(TimeUntil(row.Until), DurationFormat::Event);
            // std::exchange stores the new text and returns the old one for the comparison. The |=
            // does not short-circuit, so the rows after the first change are updated as well.
            hasChanged |= std::exchange(row.Time, time) != time;
        }
        return hasChanged;
    }

    void OpenRunning(const Act& act) { ShowPage(Running[act.Row].Event); }
    void OpenUpcoming(const Act& act) { ShowPage(Upcoming[act.Row].Event); }

    // Without an event it returns to the lists.
    void ShowPage(const TimeLimitedEventData* event) {
        // Removes the step of a page that is already open, so that opening another does not leave
        // two steps to go back through.
        RemoveNavigationSteps(PageStep);
        IsPageOpen = event != nullptr;
        Part<TimeLimitedEventBaseScreen>()->Setup(event);
        if (!event) return;
        // Going back runs this callback, which only hides the page and leaves its event set.
        AddNavigationStep(std::string(PageStep), [this] { IsPageOpen = false; });
        PlayAnimation("OpenPage");
    }

    // The step's callback captures this view, so the step must not outlive it.
    void OnUnlinked() override { RemoveNavigationSteps(PageStep); }

    std::vector<EventRow> running, upcoming;
    List<EventRow> Running, Upcoming;
    Value<bool> IsPageOpen;
};

// It only shows the result. The stars were paid with the last find.
class TimeLimitedEventCompletePopup : public MapPopup {
public:
    void Describe(Names& names) override {
        names("Name", Name)("Time", RunTime)("Rewards", Rewards)("HasRewards", HasRewards);
    }

    void Close() override {
        // Goes home only while an event is in play; otherwise the popup just closes.
        if (EventInPlay()) GoBackHome();
        MapPopup::Close();
    }

private:
    void OnOpened() override {
        const auto* result = LinkedEntity().Find<TimeLimitedEventCompletedData>();
        if (!result) return;
        Name = "@" + result->Value->Name;
        // The cast drops the fraction: 75.9 seconds are shown as 75.
        RunTime = StopwatchText(static_cast<int>(result->Seconds));
        std::vector<RewardRow> rows;
        // PaidStars holds indexes into the event's rewards, so only what this run paid is listed,
        // not stars from earlier runs. An index out of range would make at() throw.
        for (const int index : result->PaidStars) {
            const ConditionalRewardsData& star = *result->Value->GetRewards().at(static_cast<std::size_t>(index));
            std::ranges::copy(RowsOf(star.Rewards()), std::back_inserter(rows));
        }
        // Must be read before the rows are moved into the list below.
        HasRewards = !rows.empty();
        Rewards.Show(std::move(rows));

        constexpr double UntilOpen = 0.5;
        auto* stars = FindPart<AdventureModeStarGroupView>();
        if (!stars) return;
        stars->SetStarsRating(static_cast<float>(result->Stars));
        // The rating is set first, as the sequence shows it. UntilOpen is passed as the delay, and
        // WhileLinked bounds the sequence to the popup's time on screen.
        stars->CreateShowSequence(WhileLinked, UntilOpen).Forget();
    }

    Value<std::string> Name, RunTime;
    Value<bool> HasRewards;
    List<RewardRow> Rewards;
};

class TimeLimitedEventLaunchNotificationBanner : public UiView {
public:
    void Describe(Names& names) override {
        names("Name", Name)("Icon", Icon)("Text", Text);
        names("OpenEvent", &TimeLimitedEventLaunchNotificationBanner::OpenEvent);
    }

private:
    void OnLinked() override {
        const auto* banner = LinkedEntity().Find<EventBannerData>();
        if (!banner) return;
        // Without banner data the event stays null, and OpenEvent then does nothing.
        event = banner->Event;
        Name = "@" + event->Name;
        Icon = event->Icon.Key;
        Text = banner->IsReminder ? "@Events.Banner.Reminder" : "@Events.Banner.Launch";
    }

    void OpenEvent() {
        if (!event) return;
        TrackTrovaraPopupFlow("event_launch_banner", "play");
        // The callback captures the event's pointer, not the view, because the banner is removed
        // right after. The id travels in the target to TabSwipeEvents, which opens that event's
        // page.
        LeaveMap([event = event] { GoBackHome(UiTab::Events, {.EventId = event->Id}); });
        RemoveFromSlot(LinkedEntity());
    }

    const TimeLimitedEventData* event = nullptr;
    Value<std::string> Name, Icon, Text;
};

class SeasonalEventFreeTicketFoundPanel : public UiView {
public:
    void Describe(Names& names) override { names("Icon", Icon)("Held", Held); }

private:
    void OnLinked() override {
        // The panel may already be on screen when the ticket reaches the inventory, so each change
        // there renews the number held.
        Listeners.On<Added<InventoryConsumableChange>>(Game(), [this] { Refresh(); });
        Refresh();
    }

    void Refresh() {
        const ConsumableCurrencyData* ticket = GetSeasonTicket();
        // If the season ends while the panel is visible, the last icon and number stay.
        if (!ticket) return;
        Icon = ticket->Icon.Key;
        Held = HeldAmount(ticket->Type);
    }

    Value<std::string> Icon;
    Value<int> Held;
};

// The balance of tickets in the top bar. A tap opens their shop.
class SeasonTicketsPanel : public UiView {
public:
    void Describe(Names& names) override { names("BuyTickets", &SeasonTicketsPanel::BuyTickets); }

private:
    void OnLinked() override {
        Listeners.On<Added<TimeLimitedEventReschedulePerformed>>(Game(), [this] { Refresh(); });
        Refresh();
    }

    void Refresh() {
        // Without a season ticket the currency panel keeps its last setup. Whether it is shown at
        // all is decided by the slot's IsShown condition in event_tickets.cpp.
        if (const ConsumableCurrencyData* ticket = GetSeasonTicket()) Part<CurrencyPanel>()->Setup(*ticket);
    }

    void BuyTickets() {
        // Asks again at the tap, since the season may have ended or changed after the last
        // Refresh.
        if (const ConsumableCurrencyData* ticket = GetSeasonTicket()) ShowTicketsShopPopup(*ticket);
    }
};

}  // namespace

// The names "SeasonTicketsPanel" and "SeasonalEventFreeTicketFoundPanel" also appear as strings in
// event_tickets.cpp, so a rename here has to consider those too.
void RegisterEventViews(Registry& registry) {
    registry.AddView<TabSwipeEvents>();
    registry.AddView<TimeLimitedEventBaseScreen>();
    registry.AddView<TimeLimitedEventCompletePopup>();
    registry.AddView<TimeLimitedEventLaunchNotificationBanner>();
    registry.AddView<SeasonalEventFreeTicketFoundPanel>();
    registry.AddView<SeasonTicketsPanel>();
}
