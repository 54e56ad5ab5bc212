/*
 * Plays what follows when a pickup is found: it is lifted out of the map above the interface,
 * brought to a fixed size on the screen, and destroyed after a delay or after a flight to its
 * counter. ShowFound starts the steps together, and they run side by side on their own delays
 * instead of calling one another. They share one countdown to destruction, which the landing
 * replaces with a shorter one.
 */
#include "game/boosters/pickups/collectable_consumable_view.h"

#include <cmath>

#include "base/math/random.h"
#include "engine/canvas/canvas.h"
#include "engine/scene/animator.h"
#include "engine/scene/camera.h"
#include "engine/scene/particle_view.h"
#include "game/economy/flights/fly_to_target.h"
#include "game/economy/flights/flying_records.h"
#include "game/map/camera/camera_service.h"
#include "game/map/placement_records.h"
#include "ui/game_ui/game_ui_view.h"
#include "ui/views/views.h"

namespace {

// The zoom at which a collected pickup has its authored size. At any other it is as large on the screen.
constexpr float NaturalZoom = 5.6f;
constexpr Vec2 FarthestInViewport{0.7f, 0.8f};  // clear of the buttons at the top and the right
constexpr float RoomForButtons = 324;           // at the right of a wider screen, in units of the interface
constexpr double GrowSeconds = 0.25, StaysAfterLanding = 0.05;

// A name that ease::Find does not know falls back to InQuad, so a wrong name in a template changes
// the curve but does not stop the animation.
ease::Function EaseOf(const std::string& name) {
    const ease::Function known = ease::Find(name);
    return known ? known : ease::InQuad;
}

}  // namespace

void CollectableConsumableView::OnLinked() {
    CollectableView::OnLinked();
    ShowBackground(false);
}

void CollectableConsumableView::ShowBackground(bool isShown) {
    if (Object* background = Owner().Find("Background")) background->SetActive(isShown);
}

void CollectableConsumableView::ShowFound() {
    CollectableView::ShowFound();
    ShowBackground(true);
    RiseAboveInterface();
    SetVisible(true);
    if (Object* confetti = Owner().Find("ConfettiFx")) confetti->Get<ParticleView>()->Particles.Play();
    if (settings.ShowRotateAnim) TurnUpright();
    The<Tweens>().After(WhileLinked, settings.AnimDelay, [this] { PlayCollectAnim(); }).On(Time::Real);
    // This countdown also runs for a pickup that flies, until the landing replaces it. The delay
    // must therefore outlast FlyDelay plus FlyDuration, 3 seconds with their defaults, or the
    // pickup is gone before it arrives.
    DestroyAfter(settings.DestroyAfterDelay);
    if (settings.FlyToUi) FlyToCounter();
}

// It leaves its spot behind, with the spot's parent, mask, transparency and size.
void CollectableConsumableView::RiseAboveInterface() {
    const GameEntity pickup = LinkedEntity();
    const auto stayBelowPopups = [this, pickup] {
        pickup.Replace(SortingLayerRecord{LayerOverGameUi()});
        if (Object* confetti = Owner().Find("ConfettiFx"))
            confetti->Get<ParticleView>()->SetLayer(LayerOverGameUi(), -1);
    };
    // LayerOverGameUi is asked again whenever GameUiBlockers is added, so a pickup that is already
    // up moves to the layer that is right by then.
    Listeners.On<Added<GameUiBlockers>>(Game(), stayBelowPopups);
    stayBelowPopups();
    pickup.Replace(SortingOrder{0});
    pickup.Replace(SpriteMaskInteraction{Masking::None});
    pickup.Replace(Alpha{1});
    Owner().SetParent(nullptr);
    // At a zoom of 2.8 the scale becomes 0.5, at 11.2 it becomes 2. The parent is dropped first,
    // so no scale of the spot is multiplied into it.
    const float scale = CurrentZoom() / NaturalZoom;
    The<Tweens>().To<ObjectScale>({WhileLinked, Owner()}, {scale, scale, 1}, GrowSeconds).On(Time::Real);

    if (settings.SkipViewportRepositioning) return;
    const Vec2 seenAt = MapCamera().WorldToViewport(Owner().WorldPosition().XY());
    // On a canvas 1620 units wide this gives 1 - 324 / 1620 = 0.8, which beats 0.7. At 1080 units
    // or fewer the 0.7 holds.
    const float besideButtons = 1 - RoomForButtons / The<Views>().On(CanvasType::Game).Size().X;
    const Vec2 farthest{std::max(FarthestInViewport.X, besideButtons), FarthestInViewport.Y};
    // The limit applies at the right and the top. With a farthest X of 0.8, a pickup seen at (0.9,
    // 0.5) moves to (0.8, 0.5), and one near the left or bottom edge stays.
    const Vec2 inside{std::min(seenAt.X, farthest.X), std::min(seenAt.Y, farthest.Y)};
    if (inside != seenAt) Owner().SetWorldPosition(MapCamera().ViewportToWorld(inside));
}

void CollectableConsumableView::TurnUpright() {
    // An angle of 270 has the remainder -90, so the turn covers 90 degrees and takes a quarter of
    // FullCircleRotateSeconds.
    const float degrees = std::abs(std::remainder(Owner().LocalAngle(), 360.0f));  // the shorter way
    The<Tweens>()
        .To<ObjectAngle>({WhileLinked, Owner()}, 0, settings.FullCircleRotateSeconds * degrees / 360)
        .Curve(EaseOf(settings.RotationEase));
}

void CollectableConsumableView::PlayCollectAnim() {
    if (Animator* animator = Owner().Get<Animator>()) animator->Trigger("Collect");
}

void CollectableConsumableView::FlyToCounter() {
    RandomService& random = The<RandomServices>().Game;
    // The size of the bend is random, and a coin toss below picks its side, so pickups do not all
    // fly along the same curve.
    const float bulge = random.Float(0.2f, 0.4f);
    const auto start = [this] {
        ShowBackground(false);
        if (Animator* animator = Owner().Get<Animator>()) animator->SetEnabled(false);
    };
    // The flag is set while the entity still has 0.05 seconds to live, which leaves others time to
    // react to the landing.
    const auto land = [this] {
        LinkedEntity().Set<FlyingAnimationComplete>(true);
        DestroyAfter(StaysAfterLanding);
    };
    FlyTransformToUiElementId(WhileLinked, Owner(), settings.FlyTargetUiElementId,
                              {.Delay = settings.FlyDelay,
                               .MoveDuration = settings.FlyDuration,
                               .MoveEase = EaseOf(settings.FlyEase),
                               .FinalScale = {settings.FlyEndScale, settings.FlyEndScale},
                               .BezierPercOnLine = -0.2f,
                               .BezierMultiplier = {random.Bool(0.5f) ? -bulge : bulge, 0},
                               .OnStart = start,
                               .OnComplete = land});
}

// Killing the earlier countdown keeps one pending at most; otherwise the first would still fire at
// its old time.
void CollectableConsumableView::DestroyAfter(double seconds) {
    destruction.Kill();
    destruction =
        The<Tweens>().After(WhileLinked, seconds, [this] { LinkedEntity().Set<Destroyed>(true); }).On(Time::Real);
}
