/*
 * Turns raw pointer positions into presses, clicks, drags, scrolling and hover on the widget
 * trees. Press creates a Finger that remembers what it hit, Move updates it, and Release and
 * Cancel both finish in End, which removes it. HitTest searches from the topmost widget down, and
 * Closest then climbs from the hit to an ancestor that can use the input. Dispatch runs listeners
 * that may change or destroy widgets, so fingers keep Widget handles and test them again after
 * such calls. Step has to run regularly, because it turns the movement that DragList gathers into
 * the speed with which a released list coasts.
 */
#include "engine/canvas/touch.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "base/core/the.h"
#include "engine/canvas/runtime.h"
#include "engine/canvas/tree/effects.h"
#include "engine/input/input.h"

namespace canvas {

namespace {

constexpr float LeastTouch = 96;   // units; smaller widgets get a hit area of this size
constexpr float LongestSlip = 96;  // units; a press that is dragged farther clicks nothing
constexpr float Arrived = 0.6f;    // below this alpha, a button that is fading in ignores taps
constexpr float TooFast = 200;     // units per second; a press on a list that coasts faster only stops the list

// These controls are squeezed while pressed or pointed at; sliders and switches are not.
bool IsButton(const Node& node) { return node.Control == ControlKind::Button || node.Control == ControlKind::Tab; }
bool IsUsed(const Node& node) { return node.Control != ControlKind::None || node.HasListener; }

// The search begins with the node itself, and null simply gives null, so the result of HitTest can
// be passed in unchecked.
Node* Closest(Node* node, auto&& fits) {
    while (node && !fits(*node)) node = node->Parent();
    return node;
}

// Converts a position from the parent's space to the node's, from its upper left corner, undoing its visual transform.
Vec2 ToLocal(const Node& node, Vec2 place) {
    // Shift and Drift count upwards while Top counts downwards, so Y is subtracted: with Top 100
    // and a shift of 10, the node is drawn at 90.
    const Vec2 drawn = node.Shift + node.Drift;
    Vec2 local = place - Vec2{node.Left + drawn.X, node.Top - drawn.Y};
    const Vec2 scale = node.Scale * node.Squeeze;
    if (scale == Vec2{1, 1} && node.Turn == 0) return local;
    // Pivot.Y is measured from the lower edge, so 0 becomes the node's full height here.
    const Vec2 pivot{node.Width * node.Pivot.X, node.Height * (1 - node.Pivot.Y)};
    // A scale of zero has no inverse. The position far outside makes the bounds checks in Walk
    // fail.
    if (scale.X == 0 || scale.Y == 0) return {-1e6f, -1e6f};
    // The transform is undone with Y pointing up and relative to the pivot; the return line flips
    // it back.
    const Vec2 up{local.X - pivot.X, pivot.Y - local.Y};
    const Vec2 plain = Affine::Placed({}, node.Turn, scale).Inverse() * up;
    return {pivot.X + plain.X, pivot.Y - plain.Y};
}

// A container with a picture or tint blocks what lies behind it. A plain picture or label lets
// touches through unless it is marked to catch them.
bool Catches(const Node& node) {
    const bool isSurface = node.Layout != LayoutKind::Leaf && (node.Picture || node.Tint.IsSet());
    return node.Catches || node.HasListener || node.Control != ControlKind::None || node.Scrolls || isSurface;
}

// Calls `take` for each node that catches input at the position, topmost first, until it returns true.
bool Walk(Node& node, Vec2 place, const std::function<bool(Node&)>& take, bool isFaint = false) {
    // This skips the whole subtree, so children of a ghost cannot be touched either.
    if (!node.TakesRoom() || node.Empty || node.Ghost) return false;
    // Faintness is inherited: a button with alpha 1 inside a panel with alpha 0.3 ignores taps
    // too.
    isFaint = isFaint || node.Alpha < Arrived;
    // Returning false lets the touch go on to whatever lies behind the faint control.
    if (node.Control != ControlKind::None && isFaint) return false;
    const Vec2 local = ToLocal(node, place);
    const bool isInside = local.X >= 0 && local.Y >= 0 && local.X <= node.Width && local.Y <= node.Height;
    // Children outside a scroll view's bounds are cut off and must not react. Other containers may
    // have children that reach beyond them, so those are asked in any case.
    if (!node.Scroll || isInside) {
        // Children are placed in content space: with an offset of 200, a touch 50 below the upper
        // edge meets the child at 250.
        const Vec2 content = node.Scroll ? local + node.Scroll->Offset : local;
        // Later siblings are drawn above earlier ones, so the search runs backwards, and children
        // come before their parent.
        for (Node* child = node.Last(); child; child = child->Previous()) {
            if (Walk(*child, content, take, isFaint)) return true;
        }
    }
    if (!Catches(node)) return false;
    // A touch inside the hole passes to what lies below. The hole is given in canvas units with Y
    // up, hence the conversion. Children have already been asked and are not affected.
    if (node.Effects && node.Effects->Hole) {
        const Vec2 units = BoundsOf(node).Min + Vec2{local.X, node.Height - local.Y};
        if (node.Effects->Hole->Contains(units)) return false;
    }
    const bool isControl = node.Control != ControlKind::None;
    // A control 40 wide gets (96 - 40) / 2 = 28 more units on both sides, and one wider than 96
    // gets none. Only controls are enlarged, so that plain surfaces do not take touches meant for
    // their neighbours.
    const float roomX = isControl ? std::max((LeastTouch - node.Width) / 2, 0.0f) : 0;
    const float roomY = isControl ? std::max((LeastTouch - node.Height) / 2, 0.0f) : 0;
    const bool isHit =
        local.X >= -roomX && local.Y >= -roomY && local.X <= node.Width + roomX && local.Y <= node.Height + roomY;
    return isHit && take(node);
}

}  // namespace

// True while a sliding view is on its way in. WalkSheet then lets it take touches that would
// otherwise reach what it is about to cover.
static bool IsSlidingIn(const Node& root) {
    if (!root.Slides || !root.TakesRoom()) return false;
    const View& view = *root.Instance->View;
    return view.CurrentPose() == Pose::Shown && view.IsMoving();
}

static bool WalkSheet(Sheet& sheet, Vec2 units, const std::function<bool(Node&)>& take) {
    // Canvas units count from the bottom, node positions from the top.
    const Vec2 place{units.X, sheet.Size.Y - units.Y};
    Node* const dimmed = sheet.Dimmer > 0 ? sheet.DimmedView.Get() : nullptr;
    for (Node* root = sheet.Ground.Root->Last(); root; root = root->Previous()) {
        // Widgets inside a root get their chance before the root as a whole blocks the rest.
        if (Walk(*root, place, take)) return true;
        if (root == dimmed && root->TakesRoom()) return take(*root);  // the dimmer blocks everything below
        if (IsSlidingIn(*root)) return take(*root);                   // as if it lay over everything already
    }
    return false;
}

Node* Touches::HitTest(Vec2 pixels) const {
    Node* hit = nullptr;
    const auto take = [&](Node& node) {
        hit = &node;
        return true;
    };
    // What is drawn last comes first: an overlay lies above the other canvases, whatever its order.
    for (const CanvasMode mode : {CanvasMode::Overlay, CanvasMode::Camera, CanvasMode::World}) {
        // Once something is hit, this condition also ends the loops for the remaining modes.
        for (auto it = runtime.Sheets.rbegin(); it != runtime.Sheets.rend() && !hit; ++it) {
            const Canvas& canvas = (*it)->Canvas;
            if (canvas.Settings().Mode != mode || !canvas.Settings().TakesInput) continue;
            // The position is converted per canvas, since the same pixel means different units on
            // each.
            WalkSheet(**it, canvas.FromScreen(pixels), take);
        }
    }
    return hit;
}

bool Touches::IsStray(Vec2 at) const {
    if (!lastClick || runtime.Clock.UnscaledTime() - lastClick->Time >= Input::DoubleClickSeconds) return false;
    if (Distance(at, lastClick->Position) >= lastClick->Reach) return false;
    // If the clicked widget is gone, this is null and neither position matches, so a quick press
    // nearby counts as stray. If it still lies under either position, the press is an ordinary
    // second click.
    const Node* const clicked = lastClick->Clicked.Get();
    const auto isClicked = [&](Vec2 place) { return clicked && Closest(HitTest(place), IsUsed) == clicked; };
    return !isClicked(at) && !isClicked(lastClick->Position);
}

TouchListener* Touches::FindListener(const Node& node) const {
    const auto found =
        std::find_if(listeners.begin(), listeners.end(), [&](const auto& h) { return h->Target.Get() == &node; });
    return found == listeners.end() ? nullptr : found->get();
}

TouchListener& Touches::ListenTo(Node& node) {
    if (TouchListener* known = FindListener(node)) return *known;
    // Listeners of widgets that are gone are cleared out only when a new one is added. The others
    // keep their addresses, because the vector holds pointers.
    std::erase_if(listeners, [](const auto& listener) { return !listener->Target.Exists(); });
    listeners.push_back(std::make_unique<TouchListener>());
    listeners.back()->Target = Widget(&node);
    return *listeners.back();
}

void Touches::Dispatch(Node& node, const TouchEvent& touch) {
    // The flag is tested first so that widgets without listeners do not get an entry. ListenTo
    // does not set it, and without it nothing is raised.
    if (node.HasListener) ListenTo(node).Touched.Raise(touch);
}

void Touches::SetPressed(Node& node, bool pressed) {
    // Repeated calls return here, so they do not restart the animation.
    if (pressed == ((node.States & IsPressed) != 0)) return;
    node.Instance->SetState(node, IsPressed, pressed);
    if (!IsButton(node)) return;
    const TransitionStyle style = runtime.Theme.TransitionOf(pressed ? "press" : "release");
    // A released button goes back to its resting scale, which is larger or smaller than 1 if the
    // mouse is still over it and the theme says so.
    runtime.Animations.StartTransition(node, Transition::Effect::Squeeze,
                                       {pressed ? style.Scale : RestingScale(node), 0}, style);
}

float Touches::RestingScale(const Node& node) const {
    return hovered.Get() == &node ? runtime.Theme.TransitionOf("point").Scale : 1;
}

bool Touches::Hover(std::optional<Vec2> at) {
    // Disabled widgets, and those the runtime currently shuts out, count as nothing under the
    // mouse.
    const auto isFree = [&](const Node* node) {
        return node && !(node->States & IsDisabled) && runtime.TakesInput(*node);
    };
    Node* const before = hovered.Get();
    // Something else can come under a resting mouse only when something is painted.
    if (at == mouse && lastPaintCount == runtime.PaintCount) return isFree(before);
    mouse = at;
    lastPaintCount = runtime.PaintCount;
    Node* node =
        at ? Closest(HitTest(*at), [](const Node& used) { return used.Control != ControlKind::None; }) : nullptr;
    if (!isFree(node)) node = nullptr;
    if (node == before) return node;
    // This must be set before the loop, because RestingScale reads it: the old widget then returns
    // to 1 and the new one takes the "point" scale.
    hovered = node ? Widget(node) : Widget();
    for (Node* const changed : {before, node}) {
        // A pressed button keeps its pressed scale; SetPressed picks the right resting scale on
        // release.
        if (!changed || !IsButton(*changed) || (changed->States & IsPressed)) continue;
        runtime.Animations.StartTransition(*changed, Transition::Effect::Squeeze, {RestingScale(*changed), 0},
                                           runtime.Theme.TransitionOf("point"));
    }
    return node;
}

bool Touches::Press(int id, Vec2 at) {
    Cancel(id);  // its release was never reported
    runtime.CloseTip();
    // A press on the field that is being typed in keeps the typing going.
    if (runtime.TextInput.IsTyping() && Closest(HitTest(at), IsUsed) != runtime.TextInput.Field())
        runtime.TextInput.Stop();
    const bool isStray = IsStray(at);
    Node* const hit = HitTest(at);
    // No finger is stored, so later calls with this id find nothing and return.
    if (!hit) return false;

    // The finger is stored even if nothing below can be clicked, because it may still drag a list.
    const auto finger = std::make_shared<Finger>(Finger{.Id = id, .Start = at, .Position = at, .Hit = Widget(hit)});
    fingers.push_back(finger);
    bool stopsList = false;
    for (Node* node = hit; node; node = node->Parent()) {
        if (!node->Scroll) continue;
        // The speed has to be read before it is cleared two lines below. One fast list among the
        // nested ones is enough to turn the press into a mere stop.
        stopsList = stopsList || Length(node->Scroll->Speed) > TooFast;
        node->Scroll->IsHeld = true;
        node->Scroll->Speed = {};
        finger->ScrollViews.push_back(Widget(node));
    }
    Node* const used = Closest(hit, IsUsed);
    if (!used || !runtime.TakesInput(*used)) return true;
    if (!isStray && (used->States & IsDisabled)) {
        runtime.PlaySound(*used, SoundEvent::Refusal);
        return true;
    }
    // This is set before the next return, because BeginDrag needs it even when the press clicks
    // nothing.
    finger->IsOnButton = used->Control != ControlKind::None;
    // Pressed stays empty, so End clicks nothing, but the finger can still drag.
    if (stopsList || isStray) return true;
    finger->Pressed = Widget(used);
    finger->IsOver = true;
    if (finger->IsOnButton) runtime.PlaySound(*used, SoundEvent::Press);
    SetPressed(*used, true);
    // A slider jumps to the finger at once, and its listeners get no Down event.
    if (used->Control == ControlKind::Slider) {
        if (Input* const input = Maybe<Input>()) input->FollowClosely(id);
        DragSlider(*used, at);
        return true;
    }
    Dispatch(
        *used,
        {.Type = TouchEvent::Action::Down, .Finger = id, .Position = used->Instance->Sheet->Canvas.FromScreen(at)});
    return true;
}

// Returns a shared pointer so that the finger outlives its removal from the list while a caller is
// still working with it.
std::shared_ptr<Finger> Touches::FindFinger(int id) const {
    const auto found =
        std::find_if(fingers.begin(), fingers.end(), [&](const auto& finger) { return finger->Id == id; });
    return found == fingers.end() ? nullptr : *found;
}

void Touches::Move(int id, Vec2 at) {
    const std::shared_ptr<Finger> finger = FindFinger(id);
    // Once the widget first hit is gone, further movement is ignored.
    if (!finger || !finger->Hit.Exists()) return;
    const Canvas& canvas = finger->Hit.Get()->Instance->Sheet->Canvas;
    // Here `moved` is the way since the last call, while `all` below is the way since the press.
    const Vec2 units = canvas.FromScreen(at), moved = units - canvas.FromScreen(finger->Position);
    finger->Position = at;

    Node* const pressed = finger->Pressed.Get();
    if (pressed && pressed->Control == ControlKind::Slider) return DragSlider(*pressed, at);
    const Vec2 all = units - canvas.FromScreen(finger->Start);
    const bool isSwipe = Length(all) > LongestSlip;
    // A thumb that scrolls down may begin sideways, where no list takes the drag.
    if (!finger->IsDragging || (isSwipe && !finger->Dragged.Exists())) BeginDrag(*finger, units, all);
    // A swipe ends the press, even if nothing takes the drag. Only switches are slid.
    if (isSwipe && finger->Pressed.Exists() && pressed->Control != ControlKind::Switch)
        DropPress(*finger, *pressed, units);
    // A listener takes precedence over scrolling if the dragged widget has both.
    if (Node* const dragged = finger->Dragged.Get()) {
        if (dragged->HasListener)
            return Dispatch(*dragged,
                            {.Type = TouchEvent::Action::Drag, .Finger = id, .Position = units, .Movement = moved});
        return DragList(*finger, *dragged, moved);
    }
    if (!finger->Pressed.Exists()) return;
    // The finger may stray 24 units outside: bounds from 100 to 200 count as 76 to 224.
    const bool isOver = BoundsOf(*pressed).Grown(24).Contains(units);
    // Only a change goes on from here. Coming back restores the pressed look without another
    // event.
    if (std::exchange(finger->IsOver, isOver) == isOver) return;
    SetPressed(*pressed, isOver);
    if (isOver) return;
    Dispatch(*pressed, {.Type = TouchEvent::Action::Exit, .Finger = id, .Position = units});
    // Switches are slid as well as tapped.
    if (finger->Pressed.Exists() && pressed->Control == ControlKind::Switch) {
        // Cleared before the click, so that End does not click the switch a second time.
        finger->Pressed = {};
        runtime.PlaySound(*pressed, SoundEvent::Release);
        runtime.Click(*pressed);
    }
}

// The drag goes to the nearest list that scrolls in this direction, or to the nearest touch listener. From something
// that can be pressed, only a list takes it: a slip on a switch must not close the screen around it.
void Touches::BeginDrag(Finger& finger, Vec2 units, Vec2 moved) {
    // Set even if nothing takes the drag. Move then tries again only beyond LongestSlip.
    finger.IsDragging = true;
    // An exact diagonal counts as vertical.
    const bool isAcross = std::abs(moved.X) > std::abs(moved.Y);
    const Node* const down = finger.Pressed.Get();
    Node* const taker = Closest(finger.Hit.Get(), [&](const Node& node) {
        const Vec2 range = ScrollRange(node);
        // The pressed control's own listener may still take the drag; listeners around it may not.
        const bool listens = node.HasListener && (!finger.IsOnButton || &node == down);
        return listens || (isAcross ? range.X : range.Y) > 0;
    });
    if (!taker) return;
    finger.Dragged = Widget(taker);
    Dispatch(*taker,
             {.Type = TouchEvent::Action::BeginDrag, .Finger = finger.Id, .Position = units, .Movement = moved});
    // Dragging a list cancels the press of a button in it.
    Node* const pressed = finger.Pressed.Get();
    // A widget that takes its own drag keeps its press, and can still be clicked while the slip
    // stays short.
    if (pressed && pressed != taker) DropPress(finger, *pressed, units);
}

void Touches::DropPress(Finger& finger, Node& pressed, Vec2 units) {
    // Emptied before the listeners run, so that nothing they call can end the same press again.
    finger.Pressed = {};
    SetPressed(pressed, false);
    Dispatch(pressed, {.Type = TouchEvent::Action::Up, .Finger = finger.Id, .Position = units, .IsCancelled = true});
}

void Touches::DragList(Finger& finger, Node& list, Vec2 moved) {
    // The offset grows as the finger goes left or up: a finger that moves up by 30 adds 30 to
    // offset.Y.
    const Vec2 range = ScrollRange(list), offset = list.Scroll->Offset, by{-moved.X, moved.Y};
    // Beyond an end, the list follows the finger at reduced speed.
    const auto pull = [](float from, float way, float most) {
        // At offset -10, a pull of -20 moves the list by -8, to -18. A direction with no range
        // stays at 0.
        const bool isBeyond = from < 0 || from > most;
        return most > 0 ? from + way * (isBeyond ? 0.4f : 1.0f) : 0;
    };
    // The full movement is collected, not the reduced one, because Step derives the finger's speed
    // from it.
    finger.Movement += by;
    // Only for fingers: the bar cannot be dragged, as a mouse would try.
    const Input* const input = Maybe<Input>();
    if (!input || !input->HasMouse()) list.Scroll->BarSecondsLeft = Scrolling::BarSeconds;
    runtime.ScrollTo(list, {pull(offset.X, by.X, range.X), pull(offset.Y, by.Y, range.Y)});
}

void Touches::Release(int id, Vec2 at) {
    const std::shared_ptr<Finger> finger = FindFinger(id);
    if (!finger) return;
    // Only the position given to listeners changes; whether the finger is over the widget was
    // settled by the last Move.
    finger->Position = at;
    End(*finger, false);
}

void Touches::Cancel(int id) {
    // An unknown id does nothing, which Press relies on. The pointer held here keeps the finger
    // alive while End removes it.
    if (const std::shared_ptr<Finger> finger = FindFinger(id)) End(*finger, true);
}

void Touches::End(Finger& finger, bool isCancelled) {
    // Removed first, so that a callback that cancels or presses the same id does not end this
    // finger again. Callers hold a shared pointer, so the reference stays valid.
    std::erase_if(fingers, [&](const auto& other) { return other.get() == &finger; });
    for (const Widget& scrollView : finger.ScrollViews) {
        Node* const node = scrollView.Get();
        if (!node) continue;
        node->Scroll->IsHeld = false;
        // Only the dragged list coasts; the others keep the zero speed that Press gave them.
        if (scrollView == finger.Dragged) node->Scroll->Speed = finger.Speed;
        runtime.Animations.Roll(*node);
    }
    const auto tell = [&](Node& node, TouchEvent::Action step) {
        const Vec2 units = node.Instance->Sheet->Canvas.FromScreen(finger.Position);
        Dispatch(node, {.Type = step, .Finger = finger.Id, .Position = units, .IsCancelled = isCancelled});
    };
    if (Node* const pressed = finger.Pressed.Get()) {
        SetPressed(*pressed, false);
        tell(*pressed, TouchEvent::Action::Up);
        // Tests where the press began. Only a hit in another outermost instance counts as
        // covering; no hit at all does not.
        const auto isCovered = [&] {  // something may have opened under the finger
            const Node* const hit = HitTest(finger.Start);
            return hit && hit->Instance->Outermost() != pressed->Instance->Outermost();
        };
        // Worked out after the Up event, whose listeners may have destroyed or disabled the
        // widget. Exists comes first because the other tests read the widget.
        const bool isUsable =
            finger.Pressed.Exists() && !(pressed->States & IsDisabled) && runtime.TakesInput(*pressed) && !isCovered();
        if (!isCancelled && finger.IsOver && isUsable) {
            // Stored before the click is told, because the listeners may destroy the widget that
            // is read here. At a sheet scale of 1.5, the reach is 96 * 1.5 = 144 pixels.
            lastClick = {.Clicked = finger.Pressed,
                         .Position = finger.Position,
                         .Reach = LeastTouch * pressed->Instance->Sheet->Scale,
                         .Time = runtime.Clock.UnscaledTime()};
            if (pressed->Control != ControlKind::None) runtime.PlaySound(*pressed, SoundEvent::Release);
            tell(*pressed, TouchEvent::Action::Click);
            // The Click listeners may have removed the widget, so it is tested once more.
            if (finger.Pressed.Exists()) runtime.Click(*pressed);
        }
    }
    if (Node* const dragged = finger.Dragged.Get()) tell(*dragged, TouchEvent::Action::EndDrag);
}

// Tracks the finger's recent velocity, with which a list coasts after release.
void Touches::Step(float seconds) {
    // Avoids a division by zero.
    if (seconds <= 0) return;
    for (const auto& finger : fingers) {
        // Half old speed, half new: 10 units in 0.02 seconds are 500 per second, so a finger
        // starting from rest gets 250, then 375. Holding still halves the speed at each step, so a
        // list held before release hardly coasts.
        finger->Speed = Lerp(finger->Speed, finger->Movement / seconds, 0.5f);
        finger->Movement = {};
    }
}

bool Touches::Wheel(Vec2 at, Vec2 notches) {
    constexpr float UnitsPerNotch = 120;
    lastClick.reset();  // the player has brought what is now under the mouse there to click it
    Node* const hit = HitTest(at);
    Node* const taker = Closest(hit, [&](const Node& node) { return node.HasListener || ScrollRange(node) != Vec2{}; });
    // The wheel still counts as caught over a widget that cannot scroll.
    if (!taker) return hit != nullptr;
    if (taker->HasListener) {
        Dispatch(*taker, {.Type = TouchEvent::Action::Wheel,
                          .Position = taker->Instance->Sheet->Canvas.FromScreen(at),
                          .Movement = notches});
        return true;
    }
    // The vertical wheel also scrolls a horizontal list.
    const Vec2 range = ScrollRange(*taker), offset = taker->Scroll->Offset;
    // With no vertical range, both directions add up: one notch of -1 in Y moves the list 120
    // units across. A list that scrolls down keeps the two apart.
    const float across = range.Y > 0 ? -notches.X : -notches.X - notches.Y;
    // Stops any coasting, which would otherwise carry on from the new offset.
    taker->Scroll->Speed = {};
    runtime.Animations.Roll(*taker);
    // Unlike a drag, the wheel stops exactly at the ends.
    runtime.ScrollTo(*taker, {std::clamp(offset.X + across * UnitsPerNotch, 0.0f, range.X),
                              std::clamp(offset.Y - notches.Y * UnitsPerNotch, 0.0f, range.Y)});
    return true;
}

void Touches::DragSlider(Node& node, Vec2 pixels) {
    const Rect bounds = BoundsOf(node);
    // The padding is not part of the track: with bounds from 100 to 300 and 20 on both sides, x =
    // 200 gives (200 - 120) / 160 = 0.5. Positions beyond the track are passed on below 0 or above
    // 1.
    const float left = bounds.Min.X + static_cast<float>(node.Pad[0]),
                right = bounds.Max.X - static_cast<float>(node.Pad[2]);
    const float x = node.Instance->Sheet->Canvas.FromScreen(pixels).X;
    runtime.MoveSlider(node, (x - left) / std::max(right - left, 1.0f));
}

}  // namespace canvas
