#include "engine/scene/living_thing.h"

#include "base/clock.h"
#include "engine/scene/sprite_view.h"

void LivingThing::OnFrame() {
    if (!sprite) sprite = Owner().Get<SpriteView>();
    const Posture now = PostureOf(motion, The<Clock>().Time());
    sprite->Bend(now.Moved);
    // Only these two come and go; others may be faded by somebody else.
    const bool fades = motion.Kind == MotionKind::Rise || motion.Kind == MotionKind::Blink;
    if (fades && sprite->Shown().Tint.A != now.Seen) sprite->Change().Tint.A = now.Seen;
    if (motion.Depths.size() == 2) {
        const int order = static_cast<int>(motion.Depths[now.Near]);
        if (sprite->Shown().Order != order) sprite->Change().Order = order;
    }
}
