/*
 * Makes an object in the world the view of an entity; resting switches it off and detaches it,
 * ending destroys it.
 */
#include "ui/views/world_view.h"

std::vector<StageView*> WorldView::InnerViews() const {
    std::vector<StageView*> parts;
    for (WorldView* part : Owner().AllDown<WorldView>(Inactive::Include)) {
        // The search includes this view itself.
        if (part != this) parts.push_back(part);
    }
    return parts;
}

void WorldView::Rest() {
    Owner().SetActive(false);
    Owner().SetParent(nullptr);
}

void WorldView::End() { Owner().Destroy(); }
