/*
 * Decides when an ad break interrupts a map and runs it with the level timer paused. Two
 * countdowns are kept as records in the game context, one of finds and one of seconds played; when
 * one runs out it is restarted and ShowAdBreakWhileStoppingGame is called. In variants with
 * levels, finds only fill the progress, and a full bar raises the level and then starts the break.
 * Replacing the collect count raises the event that recomputes the progress, while writing into
 * the record directly doesn't, and the systems rely on that difference.
 */
#include "game/liveops/ad_breaks/ad_break_service.h"

#include "app/config/config.h"
#include "app/data/persistent.h"
#include "ecs/reactive.h"
#include "game/level/tutorial/tutorial_records.h"
#include "game/liveops/ad_breaks/ad_break_records.h"
#include "game/map/events/event_in_play.h"
#include "game/map/finds.h"
#include "game/map/level_timer_records.h"
#include "game/map/loading/custom_level_provider.h"
#include "game/map/map_queries.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/map/pickup_records.h"
#include "game/map/sessions/calm_moment.h"
#include "game/map/timer/level_timer.h"
#include "game/map/tracking/level_tracking_info.h"
#include "game/model/config/ad_break_config.h"
#include "game/model/config/config_versions.h"
#include "game/model/config/tutorial_config.h"
#include "game/model/menus/ui_slots.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/worlds/map_user_data.h"
#include "services/ads/ad_service.h"
#include "ui/modals/modal_service.h"
#include "ui/views/create_view.h"

namespace {

// Read and written only in variants that use levels.
const Persistent<int> SavedLevel{"Game.Trovara.AdBreak.Level"};

const AdBreakConfig& Settings() { return Config<AdBreakConfig>(); }
// Needs the record that InitializeAdBreakSystem creates.
const AdBreakData& Variant() { return Game().Get<AdBreakDataRecord>().Value; }

bool HasBreaksOnThisMap() {
    const GameModeData* mode = GetCurrentMode();
    return mode && (mode->HasInterstitials || ShouldUseOptimizations());
}

// Neither finds nor seconds count while a booster is active.
bool CountsOnThisMap() { return HasBreaksOnThisMap() && !Game().Has<ActiveBooster>(); }

int GetTotalCollectedItemsInAllMaps() {
    // A total of zero is treated as possibly missing data. Only if the setting allows it does the
    // saved number step in; otherwise the result is 0.
    if (const int total = TotalFinds()) return total;
    return Settings().ProgressBasedInterstitialsFixMissingUserdataUntilFirstAd
               ? saved::TotalCollectedItemsInAllMaps.Get()
               : 0;
}

AdBreakService::Interval CurrentInterval() {
    const AdBreakConfig& config = Settings();
    // The initial mode is checked first and overrides both other ways. After it comes either the
    // fixed pair of numbers or, with the new logic, the table entry for the player's total.
    if (AdBreakService::InPlayerOnInitialProgressInterstitialMode()) {
        return {config.InitialProgressInterstitialCollectedItemsInterval,
                config.InitialProgressInterstitialTimeInterval};
    }
    if (!config.NewInterstitialIntervalLogicEnabled) {
        return {config.InterstitialCollectedItemsCount, config.InterstitialTimeInterval};
    }
    // The record in the game context is preferred, and the saved total stands in when there is
    // none.
    const TotalCollectedItemsInAllMaps* total = Game().Find<TotalCollectedItemsInAllMaps>();
    return AdBreakService::GetInterstitialItemSecondsData(
        config.InterstitialIntervalData, total ? total->Value : saved::TotalCollectedItemsInAllMaps.Get());
}

// Keeps the level timer paused for as long as any break lives, however the break ends.
class TimerPause {
public:
    TimerPause() {
        RunningAdBreaks& running = Game().Get<RunningAdBreaks>();
        // Only the first break notes whether the timer was running, because later ones would find
        // it already paused. With two overlapping breaks the count goes 1, 2, 1, 0, and only the
        // step to 0 can resume the timer.
        if (running.Count++ == 0) running.ResumesTimer = !Game().Has<LevelTimerPaused>();
        PauseLevelTimer(true);
    }
    ~TimerPause() {
        // The break may end after the game context or its record has gone, so both are looked up
        // again instead of keeping a reference.
        RunningAdBreaks* running = Maybe<GameContext>() ? Game().Find<RunningAdBreaks>() : nullptr;
        if (running && --running->Count == 0 && running->ResumesTimer) PauseLevelTimer(false);
    }
    TimerPause(const TimerPause&) = delete;
    TimerPause& operator=(const TimerPause&) = delete;
};

Task<> RunBreakWithTimerPaused(Scope& map, std::string trigger, bool isForce) {
    // The pause lives in the coroutine, so it ends when the break completes and also when the task
    // is dropped before that.
    const TimerPause pause;
    co_await AdBreakService::ShowAdBreakAndAwaitCompleteAsync(map, std::move(trigger), isForce);
}

}  // namespace

namespace AdBreakService {

Interval GetInterstitialItemSecondsData(std::string_view table, int totalCollectedItems) {
    // Accepts spaces round the number and a plus sign before it, so " +5" reads as 5.
    const auto parse = [](std::string_view text, int& number) {
        text = Trimmed(text);
        return FromText(text.starts_with('+') ? text.substr(1) : text, number);
    };
    // Used if no valid entry has a threshold within the total.
    Interval interval{.Items = 7, .Seconds = 90};
    // The last matching entry wins, so thresholds should be in ascending order. With entries of 0,
    // 7, 90 and 100, 10, 120, a total of 150 gives 10 items and 120 seconds, and a total of 50
    // gives 7 and 90. Entries with too few fields or unreadable numbers are skipped.
    for (const std::string_view entry : Split(table, ';')) {
        const std::vector<std::string_view> fields = Split(entry);
        int threshold = 0, items = 0, seconds = 0;
        const bool isValid =
            fields.size() >= 3 && parse(fields[0], threshold) && parse(fields[1], items) && parse(fields[2], seconds);
        if (isValid && threshold <= totalCollectedItems) interval = {items, static_cast<float>(seconds)};
    }
    return interval;
}

bool InPlayerOnInitialProgressInterstitialMode() {
    // The threshold itself still belongs to the initial mode.
    return Settings().ProgressBasedInterstitialsEnabled &&
           GetTotalCollectedItemsInAllMaps() <= Settings().InitialProgressInterstitialCollectedThreshold;
}

float GetInterstitialTimeInterval() { return CurrentInterval().Seconds; }
int GetInterstitialCollectedItemsInterval() { return CurrentInterval().Items; }

// A break that falls due on a finished map would be lost, since no calm moment comes there.
bool CanUpdateAdBreakTimeIntervals() {
    // The intro tutorial's mark holds back the time countdown for the rest of that map, unless
    // InterstitialFixEnabled is set. An active collected consumable holds it back too.
    return CountsOnThisMap() && !Game().Has<MapComplete>() && Variant().UseTimeInterval &&
           (Settings().InterstitialFixEnabled || !Game().Has<FirstTutorialCompletedInCurrentSession>()) &&
           !IsAnyCollectedConsumableActive();
}

bool CanCollectItemsForAdBreak() {
    // Finds made during a tutorial don't bring the break nearer.
    return CountsOnThisMap() && Variant().UseCollectedItems && !Game().Has<CompassTutorialActive>() &&
           !Game().Has<ActiveTutorial>();
}

bool CanBreakWithPopupCome() {
    return HasBreaksOnThisMap() && Variant().HasPopup() && (Variant().UseTimeInterval || Variant().UseCollectedItems) &&
           The<AdService>().CanShowInterstitial();
}

void ResetNextAdBreakDelay() {
    // The seconds left and the seconds elapsed are kept separately and have to restart together.
    Game().Replace(NextAdBreakDelay{GetInterstitialTimeInterval()});
    Game().Replace(TimeSinceLastAdBreak{0});
}

void ResetRemainingCollectCount() {
    Game().Replace(NextAdBreakRemainingCollectCount{GetInterstitialCollectedItemsInterval()});
}

void ResetRemainingCollectCountSilent() {
    // Writes into the record without Replace, so no Added event follows and the progress isn't
    // recomputed. The record must already exist.
    Game().Get<NextAdBreakRemainingCollectCount>().Value = GetInterstitialCollectedItemsInterval();
}

void ResetAllAdBreakConditions() {
    ResetNextAdBreakDelay();
    ResetRemainingCollectCount();
}

void RefreshAdBreakProgress() {
    const auto [items, seconds] = CurrentInterval();
    // An interval of zero would mean a division by zero, so the progress then keeps its last
    // value.
    if (items <= 0 || seconds <= 0) return;
    const auto remaining = static_cast<float>(Game().Get<NextAdBreakRemainingCollectCount>().Value);
    // With an interval of 10 finds and 3 remaining this is 0.7, and with none remaining it is 1.
    const float byItems = 1 - remaining / static_cast<float>(items);
    const float byTime = 1 - (Game().Get<NextAdBreakDelay>().Value - The<Clock>().UnscaledDelta()) / seconds;
    // If time counts as well, the bar shows whichever countdown is further along.
    Game().Replace(AdBreakProgress{Variant().UseTimeInterval ? std::max(byTime, byItems) : byItems});
}

void ShowAdBreakWhileStoppingGame(std::string trigger, bool isForce) {
    if (!IsPlayingMap()) return;
    // The trigger is captured by value because the function may run after this call has returned.
    // The map's scope is asked for only when the break really starts.
    const auto run = [trigger = std::move(trigger), isForce] {
        RunBreakWithTimerPaused(MapLife(), trigger, isForce).Forget();
    };
    // The find that is due for a break may open an area, which the player wants to see.
    isForce ? run() : RunWhenCalm(SecondsAfterFind, run).Forget();
}

Task<> ShowAdBreakAndAwaitCompleteAsync(Scope& scope, std::string trigger, bool isForce) {
    AdService& ads = The<AdService>();
    // A forced break skips the check for enabled formats, but disabled ads stop it as well.
    if (ads.AdsDisabled() || (!isForce && !ads.IsAnyFormatEnabled())) co_return;
    const AdBreakData variant = Variant();
    // Without a popup the ad is requested directly, under the trigger's name.
    if (!variant.HasPopup()) {
        co_await ads.ShowInterstitial(scope, GetAdCallParameters("AdBreak", trigger));
        co_return;
    }
    // A player who watches the bar fill expects the popup, so it then opens even without an ad.
    const bool isExpected = variant.ShowProgress || variant.UseLevels || isForce;
    if (!isExpected && !(ads.CanShowInterstitial() && ads.IsInterstitialAvailable())) co_return;
    // Reached only when a popup would otherwise open now, so the replacement isn't asked for
    // breaks that were dropped above.
    if (const auto* replacement = Game().Find<AdBreakPopupReplacement>(); replacement && replacement->TryOpen())
        co_return;

    const GameEntity popup =
        CreateGamePopup(variant.InterstitialPopupRes, Pooled{}, AdBreakInterstitialTrigger{trigger});
    // Waiting for the popup to close is what keeps the level timer paused for as long as the popup
    // is open.
    co_await The<ModalService>().AwaitUntilCloses(scope, popup);
}

}  // namespace AdBreakService

// --- Systems

namespace {

using namespace AdBreakService;

// Dereferences the mode, so callers must first make sure that a map is in play. Here the counting
// checks or IsPlayingMap do that.
std::string_view ModeName() { return NameOf(GetCurrentMode()->Type); }

struct InitializeAdBreakSystem {
    void Initialise(GameContext& game) {
        const AssetRef<AdBreakData> variant = CurrentAdBreak();
        // Without a chosen variant an empty one is stored. Its flags are all false, so neither
        // countdown moves.
        game.Replace(AdBreakDataRecord{variant ? *variant : AdBreakData{}});
        game.Replace(RunningAdBreaks{});
        ResetAllAdBreakConditions();
    }
};

// All finds of one frame count as one.
struct AdBreakOnCollectSystem : Reactive {
    AdBreakOnCollectSystem() : Reactive(Added<Collected>(), IsFind, [](std::span<const GameEntity>) { Count(); }) {}

    // Consumables that are picked up don't count as finds here.
    static bool IsFind(GameEntity item) { return IsNewFind(item) && !item.Has<CollectableConsumable>(); }

    static void Count() {
        if (!CanCollectItemsForAdBreak()) return;
        // After the last find of a map no calm moment comes. The break is then due with the first one on the next map.
        const int least = Game().Has<MapComplete>() ? 1 : 0;
        const int remaining = std::max(Game().Get<NextAdBreakRemainingCollectCount>().Value - 1, least);
        // With levels, a count of 0 is stored too. That makes the progress 1, and
        // AdBreakLevelSystem takes care of the reset and the break.
        if (remaining > 0 || Variant().UseLevels) return Game().Replace(NextAdBreakRemainingCollectCount{remaining});
        // The countdowns restart before the break begins, so finds made while it waits for a calm
        // moment already count towards the next one.
        ResetAllAdBreakConditions();
        ShowAdBreakWhileStoppingGame("item_collected_" + UnderscoreCase(ModeName()), false);
    }
};

struct AdBreakUpdateExecuteSystem : Reactive {
    AdBreakUpdateExecuteSystem() : Reactive(Added<SecondsOnGamePlay>(), [](GameEntity) { CountSecond(); }) {}

    static void CountSecond() {
        if (!CanUpdateAdBreakTimeIntervals()) return;
        ++Game().Get<TimeSinceLastAdBreak>().Value;
        // Lowered in place, without an event, which is why the bar doesn't move with each second.
        // When the time is up only the time restarts, and the finds collected so far are kept.
        if (--Game().Get<NextAdBreakDelay>().Value > 0) return;
        ResetNextAdBreakDelay();
        ShowAdBreakWhileStoppingGame("time_interval_" + UnderscoreCase(ModeName()), false);
    }
};

// Any ad that is watched anywhere in the game restarts the countdowns.
struct ResetAdBreakConditionsSystem {
    void Initialise(AdService& ads) {
        // With levels, the collect count is the filling of the player's bar, so a watched ad
        // restarts only the time and takes no progress away.
        const auto reset = [](int) { Variant().UseLevels ? ResetNextAdBreakDelay() : ResetAllAdBreakConditions(); };
        interstitials = ads.TotalInterstitialsChanged.Connect(reset);
        videos = ads.TotalRewardedVideosChanged.Connect(reset);
    }
    void TearDown() {
        interstitials.Stop();
        videos.Stop();
    }

    Connection interstitials, videos;
};

struct AdBreakProgressSystem : Reactive {
    AdBreakProgressSystem()
        : Reactive(Added<NextAdBreakRemainingCollectCount>(), [](GameEntity) {
              // The count is also reset outside of a map, where the progress is left as it is.
              if (IsPlayingMap()) RefreshAdBreakProgress();
          }) {}

    void Initialise(GameContext& game, AdService& ads) {
        // Created even if the bar isn't shown, since AdBreakLevelSystem works from this record
        // too.
        game.Replace(AdBreakProgress{0});
        if (!Variant().ShowProgress || !ads.IsAnyFormatEnabled()) return;
        const auto isShown = [&ads] {
            return !ads.AdsDisabled() && IsPlayingMap() && GetCurrentMode()->HasInterstitials;
        };
        bar = AddToSlot(
            {.Slot = UiSlot::HudTopCentre, .Template = "AdBreakProgressView", .Order = 100, .IsShown = isShown});
        // The slot's condition depends on whether ads are disabled, so the slots are refreshed
        // when that changes.
        disabling = ads.AdsDisabledChanged.Connect([](bool) { RefreshUiSlots(); });
    }
    void TearDown() {
        disabling.Stop();
        // Empty if Initialise returned before adding the bar.
        if (bar) RemoveFromSlot(bar);
    }

    GameEntity bar;
    Connection disabling;
};

// A full bar finishes its animation before the level rises and the break begins.
struct AdBreakLevelSystem : Reactive {
    AdBreakLevelSystem() : Reactive(Added<AdBreakProgress>(), [this](GameEntity) { CheckProgress(); }) {}

    void TearDown() { life.Reopen(); }

    void CheckProgress() {
        const AdBreakData& variant = Variant();
        const float progress = Game().Get<AdBreakProgress>().Value;
        if (!variant.UseLevels || progress < 1) return;
        // The count restarts at once but silently, so the bar stays full during its animation
        // instead of dropping to empty.
        ResetRemainingCollectCountSilent();
        // With the default durations this is 0.2 + 1 = 1.2 seconds. The progress is captured now,
        // because a find in the meantime may replace the record.
        Later(life, variant.ProgressBarDuration + variant.ProgressBarShineDuration, [progress] {
            Game().Replace(AdBreakLevel{Game().Get<AdBreakLevel>().Value + static_cast<int>(progress)});
            // Makes up for the silent reset above and lets the bar show the new count.
            RefreshAdBreakProgress();
            // The level rises even if the player has left the map by now; only the break is
            // dropped.
            if (IsPlayingMap()) ShowAdBreakWhileStoppingGame("level_up_" + LowerCase(ModeName()), false);
        });
    }

    Scope life{"ad break levels"};
};

struct AdBreakLevelUserDataSystem : Reactive {
    AdBreakLevelUserDataSystem()
        : Reactive(Added<AdBreakLevel>(), [](GameEntity holder) {
              // Without levels the record holds 0, and this check keeps it from overwriting the
              // saved level.
              if (Variant().UseLevels) SavedLevel.Set(holder.Get<AdBreakLevel>().Value);
          }) {}

    void Initialise(UserData& player) {
        // The saved level is read only once the player's data has loaded.
        player.WhenLoaded(life, [] { Game().Replace(AdBreakLevel{Variant().UseLevels ? SavedLevel.Get() : 0}); });
    }
    void TearDown() { life.Reopen(); }

    Scope life{"ad break level"};
};

// Clears the mark whenever a map starts to load, so it speaks only of the map in play.
struct InitializeFirstTutorialCompletedInCurrentSessionSystem : Reactive {
    InitializeFirstTutorialCompletedInCurrentSessionSystem()
        : Reactive(Added<MapLoadStarted>(), Always,
                   [](GameEntity) { Game().Set<FirstTutorialCompletedInCurrentSession>(false); }) {}
};

struct FirstTutorialCompletedInCurrentSessionSystem : Reactive {
    FirstTutorialCompletedInCurrentSessionSystem()
        : Reactive(Added<TutorialComplete>(), [](GameEntity event) {
              const TutorialData* intro = Config<TutorialConfig>().IntroTutorial.Get();
              // TutorialComplete is raised at the start of a tutorial as well as at its end, so
              // the mark is already set when the intro begins. Tutorials are compared by id, not
              // by address.
              if (intro && event.Get<TutorialComplete>().Tutorial->Id == intro->Id) {
                  Game().Set<FirstTutorialCompletedInCurrentSession>(true);
              }
          }) {}
};

}  // namespace

AdBreakFeature::AdBreakFeature() : Feature("AdBreakFeature") {
    // Comes first because AdBreakProgressSystem reads the variant in its own Initialise, and the
    // counting systems need the records created here.
    Add<InitializeAdBreakSystem>();
    Add<AdBreakOnCollectSystem>();
    Add<AdBreakUpdateExecuteSystem>();
    Add<ResetAdBreakConditionsSystem>();
    Add<AdBreakProgressSystem>();
    Add<AdBreakLevelSystem>();
    Add<AdBreakLevelUserDataSystem>();
    Add<InitializeFirstTutorialCompletedInCurrentSessionSystem>();
    Add<FirstTutorialCompletedInCurrentSessionSystem>();
}
