/*
 * Turns times into bound text and flags for three clocks. The level clock does not count: it
 * redraws when a LevelTimer or a map record is added. The two others count in coroutines, whose
 * scope is reopened on each start so that a new count replaces the one before.
 */
#include "game/level/hud/timers.h"

#include "app/config/config.h"
#include "game/level/hud/timer_style.h"
#include "game/map/device_time/device_time.h"
#include "game/map/level_timer_records.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/progression/game_mode_rules.h"
#include "game/model/worlds/world_data.h"
#include "ui/sound/sounds.h"

void CountdownTimerView::StartCountdown(int seconds, float secondsForEach) {
    if (!Root().IsSeen()) return;
    counting.Reopen(Life);
    Count(counting, seconds, secondsForEach).Forget();
}

Task<> CountdownTimerView::Count(Scope&, int seconds, float secondsForEach) {
    CountdownStarted.Raise();
    // From 3, the extra second gives 3, 2, 1, 0 and four waits; without it the count completes
    // after 1.
    for (const int last = WaitExtraLastSecond ? 0 : 1; seconds >= last;) {
        current = seconds;
        Setup(std::chrono::seconds(seconds));
        co_await Seconds(secondsForEach, ::Time::Real);
        // Lowered before the signal, so listeners already read the new number, while the text
        // follows in the next round. With the extra second the last signal carries -1.
        current = --seconds;
        CountdownSecondsChanged.Raise(seconds);
    }
    CountdownComplete.Raise();
}

void LevelTimerView::OnLinked() {
    Listeners.On<Added<LevelTimer>>(LinkedEntity(), [this] { Update(false); });
    Listeners.On<Added<MapDataRecord>>(LinkedEntity(), [this] { Update(true); });
    // The timer and the map may have been set before this view was linked.
    Update(true);
}

void LevelTimerView::Update(bool isInitial) {
    const GameContext& game = Game();
    const LevelTimer* timer = game.Find<LevelTimer>();
    // Once the map is complete, the clock keeps the last text it showed.
    if (timer && CurrentMap() && !game.Has<MapComplete>()) UpdateCountdown(timer->Value, isInitial);
}

void LevelTimerView::SetFillImage(float timePerc) {
    Left = timePerc;
    fill.SetTint(ProgressColor(Config<TimerStyleData>(), timePerc));
}

void LevelTimerView::UpdateCountdown(float timerSeconds, bool isInitial) {
    constexpr int LastSeconds = 10;
    // Rounds to the nearest second and halves to the even one: 35.5 becomes 36, 34.5 becomes 34.
    const std::int64_t seconds = std::llrint(timerSeconds);
    // Minutes run on past an hour: 3725 seconds read "62:05".
    Time = fmt::format("{:02}:{:02}", seconds / 60, seconds % 60);

    const GameModeData* mode = GetCurrentMode();
    if (!mode) return;
    const float total = TotalTimerSeconds(*mode, CurrentMapOptions());
    HasEnd = total > 0;
    SetFillImage(total > 0 ? timerSeconds / total : 0);
    IsLate = mode->TimerType == TimerType::Countdown && seconds <= LastSeconds;
    // Silent at 0, and for the value found on setup, which is no passing second.
    if (IsLate && seconds > 0 && !isInitial) CreateAppAudio("countdown-tick");
}

void RemainingEventTimeUiView::Setup(DateTime end) {
    counting.Reopen(Life);
    Count(counting, end).Forget();
}

Task<> RemainingEventTimeUiView::Count(Scope&, DateTime end) {
    for (;;) {
        // Measured from the end each time, so late wake-ups do not add up.
        const TimeSpan left = TimeUntil(end);
        Time = DurationText(left, DurationFormat::Event);
        if (left <= TimeSpan{}) co_return;
        co_await Seconds(1, ::Time::Real);
    }
}
