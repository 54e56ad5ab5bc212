// The view of an entity on a canvas. Screens and popups derive from ModalView.
#pragma once

#include "engine/canvas/view.h"
#include "ui/views/entity_view.h"

class UiView : public View, public EntityView {
public:
    UiView() : EntityView(Life) {}

    void Close() override;      // destroys the entity, and the view with it
    void OnRenewed() override;  // the template was rebuilt; overrides must call this

private:
    std::vector<EntityView*> InnerViews() const override;
    void Rest() override;
    void End() override;
};
