/*
 * Draws the Daily tab of the home screen and reacts to its taps. TabSwipeDaily takes the month
 * from DailyCalendar and rebuilds road, picture and cards in one Refresh, which runs on opening
 * the tab, on changing the month and when the date changes. A tapped card creates a
 * StartDailyEventRequest, after a video if the day was missed. Once the page is in front,
 * milestones that were paid but not yet shown get their popups one after another, and
 * UnlockableMilestoneView serves both the page and that popup. Prints and cheats for testers work
 * on the same shown month.
 */
#include "game/liveops/calendar/calendar_page.h"

#include <algorithm>
#include <array>

#include "app/config/config.h"
#include "app/debug/debug_page.h"
#include "app/startup/registry.h"
#include "base/math/numbers.h"
#include "base/records/json.h"
#include "engine/tween/tween.h"
#include "game/economy/coins/coins_service.h"
#include "game/economy/world_cards/level_grid_element.h"
#include "game/level/announcements/announcement_popups.h"
#include "game/level/hud/road_map.h"
#include "game/level/navigation/going_home.h"
#include "game/level/navigation/main_menu_service.h"
#include "game/liveops/calendar/calendar.h"
#include "game/liveops/daily_bonus/daily_bonus.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/menu/home/level_tab.h"
#include "game/menu/home/main_menu_view.h"
#include "game/model/config/daily_config.h"
#include "game/model/menus/ui_slots.h"
#include "game/model/progression/game_mode_rules.h"
#include "game/model/progression/progression_service.h"
#include "game/model/worlds/world_data.h"
#include "services/ads/ad_service.h"
#include "ui/modals/modal_service.h"
#include "ui/sound/sounds.h"
#include "ui/views/create_view.h"

namespace {

// The month's picture: a world's card under four clouds. The milestones take them away.
class UnlockableMilestoneView : public UiView {
public:
    void Describe(Names& names) override {
        names("Picture", Picture)("Cloud1", clouds[0])("Cloud2", clouds[1])("Cloud3", clouds[2])("Cloud4", clouds[3]);
        names("HasBanner", HasBanner);
    }

    // The picture follows from the date alone, so a month gets the same world each time as long as
    // the list of worlds stays the same. Months are numbered through the years: December 2024 is
    // 24299 and January 2025 is 24300, so with 10 worlds they take the worlds 9 and 0. The list
    // must not be empty, because its size is the divisor.
    void Setup(const DailyEventMonthData& month, int milestonesReached) {
        const std::vector<const WorldData*> worlds = WorldsOnProgression(ProgressionType::Default);
        Picture = worlds[static_cast<std::size_t>(month.Year * 12 + month.Month - 1) % worlds.size()]->IconRef.Key;
        for (std::size_t i = 0; i < clouds.size(); ++i)
            clouds[i].SetAlpha(i < CloudsGoneAfter(milestonesReached) ? 0 : 1);
    }

    // Takes the count with the new milestone included. Clouds that Setup has already hidden are
    // faded from 0 to 0, so only the newest ones visibly leave. The wait and the fades are bound
    // to WhileLinked, since the callback uses this view.
    void AnimateNewUnlockedMilestone(int milestonesReached) {
        constexpr double WaitSeconds = 0.6, PartSeconds = 1.2;
        The<Tweens>().After(WhileLinked, WaitSeconds, [this, milestonesReached] {
            CreateAppAudio("clouds-part");
            // They do not grow as others do, because they would leave the picture.
            for (std::size_t i = 0; i < CloudsGoneAfter(milestonesReached); ++i)
                The<Tweens>().To<WidgetAlpha>({WhileLinked, clouds[i]}, 0, PartSeconds).Curve(ease::InOutSine);
        });
    }

private:
    // In the milestone's popup it shows the newest cloud leaving.
    void OnLinked() override {
        const auto makeRoom = [this] { HasBanner = The<AdService>().HasRoomForBanner(); };
        The<AdService>().BannerRoomChanged.Connect(WhileLinked, makeRoom);
        // The signal only reports changes, so the first value has to be fetched by hand.
        makeRoom();
        // Only the popup's entity carries this data. On the page it is absent, and ShowRoad calls
        // Setup instead.
        const auto* reached = LinkedEntity().Find<DailyEventMilestoneMonthData>();
        if (!reached) return;
        // MilestoneIndex counts from 0, so it is also the number of milestones before this one.
        // For the second milestone the index is 1: the picture starts as it was after one, then
        // moves on to two.
        Setup(*reached->Value, reached->MilestoneIndex);
        AnimateNewUnlockedMilestone(reached->MilestoneIndex + 1);
    }

    // Spreads the four clouds over however many milestones there are, rounding down, so that the
    // last milestone clears the picture. With 3 milestones 1, 2 and 4 clouds are gone after each;
    // with 5 the first takes none away. The max avoids a division by zero when no milestones are
    // configured.
    std::size_t CloudsGoneAfter(int milestones) const {
        return clouds.size() * static_cast<std::size_t>(milestones) /
               std::max<std::size_t>(CalendarMilestones().size(), 1);
    }

    Value<std::string> Picture;
    Value<bool> HasBanner;
    std::array<Widget, 4> clouds;
};

class DailyLevelGridElement : public HomeLevelGridElement {
public:
    void Describe(Names& names) override {
        names("Picture", Picture)("Name", Name)("ModeIcon", ModeIcon)("Coins", Coins);
        names("Day", Day)("MonthName", MonthName);
        names("IsWide", IsWide)("IsCompleted", IsCompleted)("CostsVideo", CostsVideo)("HasHint", HasHint);
        names("Play", &DailyLevelGridElement::Play);
    }

    void Show(DailyLevelData shown) {
        // Goes first, because Date, RefreshLevelPanel and LoadLevel all read it. The reference
        // below then points into a map that this card keeps alive.
        day = std::move(shown);
        const MapData& map = *day.Map;
        Setup(map.WorldData.Get(), &map, false,
              {.LevelIconRef = map.MapIconOverrideRef, .WorldNameOverride = "@" + TextKey(*map.GameMode)});
        // IsCompleted comes from RefreshLevelPanel. A day that is already won shows 0 coins, as
        // does any day while dailies pay no currency.
        const bool pays = !IsCompleted && IsCurrenciesEnabledIn(SideMode::Dailies);
        Coins = pays ? GetCurrencyRewardAmount(SideMode::Dailies) : 0;
    }

private:
    CalendarDate Date() const { return {day.MonthData, day.Index}; }

    void RefreshLevelPanel(bool) override {
        const bool isToday = Date() == CalendarToday();
        Day = day.Index;
        // Month 3 gives the text key "@Month.3.Short".
        MonthName = fmt::format("@Month.{}.Short", day.MonthData.Month);
        IsWide = isToday;
        IsCurrent = isToday;
        IsCompleted = day.MonthData.IsDayCompleted(day.Index);
        CostsVideo = NeedsVideo(Date());
        // The hint sits on today's card alone, and only until the player has chosen some day for
        // the first time.
        HasHint = isToday && !IsCompleted && !Game().Has<DailyEventTutorialComplete>();
    }

    // The hint ends with the first tap, even if the video that follows is not watched to the end.
    // A missed day creates no request here; WatchAndStart does so after the video.
    void LoadLevel() override {
        Game().Set<DailyEventTutorialComplete>(true);
        HasHint = false;
        if (NeedsVideo(Date())) return WatchAndStart(Life, day).Forget();
        Game().Create(StartDailyEventRequest{day.MonthData, day.Map, day.Index, false});
    }

    // The day is a copy, because the date may change during the video and give this card another one.
    Task<> WatchAndStart(Scope& scope, DailyLevelData tapped) {
        const AdCallParameters where{"daily", "daily_menu", "unlock_day"};
        // Without a finished video the day stays locked and nothing starts.
        if (!co_await The<AdService>().ShowRewardedVideo(scope, where, Root())) co_return;
        tapped.MonthData.UnlockDay(tapped.Index);
        // Asks about the day that the card shows now, which need not be the tapped one any more.
        CostsVideo = NeedsVideo(Date());
        Game().Create(StartDailyEventRequest{tapped.MonthData, tapped.Map, tapped.Index, true});
    }

    DailyLevelData day;
    Value<int> Day;
    Value<std::string> MonthName;
    Value<bool> CostsVideo, HasHint;
};

// What a milestone pays, above its marker.
struct MilestonePrize {
    std::string Icon, Amount;
    // True once the milestone has been paid, which is not the same as its popup having been shown.
    bool IsPaid = false;
};
template <class F>
void Fields(F& f, MilestonePrize& p) {
    f("Icon", p.Icon);
    f("Amount", p.Amount);
    f("IsPaid", p.IsPaid);
}

class TabSwipeDaily : public TabScreen {
public:
    void Describe(Names& names) override {
        names("MonthName", MonthName)("Year", Year)("HasEarlier", HasEarlier)("HasLater", HasLater);
        names("Completed", Completed)("Total", Total)("Prizes", Prizes)("Cards", Cards)("Scroller", Scroller);
        names("HasGift", HasGift)("IsGiftReady", IsGiftReady)("OpenGift", DailyBonusService::OpenPopup);
        names("ShowEarlier", &TabSwipeDaily::ShowEarlier)("ShowLater", &TabSwipeDaily::ShowLater);
    }

    // Coming back from a day reopens that day's month, which may not be the current one. Any other
    // way in, including one without a map, leads to today's month.
    void OnForeground(const HomeTarget& target) override {
        GameContext& game = Game();
        game.Set<DailyEventSeen>(true);
        DailyCalendar& calendar = The<DailyCalendar>();
        const bool returnsFromDay = calendar.IsLastStarted(target.Map);
        calendar.ShowMonth(returnsFromDay ? calendar.LastStarted().MonthData : CalendarToday().Month);
        Refresh();
        // After a win the page stays at the top, where the road has grown.
        if (returnsFromDay && !game.Has<DailyEventComplete>())
            ScrollToDay(WhileLinked, calendar.LastStarted().Index).Forget();
        // Cleared only after the check above has read it. If it stayed set, the next return from a
        // day that was not won would be taken for a win and would not scroll.
        game.Set<DailyEventComplete>(false);
    }

    void OnFrame() override {
        // Before the first Refresh today is empty and nothing happens. Refresh stores the new
        // date, so this fires once for each change.
        if (today && *today != CalendarToday()) FollowDate();
    }

    void Refresh() {
        today = CalendarToday();
        // Read back from the calendar rather than kept from the caller, because ShownMonth always
        // gives an available month. Everything below works on this member, so it has to be set
        // first.
        month = The<DailyCalendar>().ShownMonth();
        MonthName = fmt::format("@Month.{}.Name", month.Month);
        Year = month.Year;
        HasEarlier = month > FirstCalendarMonth();
        HasLater = month < LastAvailableMonth();
        ShowGift();
        ShowRoad();
        ShowDays();
        // Refresh may come while an earlier round of popups is still waiting, so the scope is
        // reopened before a new round starts in it.
        announcing.Reopen(WhileLinked);
        AnnounceMilestones(announcing).Forget();
    }

private:
    void OnLinked() override {
        Listeners.On<Added<UiSlotsChanged>>(Game(), [this] { ShowGift(); });
    }

    void ShowEarlier() { ShowMonth(month.Plus(-1)); }
    void ShowLater() { ShowMonth(month.Plus(1)); }
    void ShowMonth(const DailyEventMonthData& next) {
        The<DailyCalendar>().ShowMonth(next);
        Refresh();
    }
    // A page that showed today goes on showing it.
    void FollowDate() { ShowMonth(month == today->Month ? CalendarToday().Month : month); }

    void ShowGift() {
        HasGift = DailyBonusService::IsAvailable();
        IsGiftReady = DailyBonusService::IsGiftReady();
    }

    // The road's first marker is the start, and each further one a milestone.
    void ShowRoad() {
        Completed = month.GetCompletedCount();
        Total = month.DaysCount();
        const std::span<const DailyEventMilestone> milestones = CalendarMilestones();
        RoadMapLayout& road = *Part<RoadMapLayout>();
        road.Init(static_cast<int>(milestones.size()) + 1, "lagoon");
        road.SetMilestoneAmount(0, 0, "");

        // Starts with one blank prize for the start marker, so that prizes and markers share their
        // numbering.
        std::vector<MilestonePrize> prizes(1);
        int reached = 0, previous = 0;
        float wayToNext = 0;
        // Relies on ascending milestones. Say they need 7, 14 and 31 days and 10 are completed:
        // the first sets reached to 1, the second gives a way of 3 out of 7, and the third changes
        // nothing. With all of them reached the way stays 0.
        for (int index = 0; const DailyEventMilestone& milestone : milestones) {
            const int needed = DaysNeeded(milestone, month);
            const RewardRow prize = RowOf(milestone.Rewards.front());
            // Here index still counts from 0 and can be compared with the number paid; the next
            // line raises it to the marker's number. Only the first reward is shown, so each
            // milestone needs at least one.
            prizes.push_back({prize.Icon, prize.Amount, index < MilestonesPaid(month)});
            road.SetMilestoneAmount(++index, needed, "");
            if (Completed >= needed) {
                reached = index;
            } else if (Completed >= previous) {
                wayToNext = Ratio(Completed - previous, needed - previous);
            }
            previous = needed;
        }
        road.SetActiveElementIndex(reached, wayToNext);
        Prizes.Show(std::move(prizes));
        Part<UnlockableMilestoneView>()->Setup(month, reached);
    }

    void ShowDays() {
        const int days = AvailableDaysCount(month);
        Cards.Show(std::vector<LevelSlot>(static_cast<std::size_t>(days)));
        // The newest day is on top. With 12 days available, row 0 is day 12 and row 11 is day 1.
        // The cast throws if a row is not a DailyLevelGridElement.
        for (int row = 0; row < days; ++row) {
            dynamic_cast<DailyLevelGridElement&>(*Cards.Row(row).Owner()).Show(MakeDailyLevel({month, days - row}));
        }
    }

    Task<> ScrollToDay(Scope&, int day) {
        co_await NextFrame();  // where it lies is known once the page has been laid out
        // Reverses the order of ShowDays: of 12 cards, day 5 is in row 7. Row 0 needs no
        // scrolling, and a day without a card gives a negative row and is skipped.
        const int row = Cards.Count() - day;
        if (row > 0) Scroller.SetScroll(Scroller.ScrollFor(Cards.Row(row)));
    }

    bool IsInFront() const {
        const auto* home = ViewOf<TrovaraMainMenuView>(LinkedEntity());
        return home && home->TakesInput() && home->OpenTab() == UiTab::Daily && !Game().Has<LevelLoading>();
    }

    Task<> AnnounceMilestones(Scope& scope) {
        constexpr double SettleSeconds = 0.4;
        for (;;) {
            co_await Seconds(SettleSeconds);
            co_await Until([this] { return IsInFront(); });
            // Asked only once the page is in front, because asking counts as showing. If it were
            // asked before the wait, leaving the page in between would lose the popup.
            const DailyEventMilestone* milestone = TakeMilestoneToShow(month);
            if (!milestone) co_return;
            // The popup receives a pointer to the month, so it gets the copy that DailyCalendar
            // keeps, not this page's member, which changes with the arrows. The index is the
            // distance from the start of the milestones, so the pointer must lead into that same
            // list.
            const GameEntity popup = CreateGamePopup(
                "DailyMilestoneCompletedPopup", Pooled{},
                DailyEventMilestoneMonthData{
                    .Value = The<DailyCalendar>().Stable(month),
                    .MilestonesPictureViewRef = Config<DailyConfig>().DailyLevels->MilestonesPictureViewRef.Key,
                    .MilestoneIndex = static_cast<int>(milestone - CalendarMilestones().data()),
                    .Rewards = RowsOf(milestone->Rewards)});
            co_await The<ModalService>().AwaitUntilCloses(scope, popup);
        }
    }

    std::optional<CalendarDate> today;  // at the last refresh
    DailyEventMonthData month;
    Value<std::string> MonthName;
    Value<int> Year, Completed, Total;
    Value<bool> HasEarlier, HasLater, HasGift, IsGiftReady;
    List<MilestonePrize> Prizes;
    List<LevelSlot> Cards;
    Widget Scroller;
    Scope announcing{"milestone popups"};
};

// --- for scripts and testers

struct CalendarLine {
    int Year = 0, Month = 0;
    std::vector<int> Completed, Unlocked;
    int MilestonesPaid = 0;
};
template <class F>
void Fields(F& f, CalendarLine& l) {
    f("year", l.Year);
    f("month", l.Month);
    f("completed", l.Completed);
    f("unlocked", l.Unlocked);
    f("milestonesPaid", l.MilestonesPaid);
}

// Covers the whole month, including days that are not available yet. Without a calendar it prints
// an empty object.
std::string PrintCalendar() {
    if (!Maybe<DailyCalendar>()) return "{}";
    const DailyEventMonthData month = The<DailyCalendar>().ShownMonth();
    CalendarLine line{.Year = month.Year, .Month = month.Month, .MilestonesPaid = MilestonesPaid(month)};
    for (int day = 1; day <= month.DaysCount(); ++day) {
        if (month.IsDayCompleted(day)) line.Completed.push_back(day);
        if (month.IsDayUnlocked(day)) line.Unlocked.push_back(day);
    }
    return WriteJson(line);
}

TrovaraMainMenuView* Home() {
    const GameEntity home = The<ModalService>().GetScreenEntity<TrovaraMainMenuView>();
    return home ? ViewOf<TrovaraMainMenuView>(home) : nullptr;
}

void RefreshPage() {
    if (TabSwipeDaily* page = Home() ? Home()->FindPart<TabSwipeDaily>() : nullptr) page->Refresh();
}

// Builds a cheat for the month on show. The order matters: days are completed first, then the
// milestones they reach are paid, and only then is the page redrawn from both. Away from the home
// screen it does nothing.
DebugOption MonthCheat(std::string name, std::function<void(const DailyEventMonthData&)> complete) {
    const auto run = [complete = std::move(complete)] {
        if (!Home()) return;
        const DailyEventMonthData month = The<DailyCalendar>().ShownMonth();
        complete(month);
        PayReachedMilestones(month);
        RefreshPage();
    };
    return {.Name = std::move(name), .Run = run};
}

void ResetAllDays() {
    // Both ends are included, so a single available month is reset too.
    for (auto month = FirstCalendarMonth(); month <= LastAvailableMonth(); month = month.Plus(1)) month.ResetAllDays();
    RefreshPage();
}

void UnlockAllDailyChallenges() {
    // Set before the move, so that a page opened by it already counts the additional days.
    The<AppContext>().Set<AllDailyUnlockedCheat>(true);
    IsPlayingMap() ? GoBackHome(UiTab::Home) : MoveMainMenuActiveTabToDailies();
}

DebugPage DailyCheats() {
    // The cheats need the calendar, so without one the page stays empty.
    if (!Maybe<DailyCalendar>()) return {};
    return {"Daily",
            {MonthCheat("CompleteADay", &DailyEventMonthData::CompleteADay),
             MonthCheat("CompleteNextMilestone", CompleteNextMilestone),
             MonthCheat("CompleteTheMonth", &DailyEventMonthData::CompleteAllDaysInTheMonth),
             {.Name = "ResetAllDays", .Run = ResetAllDays},
             {.Name = "UnlockAllDailyChallenges", .Run = UnlockAllDailyChallenges, .ClosesPanel = true}}};
}

}  // namespace

void RegisterCalendar(Registry& registry) {
    registry.AddAsset<DailyEventData>("calendars");
    registry.AddView<TabSwipeDaily>();
    registry.AddView<DailyLevelGridElement>();
    registry.AddView<UnlockableMilestoneView>();
    registry.AddPrint("daily.calendar", PrintCalendar);
    registry.AddDebugPage(DailyCheats);
}
