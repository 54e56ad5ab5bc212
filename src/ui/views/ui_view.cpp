#include "ui/views/ui_view.h"

#include "engine/canvas/canvas.h"

void UiView::Close() {
    const GameEntity entity = LinkedEntity();
    if (ViewOf<UiView>(entity) == this) return entity.Set<Destroyed>(true);
    View::Close();
}

void UiView::OnRenewed() { LinkParts(); }

std::vector<EntityView*> UiView::InnerViews() const {
    std::vector<EntityView*> parts;
    for (View* part : Parts()) {
        if (EntityView* linked = dynamic_cast<EntityView*>(part)) parts.push_back(linked);
    }
    return parts;
}

void UiView::Rest() {
    Take(Pose::Away, {}, false);
    SetOn(false);
    On().Move(*this, {});
}

void UiView::End() { On().End(*this); }
