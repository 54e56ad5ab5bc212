#include "app/hub/app_paused_service.h"

#include "base/core/the.h"
#include "engine/device/device.h"

bool AppPausedService::IsAway() const {
    const Device* const device = Maybe<Device>();  // null where systems are tried alone
    return isPaused || (device && !device->IsInFront);
}
