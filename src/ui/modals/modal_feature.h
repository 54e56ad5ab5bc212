// Maintains the stacks of screens and popups. A new one suspends the top one, which resumes when the new one closes.
#pragma once

#include "ecs/feature.h"
#include "ui/modals/modal_service.h"

class ModalFeature : public Feature {
public:
    ModalFeature();

private:
    ModalService service;
    Provide<ModalService> here{service};
};
