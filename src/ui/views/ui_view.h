// What an entity shows on a canvas. Screens and popups are ModalViews.
#pragma once

#include "engine/canvas/view.h"
#include "ui/views/entity_view.h"

class UiView : public View, public EntityView {
public:
    UiView() : EntityView(Life) {}

    void Close() override;      // ends the entity, and the view with it
    void OnRenewed() override;  // who overrides it calls it, too: parts of the template are new

private:
    std::vector<EntityView*> InnerViews() const override;
    void Rest() override;
    void End() override;
};
