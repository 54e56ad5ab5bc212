/*
 * Follows one gesture at a time, from the first finger that goes down until a finger is lifted or
 * the followed one is cancelled. InputCurrentFingerId marks the gesture as open, while start, last
 * and startTime carry its measurements from Begin through Move to End.
 */
#include "game/map/taps/input_system.h"

#include "app/config/config.h"
#include "base/core/clock.h"
#include "engine/input/input.h"
#include "game/map/input_records.h"
#include "game/map/taps/taps_config.h"

void InputSystem::Initialise(Input& input) {
    input.ClickCancelDistance = Config<TapsConfig>().InputClickCancelDistance;
}

void InputSystem::Execute(GameContext& game, const Input& input, const Clock& clock) {
    for (const Touch& touch : input.Touches()) {
        const Vec3 at(touch.Position);
        // Looked up again for each touch, since an earlier touch in the same frame may have added
        // or removed the record.
        const InputCurrentFingerId* finger = game.Find<InputCurrentFingerId>();
        switch (touch.Phase) {
            case TouchPhase::Began:
                if (finger) break;
                game.Add(InputCurrentFingerId{touch.Id});
                Begin(game, at, clock.Time());
                break;
            case TouchPhase::Moved:
                if (finger && finger->Value == touch.Id) Move(game, at);
                break;
            case TouchPhase::Stationary:
                break;
            case TouchPhase::Ended:
                if (!finger) break;
                End(game, at, clock.Time());
                game.Remove<InputCurrentFingerId>();
                break;
            case TouchPhase::Cancelled:
                if (finger && finger->Value == touch.Id) game.Remove<InputCurrentFingerId>();
                break;
        }
    }
}

void InputSystem::Begin(GameContext& game, Vec3 at, double now) {
    game.Create(InputDown{at});
    start = last = at;
    startTime = now;
}

void InputSystem::Move(GameContext& game, Vec3 at) {
    // The delta is measured from the last reported position, not from the start.
    game.Create(InputMove{at, at - last});
    last = at;
}

void InputSystem::End(GameContext& game, Vec3 at, double now) {
    game.Create(InputUp{at, at - last});
    const TapsConfig& config = Config<TapsConfig>();
    const auto held = static_cast<float>(now - startTime);
    const float distance = Distance(start.XY(), at.XY());
    // A click allows no movement at all. A short drag below the swipe distance therefore gives
    // neither click nor swipe, only the InputUp.
    if (held <= config.InputMaxClickDuration && distance == 0) {
        game.Create(InputClick{at});
    } else if (held <= config.InputMaxSwipeDuration && distance > config.InputMinSwipeDistance) {
        game.Create(InputSwipe{start, at, held});
    }
}
