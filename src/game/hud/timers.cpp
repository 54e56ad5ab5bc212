/*
 * Turns time spans into text and runs two timer views. One counts whole seconds down in a task and
 * raises events at the start, after each step and at the end. The other keeps no time of its own:
 * it redraws when a LevelTimer or map data is added to its entity.
 */
#include "game/hud/timers.h"

#include "base/text.h"
#include "game/content/game_mode_data.h"
#include "game/content/world_data.h"
#include "game/map/level_timer_records.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "ui/sound/sounds.h"

namespace {

struct Parts {
    std::int64_t Days, Hours, Minutes, Seconds;

    explicit Parts(TimeSpan span) {
        const std::int64_t seconds = std::chrono::duration_cast<std::chrono::seconds>(span).count();
        // Each part is what the larger ones leave over: 93784 seconds become 1 day, 2 hours, 3
        // minutes and 4 seconds.
        Days = seconds / 86400, Hours = seconds / 3600 % 24, Minutes = seconds / 60 % 60, Seconds = seconds % 60;
    }
};

}  // namespace

// A unit that is left out passes its value down: with days hidden, 1 day and 2 hours carry 24 and
// read as 26 hours. What remains after the last written unit is dropped.
std::string Written(TimeSpan span, const CountdownFormat& format) {
    struct Step {
        const CountdownFormat::Unit& Unit;
        std::int64_t Own;
        int ToNext;
    };
    const Parts parts(span);
    const Step steps[] = {{format.Days, parts.Days, 24},
                          {format.Hours, parts.Hours, 60},
                          {format.Minutes, parts.Minutes, 60},
                          {format.Seconds, parts.Seconds, 0}};
    const int most = format.MaxTimeUnitsDisplayed > 0 ? format.MaxTimeUnitsDisplayed : 4;
    std::string text;
    int written = 0;
    std::int64_t carried = 0;
    bool isZero = true;  // up to here
    for (const Step& step : steps) {
        const std::int64_t value = step.Own + carried;
        // A zero is colored only while all larger units are zero too, so 0 minutes after 1 hour
        // stay plain.
        isZero = isZero && value == 0;
        const DigitDisplayType shown = step.Unit.Shown;
        const bool isWanted =
            shown == DigitDisplayType::ShowAlways || (shown == DigitDisplayType::ShowIfAboveZero && step.Own > 0);
        if (!isWanted || written == most) {
            carried = value * step.ToNext;
            continue;
        }
        const std::string unit = FormatText(step.Unit.Format, {value});
        const bool isColored = isZero && format.ColorZeroDigits;
        text += isColored ? fmt::format("<color={}>{}</color>", ToText(format.ZeroDigitsColor), unit) : unit;
        carried = 0;
        ++written;
    }
    text.erase(0, text.find_first_not_of(' '));
    return format.Format.empty() ? text : FormatText(format.Format, {text});
}

std::string RemainingTime(TimeSpan left) {
    if (left <= TimeSpan::zero()) return "0s";
    const Parts parts(left);
    if (parts.Days > 0) return fmt::format("{}d : {}h", parts.Days, parts.Hours);
    if (parts.Hours > 0) return fmt::format("{}h : {}m", parts.Hours, parts.Minutes);
    if (parts.Minutes > 0) return fmt::format("{}m : {}s", parts.Minutes, parts.Seconds);
    return fmt::format("{}s", parts.Seconds);
}

void CountdownTimerView::StartCountdown(int seconds, float secondsForEach) {
    if (!Root().IsSeen()) return;
    // Reopening the scope ends a count that still runs, so two never change the text at once.
    counting.Reopen(Life);
    Count(counting, seconds, secondsForEach).Forget();
}

Task<> CountdownTimerView::Count(Scope&, int seconds, float secondsForEach) {
    CountdownStarted.Raise();
    // From 3, this shows 3, 2 and 1 for one period each; with WaitExtraLastSecond, 0 gets a period
    // too.
    for (const int last = WaitExtraLastSecond ? 0 : 1; seconds >= last;) {
        current = seconds;
        Setup(std::chrono::seconds(seconds));
        co_await Seconds(secondsForEach, ::Time::Real);
        current = --seconds;
        CountdownSecondsChanged.Raise(seconds);
    }
    CountdownComplete.Raise();
}

void LevelTimerView::OnLinked() {
    Heard.On<Added<LevelTimer>>(LinkedEntity(), [this] { Update(); });
    Heard.On<Added<MapDataRecord>>(LinkedEntity(), [this] { Update(); });
    Update();
}

void LevelTimerView::Update() {
    constexpr int LastSeconds = 10;
    const GameContext& game = The<GameContext>();
    const LevelTimer* timer = game.Find<LevelTimer>();
    const MapData* map = CurrentMap();
    // The two records may come in either order, so nothing is drawn until both are there. After
    // completion the last text stays.
    if (!timer || !map || game.Has<MapComplete>()) return;
    const int seconds = static_cast<int>(std::nearbyint(timer->Value));
    Time = fmt::format("{:02}:{:02}", seconds / 60, seconds % 60);
    IsLate = ModeOf(*map).TimerType == TimerType::Countdown && seconds <= LastSeconds;
    // Ticks on each update within the last seconds, but not at 0.
    if (IsLate && seconds > 0) CreateAppAudio("countdown-tick");
}
