/*
 * Turns touches on a screen's root into a drag that moves the screen away and brings the one below
 * into view. Hear passes the events on: Begin decides whether the drag counts and fixes its axis
 * and starting point, Follow poses both screens by the progress, and End closes the screen or puts
 * both back. A drag that Begin refuses leaves isSwiping false, so its later steps and its end are
 * ignored.
 */
#include "ui/modals/back_area_view.h"

#include <algorithm>
#include <cmath>

#include "base/core/clock.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/interface.h"
#include "ui/modals/modal_stage_view.h"
#include "ui/views/modal_records.h"

BackAreaView::BackAreaView(ModalStageView& screen)
    : screen(screen),
      touches(screen.Root().Touched().Connect([this](const TouchEvent& touching) { Hear(touching); })) {}

void BackAreaView::Hear(const TouchEvent& touching) {
    if (touching.Type == TouchEvent::Action::BeginDrag) Begin(touching);
    if (!isSwiping) return;
    if (touching.Type == TouchEvent::Action::Drag) Follow(touching);
    if (touching.Type == TouchEvent::Action::EndDrag) End(touching.IsCancelled);
}

void BackAreaView::Begin(const TouchEvent& touching) {
    const bool isVertical = The<Interface>().Attribute(screen.TemplateName(), "DragAxis") == "Vertical";
    axis = isVertical ? DragAxis::Vertical : DragAxis::Horizontal;
    const bool goesBack = Along(touching.Movement) > std::abs(isVertical ? touching.Movement.X : touching.Movement.Y);
    isSwiping = goesBack && screen.TakesInput() && screen.CanGoBack();
    if (!isSwiping) return;
    // Position already includes this first movement, so it is taken off again to count the
    // progress from where the finger was before.
    start = Along(touching.Position - touching.Movement);
    const auto& stacked = The<AppContext>().FindBy<ModalStack>(ModalCategory::Screen).Get<ModalStack>().Value;
    below = stacked.size() > 1 ? stacked[stacked.size() - 2] : GameEntity();
}

void BackAreaView::Follow(const TouchEvent& touching) {
    // Along negates Y, so a height comes out negative and needs abs. With a size of 1000, a finger
    // 300 past the start gives 0.3, and one behind the start gives 0.
    way = std::max((Along(touching.Position) - start) / std::abs(Along(screen.OwnCanvas().Size())), 0.0f);
    lastStep = Along(touching.Movement);
    lastFrame = The<Clock>().Frame();
    screen.Drag(Pose::Shown, Pose::Away, way);
    if (ModalStageView* view = ViewOf<ModalStageView>(below)) view->Drag(Pose::Covered, Pose::Shown, way);
}

// The finger's direction decides. The distance decides only if the finger had stopped. A cancelled swipe changes
// nothing.
void BackAreaView::End(bool isCancelled) {
    isSwiping = false;
    // No drag event arrives while the finger rests, so a gap of more than one frame since the last
    // one also counts as a stop.
    const bool hadStopped = lastStep == 0 || The<Clock>().Frame() - lastFrame > 1;
    const bool goesBack = hadStopped ? way >= 0.5f : lastStep > 0;
    if (goesBack && !isCancelled) return screen.Close();
    screen.Resume();
    if (ModalStageView* view = ViewOf<ModalStageView>(below)) view->Suspend();
}
