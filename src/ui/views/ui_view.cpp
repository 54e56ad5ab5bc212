#include "ui/views/ui_view.h"

#include "engine/canvas/canvas.h"

void UiView::Close() {
    if (LinkedEntity()) {
        LinkedEntity().Set<Destroyed>(true);
    } else {
        View::Close();
    }
}

std::vector<EntityView*> UiView::LinkedParts() const {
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
