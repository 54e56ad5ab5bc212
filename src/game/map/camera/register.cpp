/*
 * Adds the camera's configuration to the registry under the name "Trovara".
 */
#include "game/map/camera/register.h"

#include "app/startup/registry.h"
#include "game/map/camera/camera_config.h"

void RegisterCamera(Registry& registry) { registry.AddConfig<CameraConfig>("Trovara"); }
