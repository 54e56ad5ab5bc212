// A popup about the map in play. It never outlives that map.
#pragma once

#include "ui/modals/modal_stage_view.h"

class MapPopup : public ModalStageView {
protected:
    virtual void OnOpened() {}  // not called if the map has been left before the popup's turn came

private:
    void OnLinked() final;
};
