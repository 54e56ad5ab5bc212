/*
 * Registers the scene's lighting and physics settings under the names "Lighting" and "Physics".
 */
#include "game/map/scene/register.h"

#include "app/startup/registry.h"
#include "game/map/scene/scene_config.h"

void RegisterScene(Registry& registry) {
    registry.AddConfig<LightingConfig>("Lighting");
    registry.AddConfig<PhysicsConfig>("Physics");
}
