#include "engine/scene/living_thing.h"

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

void LivingThing::OnFrame() {
    if (!IsSeen()) return;
    const Posture now = PostureOf(motion, The<Clock>().Time());
    sprite->Bend(now.Moved);
    // Only these two motions set the alpha; for the others, different code may control it.
    const bool fades = motion.Kind == MotionKind::Rise || motion.Kind == MotionKind::Blink;
    if (fades && sprite->Shown().Tint.A != now.Seen) sprite->Change().Tint.A = now.Seen;
    if (motion.Depths.size() == 2) {
        const int order = static_cast<int>(motion.Depths[now.Near]);
        if (sprite->Shown().Order != order) sprite->Change().Order = order;
    }
}
