/*
 * Hands each frame's touches and wheel to the interface or to listeners in the world. Begin
 * decides who gets a touch and records it as a press; Move and End look up that press, so a touch
 * stays with its first receiver. Events in the world climb from the object that was hit to its
 * ancestors. Deliver reads the current snapshot of Input, so that must be taken first.
 */
#include "engine/input/pointers.h"

#include <algorithm>
#include <utility>

#include "base/core/log.h"
#include "engine/scene/camera.h"
#include "engine/scene/collider.h"
#include "engine/scene/stage.h"

static Logger logger{"Pointers"};

namespace {

// A component that is being destroyed gets no more events.
bool Hears(const Component& component) { return component.IsOn() && !component.IsEnding(); }

// Offers an event to this object and then to its ancestors, until one consumes it.
template <class Call>
Object* Bubble(Object* from, Call&& call) {
    for (ObjectRef at = from; at;) {
        // The parent is fetched before any listener runs, since a listener may destroy or move its
        // object. For the same reason the loop below tests `at` and the number of components anew
        // each time.
        const ObjectRef above = at->Parent();
        for (std::size_t i = 0; at && i < at->Components().size(); ++i) {
            Component& component = *at->Components()[i];
            PointerListener* listener = Hears(component) ? dynamic_cast<PointerListener*>(&component) : nullptr;
            if (!listener) continue;
            try {
                if (call(*listener)) return at.Get();
            } catch (const std::exception& error) {
                // A listener that throws has not consumed the event, so the next one is asked.
                logger.Error("{}: pointer event: {}", component.Path(), error.what());
            }
        }
        at = above;
    }
    return nullptr;
}

template <class Call>
void Tell(ObjectRef object, Call&& call) {
    // Consume the event here, so that it does not bubble further.
    Bubble(object.Get(), [&](PointerListener& to) {
        call(to);
        return true;
    });
}

// A collider without a listener on its object or an ancestor does not block: HitAt goes on to the
// next one.
bool IsHeard(const Collider& collider) {
    for (const Object* object = &collider.Owner(); object; object = object->Parent()) {
        for (const auto& component : object->Components()) {
            if (Hears(*component) && dynamic_cast<const PointerListener*>(component.get())) return true;
        }
    }
    return false;
}

}  // namespace

Pointers::Hit Pointers::HitAt(Vec2 screen) const {
    const std::span<Camera* const> cameras = stage.Cameras();
    // The cameras are asked from last to first, so a hit through a later camera wins.
    for (auto camera = cameras.rbegin(); camera != cameras.rend(); ++camera) {
        const Vec2 world = (*camera)->ToWorld(screen);
        for (const Collider* collider : stage.CollidersAt(world, (*camera)->ObjectLayers)) {
            if (IsHeard(*collider)) return {&collider->Owner(), world};
        }
    }
    // Without a hit there is still a place in the world, so a drag can go on over empty ground.
    return {.World = cameras.empty() ? Vec2{} : cameras.back()->ToWorld(screen)};
}

Object* Pointers::Under(Vec2 screen) const { return HitAt(screen).Target; }

bool Pointers::IsOverInterface(Vec2 screen) const {
    if (!surface) return false;
    // Answers are kept by exact position until the next Deliver, which spares the surface repeated
    // tests.
    const auto known = std::ranges::find(coverTests, screen, &CoverTest::Position);
    if (known != coverTests.end()) return known->IsCovered;
    coverTests.push_back({screen, surface->Covers(screen)});
    return coverTests.back().IsCovered;
}

bool Pointers::IsAnyInputOverInterface() const {
    if (input.Touches().empty()) return IsOverInterface(input.Pointer());
    return std::ranges::any_of(input.Touches(), [this](const Touch& t) { return IsOverInterface(t.Position); });
}

void Pointers::Deliver() {
    coverTests.clear();
    for (const Touch& touch : input.Touches()) {
        if (touch.Phase == TouchPhase::Began) Begin(touch);
        // The search follows Begin, which may have added the press and moved the others in memory.
        const auto press = std::ranges::find(presses, touch.Id, &Press::Finger);
        if (press == presses.end()) continue;
        if (touch.Phase == TouchPhase::Moved) Move(*press, touch);
        if (touch.Phase == TouchPhase::Ended || touch.Phase == TouchPhase::Cancelled) {
            // End works on a copy, so the press is already off the list when listeners run.
            Press ended = *press;
            presses.erase(press);
            End(ended, touch);
        }
    }
    if (input.Wheel() != Vec2{}) Scroll();
}

void Pointers::Begin(const Touch& touch) {
    Press press{.Finger = touch.Id};
    if (surface && surface->Press(touch.Id, touch.Position)) {
        press.OnSurface = true;
    } else if (const Hit hit = HitAt(touch.Position); hit.Target) {
        const PointerEvent event{.Finger = touch.Id, .Screen = touch.Position, .World = hit.World};
        press.Hit = hit.Target;
        press.DownHandler = Bubble(hit.Target, [&](PointerListener& to) { return to.OnPointerDown(event); });
    }
    // A press that hit nothing is recorded too; its later events find no target and are dropped.
    presses.push_back(press);
}

void Pointers::Move(Press& press, const Touch& touch) {
    if (press.OnSurface) return surface->Move(touch.Id, touch.Position);
    if (!press.Hit) return;

    const Hit now = HitAt(touch.Position);
    const PointerEvent event{.Finger = touch.Id, .Screen = touch.Position, .Delta = touch.Delta, .World = now.World};
    const bool hasLeft = press.Hit != ObjectRef(now.Target);
    // Leaving is told once per exit. If the finger comes back, the flag is cleared and it can
    // leave again.
    if (hasLeft && !press.HasLeft) {
        Bubble(press.Hit.Get(), [&](PointerListener& to) { return to.OnPointerExit(event); });
    }
    press.HasLeft = hasLeft;

    // A touch first moves when it has passed the slip distance, so its first movement is the one
    // chance to take the drag.
    if (!std::exchange(press.DragWasOffered, true)) {
        press.Dragged = Bubble(press.Hit.Get(), [&](PointerListener& to) { return to.OnBeginDrag(event); });
        // If another object takes the drag, the pressed object is released without a click.
        if (press.Dragged && press.Dragged != press.DownHandler) LetGo(press, event, false);
    }
    if (press.Dragged) {
        // This also runs in the frame in which the drag begins, so the first step is not lost.
        Tell(press.Dragged, [&](PointerListener& to) { to.OnDrag(event); });
    }
}

void Pointers::End(Press& press, const Touch& touch) {
    if (press.OnSurface) {
        const bool isCancelled = touch.Phase == TouchPhase::Cancelled;
        return isCancelled ? surface->Cancel(touch.Id) : surface->Release(touch.Id, touch.Position);
    }
    if (!press.Hit) return;

    const Hit now = HitAt(touch.Position);
    const PointerEvent event{.Finger = touch.Id,
                             .Screen = touch.Position,
                             .Delta = touch.Delta,
                             .World = now.World,
                             .IsTap = touch.IsTap && !IsOverInterface(touch.Position)};
    // A click needs a tap that ends over the object where it began, with no interface above it. If
    // another object took the drag, the release has already been told.
    if (!press.WasReleased) LetGo(press, event, event.IsTap && press.Hit == ObjectRef(now.Target));
    if (press.Dragged) {
        Tell(press.Dragged, [&](PointerListener& to) { to.OnEndDrag(event); });
    }
}

void Pointers::LetGo(Press& press, const PointerEvent& event, bool isClick) {
    press.WasReleased = true;
    Bubble(press.Hit.Get(), [&](PointerListener& to) { return to.OnPointerUp(event); });
    // Hit is read again here, because OnPointerUp may have destroyed the object.
    if (isClick) Bubble(press.Hit.Get(), [&](PointerListener& to) { return to.OnClick(event); });
}

void Pointers::Scroll() {
    const Vec2 at = input.Pointer();
    // An interface that covers this place keeps the wheel from the world even if nothing in it
    // scrolls.
    if (surface && (surface->Wheel(at, input.Wheel()) || IsOverInterface(at))) return;
    const Hit hit = HitAt(at);
    const PointerEvent event{.Finger = -1, .Screen = at, .World = hit.World, .Wheel = input.Wheel()};
    Bubble(hit.Target, [&](PointerListener& to) { return to.OnWheel(event); });
}
