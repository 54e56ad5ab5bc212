#include "game/map/taps/wrong_taps.h"

#include <algorithm>
#include <utility>

#include "base/core/clock.h"
#include "engine/input/input.h"
#include "engine/input/pointers.h"
#include "game/map/input_records.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/model/modes/game_mode_data.h"
#include "ui/modals/modal_service.h"

// Only the first move of a drag changes anything. Leaving out the others keeps a panning frame free of allocations.
static bool Matters(GameEntity touch) {
    if (!touch) return false;
    if (touch.Has<InputDown>()) return true;
    return IsPlayingMap() && (touch.Has<InputUp>() || touch.Has<InputClick>() || !Game().Has<ValidTap>());
}

WrongTapSystem::WrongTapSystem()
    : Reactive(Added<InputDown>() | Added<InputMove>() | Added<InputClick>() | Added<InputUp>(), Matters,
               [this](GameEntity touch) { Take(touch); }) {}

void WrongTapSystem::Take(GameEntity touch) {
    GameContext& game = Game();
    if (const InputDown* down = touch.Find<InputDown>()) {
        Judge();  // judges the previous tap before replacing it
        const bool isExcused = IsSecondOfTwo(down->Position) && game.Has<ValidTap>() && excusesNext;
        game.Set<ValidTap>(isExcused);
        excusesNext = !isExcused;
    }
    const bool isDragged = !std::ranges::all_of(The<Input>().Touches(), &Touch::IsTap);
    if (isDragged || The<ModalService>().HasAnyModalUi() || The<Pointers>().IsAnyInputOverInterface()) {
        game.Set<ValidTap>(true);
        excusesNext = !isDragged;
    }
    const GameModeData* mode = GetCurrentMode();
    if (!mode || game.Has<LevelLoading>()) return;

    const bool endsWithUp = mode->CollectInputType == CollectInputType::OnPointerUp;
    const InputUp* up = touch.Find<InputUp>();
    const InputClick* click = touch.Find<InputClick>();
    if (endsWithUp ? !up : !click) return;
    waiting = endsWithUp ? up->Position : click->Position;
    JudgeSoon(life).Forget();
}

bool WrongTapSystem::IsSecondOfTwo(Vec3 down) {
    constexpr float MostSlips = 2;  // fingers come down less exactly than they rest
    const double now = The<Clock>().Time(), before = std::exchange(lastDownTime, now);
    const float way = Distance(std::exchange(lastDown, down).XY(), down.XY());
    return now - before < Input::DoubleClickSeconds && way < MostSlips * The<Input>().SlipDistance();
}

// Waits two frames, because other systems may still set ValidTap.
Task<> WrongTapSystem::JudgeSoon(Scope&) {
    co_await Frames(2);
    Judge();
}

void WrongTapSystem::Judge() {
    if (!waiting) return;
    GameContext& game = Game();
    if (!game.Has<ValidTap>()) game.Create(WrongTap{*waiting});
    waiting.reset();
}
