#include "engine/scene/living_thing.h"

#include <numbers>

#include "engine/draw/picture.h"
#include "engine/scene/camera.h"
#include "engine/scene/sprite_view.h"

void LivingThing::OnEnabled() {
    LivingThings& things = The<LivingThings>();
    index = things.all.size();
    things.all.push_back({.Thing = this});
    things.isSeenStale = true;
}

void LivingThing::OnDisabled() {
    LivingThings& things = The<LivingThings>();
    things.all[index] = things.all.back();
    things.all[index].Thing->index = index;
    things.all.pop_back();
    things.isSeenStale = true;
}

void LivingThing::OnMoved() {
    if (!IsOn()) return;
    LivingThings& things = The<LivingThings>();
    things.all[index].IsStale = true;
    things.isSeenStale = true;
}

void LivingThing::FindReach() {
    sprite = Owner().Get<SpriteView>();
    const Picture& picture = *sprite->Shown().Picture;
    reach = ReachOf(motion, {-picture.Pivot / 100, (picture.Size - picture.Pivot) / 100});
}

Object& LivingThing::Carrier() {
    if (!carrier) {
        carrier = Owner().NewChild("Carrier").Ref();
        MoveCarrier();
        OnMoved();  // it moves from now on, seen or not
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

void LivingThing::Move(double seconds) {
    const Posture now = PostureOf(motion, seconds);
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

void LivingThings::Step(double seconds) {
    if (isSeenStale || HaveCamerasMoved()) FindSeen();
    for (LivingThing* thing : seen) thing->Move(seconds);
}

bool LivingThings::HaveCamerasMoved() const {
    return !std::ranges::equal(views, The<Stage>().Cameras(), {}, {}, &Camera::Seen);
}

void LivingThings::FindSeen() {
    isSeenStale = false;
    views.clear();
    for (const Camera* camera : The<Stage>().Cameras()) views.push_back(camera->Seen());
    seen.clear();
    seen.reserve(all.size());
    for (Entry& entry : all) {
        if (std::exchange(entry.IsStale, false)) {
            LivingThing& thing = *entry.Thing;
            if (!thing.sprite) thing.FindReach();
            entry.Reach = thing.Owner().World().Around(thing.reach);
            entry.Carries = bool(thing.carrier);
        }
        const auto sees = [&](const Rect& view) { return view.Overlaps(entry.Reach); };
        if (entry.Carries || std::ranges::any_of(views, sees)) seen.push_back(entry.Thing);
    }
}
