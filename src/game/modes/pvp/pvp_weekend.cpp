/*
 * Runs a weekly event in which won duels earn trophies toward a chest. Finds and newly filled maps
 * lead to UpdateWeekend, which compares the device clock with the configured window, sets the
 * PvpWeekendEventEnabled flag and has ChangeWeekend swap the saved values when another weekend has
 * begun. The popup, the button and the chest read those saved values through the PvpService
 * functions. A chest stays owed in the save until its popup reports the claim.
 */
#include "game/modes/pvp/pvp_weekend.h"

#include <algorithm>

#include "app/data/persistent.h"
#include "base/records/fields.h"
#include "engine/tween/tween.h"
#include "game/economy/automatic_popups/automatic_popups.h"
#include "game/economy/coins/coins_service.h"
#include "game/economy/widgets/tooltip_product_rewards_view.h"
#include "game/level/flow/generic_chest_popup.h"
#include "game/map/daily_records.h"
#include "game/map/device_time/device_time.h"
#include "game/map/item_records.h"
#include "game/map/map_queries.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/map/tracking/level_tracking_info.h"
#include "game/model/menus/ui_slots.h"
#include "game/modes/openings/mode_openings.h"
#include "game/modes/pvp/pvp_service.h"
#include "services/ads/paid_video.h"
#include "ui/modals/modal_queries.h"
#include "ui/texts/durations.h"
#include "ui/texts/localization.h"
#include "ui/views/create_view.h"

using namespace PvpService;
namespace chrono = std::chrono;

namespace {

const Persistent<int> Trophies{"Game.Trovara.PvpWeekendTotalTrophiesCollected"};
const Persistent<int> PopupShown{"Game.Trovara.PvpWeekendEnabledPopupShown"};
const Persistent<int> ChestCollected{"Game.Trovara.PvpWeekendChestCollected"};
// Outlives the change of weekend, unlike the three values above, so a chest earned earlier can
// still be opened.
const Persistent<bool> EarlierChestOwed{"Game.Trovara.PvpWeekendEarlierChestOwed"};
// Stamped at each update while the event is on. It tells which weekend the saved trophies belong
// to.
const Persistent<DateTime> LatestEnabled{"Game.Trovara.PvpWeekendLatestEnabledDt"};
const Persistent<DateTime> LatestFreeEntry{"Game.Trovara.PvpWeekendEntranceDatetime"};

constexpr const char *ChestPopup = "GenericChestPopupView", *WeekendPopup = "PvpWeekendEnabledPopupView";

int DayOfWeek(DateTime time) {
    return static_cast<int>(chrono::weekday(chrono::floor<chrono::days>(time)).iso_encoding());
}

std::string WeekendTimeLeftText() { return DurationText(GetPvpWeekendEndTs(), DurationFormat::DuelWeekend); }

// A clock that is wrong for a moment may show another weekend. What was won in the one before is kept for its return.
struct WeekendBefore {
    DateTime LatestEnabled;
    int Trophies = 0, ChestCollected = 0;
};
template <class F>
void Fields(F& f, WeekendBefore& w) {
    f("LatestEnabled", w.LatestEnabled);
    f("Trophies", w.Trophies);
    f("ChestCollected", w.ChestCollected);
}
const Persistent<WeekendBefore> Before{"Game.Trovara.PvpWeekendBefore"};

// Called only while the event is on. Its length is a remote value, so two weekends may be less than a day apart.
bool IsInThisWeekend(DateTime time) {
    // Names a weekend by the date on which it ends. With the window 5;18:7;24, Friday 20:00 and
    // Sunday 10:00 both give that Sunday, while a time one week earlier gives the Sunday before.
    const auto lastDayOf = [event = GetPvpWeekendEventData()](DateTime day) {
        return chrono::floor<chrono::days>(day + event->TimeLeft(day));
    };
    return lastDayOf(time) == lastDayOf(DeviceTime());
}

// Trades the current values for those in Before, if the latter belong to the weekend now on. Say 4
// trophies were won and the clock jumps a week ahead: the 4 go to Before and the count restarts.
// When the clock returns, they are restored.
void ChangeWeekend() {
    const WeekendBefore saved = Before.Get();
    // An unopened chest becomes a separate debt, and its weekend is marked as collected before it
    // is copied. Otherwise a return to that weekend would owe the chest twice.
    if (IsPvpWeekendChestReady()) {
        EarlierChestOwed.Set(true);
        ChestCollected.Set(1);
    }
    // LatestEnabled still holds the old weekend here. A weekend without a trophy is not kept, so
    // it cannot push out one that has some.
    if (Trophies.Exists()) Before.Set({LatestEnabled.Get(), Trophies.Get(), ChestCollected.Get()});
    PopupShown.Delete();
    Trophies.Delete();
    ChestCollected.Delete();
    if (!IsInThisWeekend(saved.LatestEnabled)) return;
    PopupShown.Set(1);
    Trophies.Set(saved.Trophies);
    ChestCollected.Set(saved.ChestCollected);
}

// A chest is left unopened if the game ends between the last cup and the chest's popup.
bool IsChestOwed() { return (IsPvpWeekendChestReady() || EarlierChestOwed.Exists()) && !IsModalShowed(ChestPopup); }

// An earlier chest is settled first. If this weekend's is ready too, IsChestOwed stays true and it
// gets its own popup.
void OnChestClaimed() { EarlierChestOwed.Exists() ? EarlierChestOwed.Delete() : ChestCollected.Set(1); }

bool IsAnnouncementDue() { return Game().Has<PvpWeekendEventEnabled>() && PopupShown.Get() != 1; }

// Waiting for the first stage does not count, so the event can still end there. Outside a match
// the index is 0 and the result false.
bool HasMatchBegun() {
    return Stage().StageIndex > 1 || (Stage().StageIndex == 1 && State() != PvpGameState::WaitForStageStart);
}

void UpdateWeekend() {
    const bool isOn = CanEnablePvpWeekendEvent();
    if (!isOn && HasMatchBegun()) return;  // a match that outlasts the weekend still counts for it
    Game().Set<PvpWeekendEventEnabled>(isOn);
    if (isOn) {
        // Needs the stamp of the previous update, so the new one is written after it.
        if (!IsInThisWeekend(LatestEnabled.Get())) ChangeWeekend();
        LatestEnabled.Set(DeviceTime());
    }

    // Reached with the event off as well, so a chest earned before the end need not wait for
    // another weekend.
    if (!IsContestInProgress() && !Game().Has<MapComplete>() && IsChestOwed()) CollectPvpWeekendChestReward();
}

}  // namespace

// Reads 5;18:7;24 as Friday 18:00 to the end of Sunday. A missing part, a day outside 1 to 7 or an
// hour outside 0 to 24 gives no event at all.
std::optional<PvpWeekendEventData> PvpWeekendEventData::Parse(std::string_view window, int requiredItems) {
    const auto read = [](std::string_view text, int& day, int& hour) {
        const std::vector<std::string_view> parts = Split(text, ';');
        return parts.size() >= 2 && FromText(Trimmed(parts[0]), day) && FromText(Trimmed(parts[1]), hour) && day >= 1 &&
               day <= 7 && hour >= 0 && hour <= 24;
    };
    const std::vector<std::string_view> ends = Split(window, ':');
    PvpWeekendEventData data{.RequiredItemsCollected = requiredItems};
    if (ends.size() < 2 || !read(ends[0], data.StartDayOfWeek, data.StartHourOfDay) ||
        !read(ends[1], data.EndDayOfWeek, data.EndHourOfDay)) {
        return std::nullopt;
    }
    return data;
}

// Compares whole hours, so the start hour counts and the end hour does not. For 5;18:7;24, Friday
// 17:59 is out, while Friday 18:00, Saturday and Sunday 23:59 are in.
bool PvpWeekendEventData::Contains(DateTime time) const {
    const int day = DayOfWeek(time);
    const auto hour = chrono::floor<chrono::hours>(time - chrono::floor<chrono::days>(time)).count();
    const bool isInFirstDay = day == StartDayOfWeek && hour >= StartHourOfDay;
    const bool isInLastDay = day == EndDayOfWeek && hour < EndHourOfDay;
    // On a shared day both limits must hold: 6;10:6;14 runs from 10:00 up to 14:00. Either one
    // alone would admit the whole day.
    if (StartDayOfWeek == EndDayOfWeek) return isInFirstDay && isInLastDay;
    return isInFirstDay || isInLastDay || (StartDayOfWeek < day && day < EndDayOfWeek);
}

TimeSpan PvpWeekendEventData::TimeLeft(DateTime now) const {
    // Adding 7 keeps the remainder from going negative. A Saturday with the end on Sunday gives (7
    // - 6 + 7) % 7 = 1 day ahead.
    const DateTime lastDay = chrono::floor<chrono::days>(now) + chrono::days((EndDayOfWeek - DayOfWeek(now) + 7) % 7);
    // An end at 24 would fall on the next date. One second less keeps it on the last day, by which
    // IsInThisWeekend tells weekends apart.
    const DateTime end = lastDay + chrono::hours(EndHourOfDay) - chrono::seconds(EndHourOfDay == 24 ? 1 : 0);
    return std::max(end - now, TimeSpan{});
}

namespace PvpService {

std::optional<PvpWeekendEventData> GetPvpWeekendEventData() {
    return PvpWeekendEventData::Parse(Settings().PvpWeekendStartEndDaysOfWeek,
                                      Settings().PvpWeekendRequiredItemsToEnable);
}

bool CanEnablePvpWeekendEvent() {
    const std::optional<PvpWeekendEventData> event = GetPvpWeekendEventData();
    return event && event->Contains(DeviceTime()) && TotalFinds() >= event->RequiredItemsCollected;
}

// The flag outlasts the window until the next find, and the time must not jump to the next week meanwhile.
TimeSpan GetPvpWeekendEndTs() {
    const std::optional<PvpWeekendEventData> event = GetPvpWeekendEventData();
    return event && event->Contains(DeviceTime()) ? event->TimeLeft(DeviceTime()) : TimeSpan{};
}

// Counts from the last free entry; entering by video does not move it. With 1440 minutes set and
// an entry at 09:00, 12 hours remain at 21:00.
TimeSpan TimeUntilPvpWeekendFreeEntry() {
    const DateTime now = DeviceTime();
    // One in the future was made while the clock was ahead.
    if (!LatestFreeEntry.Exists() || LatestFreeEntry.Get() > now) return {};
    const DateTime free = LatestFreeEntry.Get() + chrono::minutes(Settings().PvpWeekendFreeEntryInMinutes);
    return std::max(free - now, TimeSpan{});
}

int GetPvpWeekendTotalTrophiesCollected() { return Trophies.Get(); }
// Leaves it to the caller to ask whether the event is on. The first call creates the value, which
// ChangeWeekend takes as something to keep.
void OnPvpWeekendTrophyCollected() { Trophies.Set(Trophies.Get() + 1); }

std::vector<ProductReward> GetPvpWeekendRewards() {
    if (!IsCurrencyEnabled()) return Settings().PvpWeekendChestRewards;
    return {{.RewardData = Settings().CoinProductReward.RewardData, .Amount = Settings().PvpWeekendCoinRewardAmount}};
}

bool IsPvpWeekendChestCollected() { return ChestCollected.Get() == 1; }
// The goal is at least 1, so a setting of 0 does not give the chest to a player without trophies.
bool IsPvpWeekendChestReady() {
    return !IsPvpWeekendChestCollected() &&
           GetPvpWeekendTotalTrophiesCollected() >= std::max(Settings().PvpWeekendTotalTrophyCount, 1);
}

// Opens the chest without checking that it is owed. Nothing is marked as collected until OnClaimed
// runs.
void CollectPvpWeekendChestReward(std::function<void()> onClosed) {
    CreateGenericChestPopup({.Rewards = GetPvpWeekendRewards(),
                             .TrackingId = "pvp_weekend",
                             .DisplayType = ChestDisplayType::Gold,
                             .CustomTitleText = "@PvpWeekend.Completed",
                             .GoHomeAfterPopupClosed = false,
                             .OnClaimed = OnChestClaimed,
                             .OnClosed = std::move(onClosed)});
}

void ShowPvpWeekendEventEnabledPopup() {
    CreateGamePopup(WeekendPopup);
    PopupShown.Set(1);
}

}  // namespace PvpService

EnablePvpWeekendSystem::EnablePvpWeekendSystem()
    : Reactive(
          Added<Collected>() | Added<MapPopulated>(), [](GameEntity) { return Game().Has<MapPopulated>(); },
          [](std::span<const GameEntity>) { UpdateWeekend(); }) {}

void EnablePvpWeekendSystem::Initialise() {
    AddToSlot({.Slot = UiSlot::HudLeft, .Template = "PvpWeekendEventWidgetView", .Order = 50, .IsShown = [] {
                   return Game().Has<PvpWeekendEventEnabled>() && GetPvpWeekendEndTs() > TimeSpan{} &&
                          !IsContestInProgress();
               }});
    // Catches a chest left from an earlier session. Open is a lambda because a function pointer
    // does not carry the default argument.
    AddHomePopup({.Template = ChestPopup, .Kind = PopupKind::Result, .IsDue = IsChestOwed, .Open = [] {
                      CollectPvpWeekendChestReward();
                  }});
    AddMapPopup({.Template = WeekendPopup, .IsDue = IsAnnouncementDue, .Open = ShowPvpWeekendEventEnabledPopup});
}

// --- the popup

void PvpWeekendEnabledPopupView::Describe(Names& names) {
    names("TimeLeft", TimeLeft)("Cups", Cups)("Progress", Progress)("NotNow", NotNow);
    names("IsFreeEntry", IsFreeEntry)("IsChestCollected", IsChestCollected);
    names("ProgressFill", ProgressFill)("ChestImage", ChestImage)("PlayButton", PlayButton);
    names("ShowChestRewards", &PvpWeekendEnabledPopupView::ShowChestRewards);
    names("Enter", &PvpWeekendEnabledPopupView::PlayButtonClicked);
}

void PvpWeekendEnabledPopupView::OnOpened() {
    const int total = std::max(Settings().PvpWeekendTotalTrophyCount, 1);
    // Trophies go on counting past the goal: 7 with a goal of 5 are shown as 5/5, with a full bar.
    const int cups = std::clamp(GetPvpWeekendTotalTrophiesCollected(), 0, total);
    Cups = FormatText(Localized("PvpWeekend.Cups"), {cups});
    Progress = FormatText("{0}/{1}", {cups, total});
    IsChestCollected = IsPvpWeekendChestCollected();
    ProgressFill.SetFill(0);
    The<Tweens>().To<WidgetFill>({WhileLinked, ProgressFill}, static_cast<float>(cups) / total, 0.5).On(Time::Real);
    SetTexts();
    Listeners.On<Added<DeviceTimeMinutes>>(Game(),
                                           [this] { GetPvpWeekendEndTs() > TimeSpan{} ? SetTexts() : Close(); });
}

void PvpWeekendEnabledPopupView::SetTexts() {
    const TimeSpan wait = TimeUntilPvpWeekendFreeEntry();
    IsFreeEntry = wait == TimeSpan{};
    TimeLeft = WeekendTimeLeftText();
    NotNow =
        IsFreeEntry ? Localized("PvpWeekend.NotNow") : DurationText(wait % chrono::days(1), DurationFormat::FreeDuel);
}

void PvpWeekendEnabledPopupView::ShowChestRewards() { ShowRewardTip(ChestImage, RowsOf(GetPvpWeekendRewards())); }

// Also after a video during which the weekend has ended and closed its popup.
static void Enter(bool isFirstTime) {
    // A map of an event or a daily challenge cannot be loaded again by its MapData alone.
    const bool canReturn = IsPlayingMap() && !IsContestInProgress() && !Game().Has<PlayableTimeLimitedEvent>() &&
                           !Game().Has<DailyEventMonthDataRecord>();
    if (canReturn) Game().Replace(PvpLatestPlayedMapData{CurrentMap()});
    DestroyModal(WeekendPopup);
    if (isFirstTime) {
        OpenAvatarSelectionPopup(true);
    } else {
        OpenLobbyScreen(true);
    }
}

void PvpWeekendEnabledPopupView::PlayButtonClicked() {
    if (TimeUntilPvpWeekendFreeEntry() > TimeSpan{}) {
        // The entry callback captures nothing, because the popup may be gone when the video ends.
        // Without the reward, the popup closes and no entry is made.
        return PayForVideo(
            *this, GetAdCallParameters("pvp", "weekend_event", "enabled_popup"), PlayButton, [] { Enter(false); },
            [](PvpWeekendEnabledPopupView& popup, bool isEarned) {
                if (!isEarned) popup.Close();
            });
    }
    // Must come before the stamp, which would make a first entry look like a later one and skip
    // the avatar selection.
    Enter(!LatestFreeEntry.Exists());
    LatestFreeEntry.Set(DeviceTime());
}

// --- the button

void PvpWeekendEventWidgetView::Describe(Names& names) {
    names("TimeLeft", TimeLeft)("ShowWeekend", ShowPvpWeekendEventEnabledPopup);
}

void PvpWeekendEventWidgetView::OnLinked() {
    TimeLeft = WeekendTimeLeftText();
    Listeners.On<Added<DeviceTimeMinutes>>(Game(), [this] {
        TimeLeft = WeekendTimeLeftText();
        // Makes the slot ask IsShown again, which is false once no time is left.
        if (GetPvpWeekendEndTs() == TimeSpan{}) RefreshUiSlots();
    });
}
