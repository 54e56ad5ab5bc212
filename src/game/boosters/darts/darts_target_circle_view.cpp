#include "game/boosters/darts/darts_target_circle_view.h"

#include "app/config/config.h"
#include "engine/scene/sprite_view.h"
#include "engine/tween/tween.h"
#include "game/model/config/darts_config.h"
#include "ui/sound/sounds.h"

namespace {

// The phases of the animation, as fractions of its length.
constexpr double CircleCloses = 0.35, DartStarts = 0.5, DartHits = 0.72;

constexpr double SoundLead = 0.15;  // the dart's sound has its impact this many seconds after its start

}  // namespace

double SecondsUntilDartCollects() {
    const DartsConfig& config = Config<DartsConfig>();
    const float speed = config.DartsTargetAnimSpeedMultiplier;
    return config.DartsTargetAnimDuration / (speed > 0 ? speed : 1);
}

// The template places the circle and the dart as they are at the start.
void DartsTargetCircleView::OnStart() {
    const double all = SecondsUntilDartCollects(), hit = DartHits * all, flight = hit - DartStarts * all;
    Object& circle = *Owner().Find("Circle");
    Object& dart = *Owner().Find("Dart");
    Tweens& tweens = The<Tweens>();
    tweens.Sequence(Life)
        .Insert(0, tweens.To<ObjectScale>(circle, {1, 1, 1}, CircleCloses * all).Curve(ease::OutBack))
        .Insert(0, tweens.To<ObjectAngle>(circle, 0, CircleCloses * all))
        .Insert(hit - flight, tweens.To<SpriteAlpha>(*dart.Get<SpriteView>(), 1, flight / 4))
        .Insert(hit - flight, tweens.To<ObjectLocalPlace>(dart, {}, flight).Curve(ease::InSine))
        .Insert(hit - flight, tweens.To<ObjectScale>(dart, {1, 1, 1}, flight).Curve(ease::InSine))
        .CallAt(std::max(hit - SoundLead, 0.0), [] { CreateGameAudio("dart"); })
        .Insert(hit, tweens.Punch<ObjectAngle>(dart, 12, all - hit))
        .Insert(hit, tweens.Punch<ObjectScale>(circle, {-0.2f, -0.2f, 0}, all - hit, 4));
}
