#include "engine/scene/living_thing.h"

#include <limits>
#include <numbers>

#include "engine/draw/picture.h"
#include "engine/scene/camera.h"
#include "engine/scene/sprite_view.h"

// Only these two motions set the alpha; for the others, different code may control it.
static bool Fades(MotionKind kind) { return kind == MotionKind::Rise || kind == MotionKind::Blink; }

void LivingThing::OnEnabled() {
    LivingThings& things = The<LivingThings>();
    index = things.all.size();
    things.all.push_back(this);
    things.reaches.emplace_back();
    things.isStale.push_back(true);
    things.hasStale = true;
}

void LivingThing::OnDisabled() {
    LivingThings& things = The<LivingThings>();
    const auto fillGap = [this](auto& list) {
        list[index] = list.back();
        list.pop_back();
    };
    things.all.back()->index = index;
    fillGap(things.all);
    fillGap(things.reaches);
    fillGap(things.isStale);
    things.hasStale = true;
    // Light and smoke that stood still would hide what lies behind them.
    SpriteView* const shown = Fades(motion.Kind) ? Owner().Get<SpriteView>() : nullptr;
    if (shown) shown->SetAlpha(0);
}

void LivingThing::OnMoved() {
    if (!IsOn()) return;
    LivingThings& things = The<LivingThings>();
    things.isStale[index] = true;
    things.hasStale = true;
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
    const Affine& moved = now.Moved;
    const float height = std::hypot(moved.C, moved.D);
    carrier->SetLocal({.Position = {moved.X, moved.Y, 0},
                       .Angles = {0, 0, std::atan2(-moved.C, moved.D) * 180 / std::numbers::pi_v<float>},
                       .Scale = {Ratio(moved.Area(), height), height, 1}});
}

void LivingThing::Move() {
    sprite->Bend(now.Moved);
    if (carrier) MoveCarrier();
    if (Fades(motion.Kind)) sprite->SetAlpha(now.Alpha);
    if (motion.Depths.size() == 2) {
        const int order = static_cast<int>(motion.Depths[now.IsInFront]);
        if (sprite->Shown().Order != order) sprite->Change().Order = order;
    }
}

void LivingThings::Step(double seconds) {
    const Rect before = std::exchange(view, The<Stage>().Seen());
    if (view == before) {
        if (hasStale || area != view) FindSeen(view);
    } else if (hasStale || !area.Contains(view.Min) || !area.Contains(view.Max)) {
        FindSeen(view.Grown(view.Height() / 100));
    }
    // In two passes, because the processor would wait for each posture to reach the memory before it can read it.
    for (LivingThing* thing : seen) thing->now = PostureOf(thing->motion, seconds);
    for (LivingThing* thing : seen) thing->Move();
}

void LivingThings::FindReaches() {
    constexpr float Far = std::numeric_limits<float>::max();
    constexpr Rect Everywhere{{-Far, -Far}, {Far, Far}};
    for (std::size_t i = 0; i < all.size(); ++i) {
        if (!std::exchange(isStale[i], false)) continue;
        LivingThing& thing = *all[i];
        if (!thing.sprite) thing.FindReach();
        reaches[i] = thing.carrier ? Everywhere : thing.Owner().World().Around(thing.reach);
    }
}

void LivingThings::FindSeen(const Rect& newArea) {
    if (std::exchange(hasStale, false)) FindReaches();
    area = newArea;
    // Without branches, which would be mispredicted.
    seen.resize(all.size());
    std::size_t count = 0;
    for (std::size_t i = 0; i < all.size(); ++i) {
        seen[count] = all[i];
        count += area.Overlaps(reaches[i]);
    }
    seen.resize(count);
}
