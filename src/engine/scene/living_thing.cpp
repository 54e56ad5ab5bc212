#include "engine/scene/living_thing.h"

#include <numbers>
#include "base/core/clock.h"
#include "engine/draw/picture.h"
#include "engine/scene/camera.h"
#include "engine/scene/sprite_view.h"

void LivingThing::OnStart() {
    sprite = Owner().Get<SpriteView>();
    const Picture& picture = *sprite->Shown().Picture;
    reach = ReachOf(motion, {-picture.Pivot / 100, (picture.Size - picture.Pivot) / 100});
}

bool LivingThing::IsSeen() {
    if (isReachStale) {
        reachInWorld = Owner().World().Around(reach);
        isReachStale = false;
    }
    return std::ranges::any_of(The<Stage>().Cameras(),
                               [this](const Camera* camera) { return reachInWorld.Overlaps(camera->Seen()); });
}

Object& LivingThing::Carrier() {
    if (!carrier) {
        carrier = Owner().NewChild("Carrier").Ref();
        MoveCarrier();
    }
    return *carrier.Get();
}

// An object cannot be sheared, so it leans as far as the sprite's vertical axis does.
void LivingThing::MoveCarrier() {
    const float height = std::hypot(moved.C, moved.D);
    carrier->SetLocal({.Position = {moved.X, moved.Y, 0},
                       .Angles = {0, 0, std::atan2(-moved.C, moved.D) * 180 / std::numbers::pi_v<float>},
                       .Scale = {Ratio(moved.Area(), height), height, 1}});
}

void LivingThing::OnFrame() {
    if (!carrier && !IsSeen()) return;
    const Posture now = PostureOf(motion, The<Clock>().Time());
    moved = now.Moved;
    sprite->Bend(moved);
    if (carrier) MoveCarrier();
    // Only these two motions set the alpha; for the others, different code may control it.
    const bool fades = motion.Kind == MotionKind::Rise || motion.Kind == MotionKind::Blink;
    if (fades && sprite->Shown().Tint.A != now.Seen) sprite->Change().Tint.A = now.Seen;
    if (motion.Depths.size() == 2) {
        const int order = static_cast<int>(motion.Depths[now.Near]);
        if (sprite->Shown().Order != order) sprite->Change().Order = order;
    }
}
