// The view of an entity in the world: a component on the root object of its template.
#pragma once

#include "engine/scene/object.h"
#include "ui/views/stage_view.h"

class WorldView : public Component, public StageView {
public:
    WorldView() : StageView(Life) {}

private:
    friend class Views;
    std::vector<StageView*> InnerViews() const override;
    void Rest() override;
    void End() override;

    Placement authored;  // the template's placement, restored when the view is reused
};
