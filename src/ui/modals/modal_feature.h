// Keeps the stacks of screens and popups: a new one covers the top one, and when it goes, that comes back.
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
