/*
 * Judges each tap over several touch events. Matters lets a press through and, on a map in play,
 * the events that can still change or end the tap; Take updates the verdict and creates a WrongTap
 * if it is still Wrong at the closing event. The verdict and the last press outlive the tap,
 * because the next press is judged against both.
 */
#include "game/map/taps/wrong_taps.h"

#include <algorithm>

#include "base/core/clock.h"
#include "engine/input/input.h"
#include "engine/input/pointers.h"
#include "game/map/input_records.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/model/modes/game_mode_data.h"
#include "ui/modals/modal_service.h"

WrongTapSystem::WrongTapSystem()
    : Reactive(
          Added<InputDown>() | Added<InputMove>() | Added<InputClick>() | Added<InputUp>(),
          [this](GameEntity touch) { return Matters(touch); }, [this](GameEntity touch) { Take(touch); }) {}

// Only the first move of a drag changes anything. Leaving out the others keeps a panning frame free of allocations.
bool WrongTapSystem::Matters(GameEntity touch) const {
    if (!touch) return false;
    if (touch.Has<InputDown>()) return true;
    // A press has passed above even when no map is in play, so the verdict and the last press stay
    // current.
    return IsPlayingMap() && (touch.Has<InputUp>() || touch.Has<InputClick>() || verdict == Verdict::Wrong);
}

void WrongTapSystem::Take(GameEntity touch) {
    if (const InputDown* down = touch.Find<InputDown>()) {
        const Press press{down->Position.XY(), The<Clock>().Time()};
        // This reads the verdict of the previous tap before replacing it. After Valid, a quick
        // second press is Excused, but a third one starts as Wrong again.
        verdict = verdict == Verdict::Valid && IsDoubleClick(last, press) ? Verdict::Excused : Verdict::Wrong;
        last = press;
    }
    // With no touches left this holds for the empty list, so the verdict stands.
    if (!std::ranges::all_of(The<Input>().Touches(), &Touch::IsTap)) {
        verdict = Verdict::Excused;
    } else if (The<ModalService>().HasAnyModalUi() || The<Pointers>().IsAnyInputOverInterface()) {
        verdict = Verdict::Valid;
    } else if (verdict == Verdict::Wrong && Game().Has<ValidTap>()) {
        verdict = Verdict::Valid;
    }

    const GameModeData* mode = GetCurrentMode();
    if (verdict != Verdict::Wrong || !mode || Game().Has<LevelLoading>()) return;
    // The report waits for the same event on which the mode collects.
    const bool endsWithUp = mode->CollectInputType == CollectInputType::OnPointerUp;
    const InputUp* up = touch.Find<InputUp>();
    const InputClick* click = touch.Find<InputClick>();
    if (endsWithUp && up) Game().Create(WrongTap{up->Position});
    if (!endsWithUp && click) Game().Create(WrongTap{click->Position});
}

bool WrongTapSystem::IsDoubleClick(const Press& first, const Press& second) {
    constexpr float MostSlips = 2;  // fingers come down less exactly than they rest
    return second.Time - first.Time < Input::DoubleClickSeconds &&
           Distance(first.At, second.At) < MostSlips * The<Input>().SlipDistance();
}
