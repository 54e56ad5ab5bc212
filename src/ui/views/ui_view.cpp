/*
 * Lets a canvas view serve as the view of an entity, so that closing it destroys the entity, while
 * resting only hides it and takes it out of its parent.
 */
#include "ui/views/ui_view.h"

#include "engine/canvas/canvas.h"

void UiView::Close() {
    const GameEntity entity = LinkedEntity();
    // A view that only observes the entity must not destroy it.
    if (ViewOf<UiView>(entity) == this) return entity.Set<Destroyed>(true);
    View::Close();
}

void UiView::OnRebuilt() { LinkParts(); }

std::vector<StageView*> UiView::InnerViews() const {
    std::vector<StageView*> parts;
    for (View* part : Parts()) {
        if (StageView* linked = dynamic_cast<StageView*>(part)) parts.push_back(linked);
    }
    return parts;
}

void UiView::Rest() {
    TakePose(Pose::Away, {}, false);
    SetShown(false);
    OwnCanvas().Move(*this, {});
}

void UiView::End() { OwnCanvas().End(*this); }
