// A popup about the map in play. It never outlives that map.
#pragma once

#include "ui/modals/modal_view.h"

class MapPopup : public ModalView {
protected:
    void OnLinked() override;
};
