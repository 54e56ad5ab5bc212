// The opening and closing transitions of views, and the dimmer behind popups.
#include <algorithm>
#include <utility>

#include "base/core/clock.h"
#include "engine/canvas/runtime.h"

namespace canvas {

// The offset of a sliding view from its layout position in a pose.
static Vec2 DriftFor(const Node& root, Pose pose, float width) {
    // At a width of 1000, Away lies at 1000, to the right, and a covered view at -1000, to the
    // left.
    if (!root.Slides || pose == Pose::Shown) return {};
    return {pose == Pose::Away ? width : -width, 0};
}

void Runtime::TakePose(View& view, Pose pose, std::function<void()> done, bool animated) {
    Node* const root = view.root.Get();
    if (!root) return;
    const Pose before = std::exchange(view.pose, pose);
    // A later pose or drag raises the number again, which makes the arrival of this transition
    // void: its `done` is then never called.
    const int transition = ++view.transitionNumber;
    view.isMoving = true;
    const float width = root->Instance->Sheet->Size.X;
    const bool springs = root->IsPopup && !root->Slides;
    if (pose == Pose::Shown) {
        // Starting values are set only for a hidden view. One that is called back while it is
        // leaving goes on from where it is.
        if (!root->Shown && springs) {
            root->Squeeze = Theme.TransitionOf("popupIn").FromScale;
            root->Presence = 0;
        }
        if (!root->Shown) root->Drift = DriftFor(*root, before, width);
        SetShown(*root, true);
        if (before == Pose::Away) Animations.Play(view.OwnInstance(), {});
    }
    // A view that is covered stays open: only the one above it is heard to come and go.
    const bool wasOpen = before != Pose::Away, isOpen = pose != Pose::Away;
    if (animated && wasOpen != isOpen) PlaySound(*root, isOpen ? SoundEvent::Open : SoundEvent::Close);

    // `view` is held by reference, so the handle is asked first; the view is read only if its root
    // still exists.
    const auto arrive = [this, &view, handle = view.root, transition, done = std::move(done)] {
        Node* const at = handle.Get();
        if (!at || view.transitionNumber != transition) return;
        view.isMoving = false;
        // Hidden only on arrival, so that the way out can be seen, and before `done` runs.
        if (view.pose != Pose::Shown) SetShown(*at, false);
        if (done) done();
    };
    TransitionStyle style = root->Slides ? Theme.TransitionOf("screenSlide")
                                         : Theme.TransitionOf(pose == Pose::Shown ? "popupIn" : "popupOut");
    // Zero seconds instead of a separate branch: a view without a transition still arrives through
    // `arrive`.
    if (!animated || !(springs || root->Slides)) style.Seconds = 0;
    if (root->Slides) {
        Animations.StartTransition(*root, Transition::Effect::Drift, DriftFor(*root, pose, width), style, arrive,
                                   view.UsesRealTime);
    } else {
        const float scale = springs && pose != Pose::Shown ? style.ToScale : 1;
        if (springs) {
            // Runs beside the squeeze for the same time, but without `arrive`, which must come
            // only once.
            Animations.StartTransition(*root, Transition::Effect::Presence, {pose == Pose::Shown ? 1.0f : 0, 0},
                                       {.Seconds = style.Seconds}, {}, view.UsesRealTime);
        }
        Animations.StartTransition(*root, Transition::Effect::Squeeze, {scale, 0}, style, arrive, view.UsesRealTime);
    }
}

void Runtime::DragPose(View& view, Pose from, Pose to, float way) {
    Node* const root = view.root.Get();
    if (!root || !root->Slides) return;
    // Keeps an earlier transition from hiding the view or calling its `done` during the drag.
    // `pose` stays as it is until TakePose is called.
    ++view.transitionNumber;
    view.isMoving = true;
    Animations.StopTransition(*root, Transition::Effect::Drift);
    SetShown(*root, true);
    const float width = root->Instance->Sheet->Size.X;
    // From Shown to Away at a width of 1000, a way of 0.3 gives 300; 1.4 counts as 1.
    root->Drift = Lerp(DriftFor(*root, from, width), DriftFor(*root, to, width), std::clamp(way, 0.0f, 1.0f));
    RequestRepaint(*root);
}

// The dimmer is behind the topmost popup that asks for it, and fades out in place while that popup closes.
void Runtime::StepDimmer(Sheet& sheet, float seconds) {
    Node* under = nullptr;
    for (Node* root = sheet.Ground.Root->First(); root; root = root->Next()) {
        // No break: the last match is the topmost.
        if (root->IsPopup && root->TakesRoom() && root->Instance->View->CurrentPose() == Pose::Shown) under = root;
    }
    if (under && under != sheet.DimmedView.Get()) {
        sheet.DimmedView = Widget(under);
        sheet.RequestFullRepaint();
    }
    const float target = under ? 1 : 0;
    // The steps below stop exactly at 0 or 1, so this ends the repaints.
    if (sheet.Dimmer == target) return;
    // With 0.25 seconds, a frame of 0.05 moves it by 0.2. The lower limit avoids dividing by 0.
    const float step = seconds / std::max(Theme.TransitionOf("dimmer").Seconds, 0.01f);
    sheet.Dimmer = target > sheet.Dimmer ? std::min(sheet.Dimmer + step, 1.0f) : std::max(sheet.Dimmer - step, 0.0f);
    sheet.RequestFullRepaint();
}

void Runtime::Step() {
    // After a long pause, motions go on by 0.1 seconds at most instead of jumping to their end.
    const float real = std::min(Clock.UnscaledDelta(), 0.1f);
    TouchInput.Step(real);
    TextInput.Step();
    Animations.Step(Clock.Delta(), real);
    for (Sheet* sheet : Sheets) StepDimmer(*sheet, real);
}

}  // namespace canvas
