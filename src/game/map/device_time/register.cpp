/*
 * Adds DeviceTimePage to the debug pages of the registry it is given.
 */
#include "game/map/device_time/register.h"

#include "app/startup/registry.h"
#include "game/map/device_time/device_time.h"

void RegisterDeviceTime(Registry& registry) { registry.AddDebugPage(DeviceTimePage); }
