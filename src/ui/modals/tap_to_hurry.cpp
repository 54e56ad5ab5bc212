/*
 * Raises the game clock to eight times its speed at the first tap after construction; the
 * destructor returns it to 1, tapped or not.
 */
#include "ui/modals/tap_to_hurry.h"

#include "base/core/clock.h"
#include "base/core/the.h"
#include "base/tasks/task.h"
#include "engine/input/input.h"

static Task<> HurryAfterTap(Scope&) {
    constexpr float Speed = 8;
    co_await Until([] { return The<Input>().PointerWentDown(); });
    The<Clock>().SetScale(Speed);
}

TapToHurry::TapToHurry() { HurryAfterTap(waiting).Forget(); }
TapToHurry::~TapToHurry() { The<Clock>().SetScale(1); }
