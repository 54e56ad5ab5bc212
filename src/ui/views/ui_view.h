// The view of an entity on a canvas. Screens and popups derive from ModalStageView.
#pragma once

#include "engine/canvas/view.h"
#include "ui/views/stage_view.h"

class UiView : public View, public StageView {
public:
    UiView() : StageView(Life) {}

    void Close() override;      // destroys the entity, and the view with it
    void OnRebuilt() override;  // the template was rebuilt; overrides must call this

private:
    std::vector<StageView*> InnerViews() const override;
    void Rest() override;
    void End() override;
};
