// A popup about the map in play. It never outlives that map.
#pragma once

#include "ui/modals/modal_stage_view.h"

class MapPopup : public ModalStageView {
protected:
    void OnLinked() override;
};
