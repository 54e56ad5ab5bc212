#pragma once

#include "base/core/predicate.h"
#include "ui/modals/modal_service.h"

// Satisfied while no screen or popup is open or opening.
inline Predicate DoesNotHaveAnyModalUiAtModalServicePredicate() {
    return {"DoesNotHaveAnyModalUiAtModalServicePredicate", [] { return !The<ModalService>().HasAnyModalUi(); }};
}
