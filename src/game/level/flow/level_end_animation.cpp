/*
 * Plays the victory animation in timed steps and then releases whoever waits for the entity's
 * TaskCompletionSource. OnLinked starts Play, which reads its times from the attributes of the
 * view's template and waits in real time. Leaving the map closes the view early.
 */
#include "game/level/flow/level_end_animation.h"

#include "app/device/taptic_feedback.h"
#include "base/text/text.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/interface.h"
#include "game/economy/flights/fly_to_target.h"
#include "game/level/flow/confetti.h"
#include "game/level/hud/bottom_panel.h"
#include "game/map/map_exit.h"
#include "ui/sound/sounds.h"
#include "ui/views/view_records.h"

void LevelEndAnimation::Describe(Names& names) { names("Fanfare", &LevelEndAnimation::Fanfare); }

void LevelEndAnimation::OnLinked() {
    OnMapExit(Listeners, [this] { Close(); });
    CentreOnMap(Listeners, Root());
    Play(WhileLinked).Forget();
}

void LevelEndAnimation::Fanfare() {
    CreateGameAudio("stage-won");
    TapticFeedback(ImpactFeedback::Medium);
    BurstConfetti(OwnCanvas().ToScreen(Root().Centre()));
}

float LevelEndAnimation::Duration(std::string_view name) const {
    float seconds = 0;
    FromText(The<Interface>().Attribute(LinkedEntity().Get<Asset>().Value, name), seconds);
    return seconds;
}

Task<> LevelEndAnimation::Play(Scope& whileLinked) {
    // The view is transparent during the delay, so its first pose doesn't show before the
    // animation starts.
    if (const float delay = Duration("AnimDelay"); delay > 0) {
        Root().SetAlpha(0);
        co_await Seconds(delay, Time::Real);
        Root().SetAlpha(1);
    }
    PlayAnimation();
    co_await Seconds(Duration("MoveDelay"), Time::Real);
    // Without a crown the flight and its wait are skipped. With MoveDelay 1, MoveDuration 0.6 and
    // EndFxDuration 0.4, the result comes after 2 seconds with a crown and after 1 without.
    if (const Widget crown = Find("Crown")) {
        FlyTransformToUiElementId(whileLinked, crown, "Crown_slot",
                                  {.MoveDuration = Duration("MoveDuration"),
                                   .FinalScale = {0.5f, 0.5f},
                                   .BezierMultiplier = {0.25f, 0.5f},
                                   .OnComplete = [this] { PlayAnimation("EndFx"); }});
        co_await Seconds(Duration("MoveDuration") + Duration("EndFxDuration"), Time::Real);
    }
    // The waiting side goes on from here, one second before this view closes.
    LinkedEntity().Get<TaskCompletionSource>().Value->Give(true);
    co_await Seconds(1, Time::Real);  // fades away while the popup comes
    Close();
}
