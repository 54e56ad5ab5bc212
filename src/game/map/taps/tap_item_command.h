// For scripts: "tap item teddy-bear" and "tap item any" find things with fingers, as a player does.
#pragma once

#include <string>

#include "ecs/entity.h"

class Registry;

void AddTapItemCommand(Registry& registry);

// Adds "tap KIND" for extra things on the map:
//
//   AddTapCommand(registry, "hidden-coin", [](GameEntity thing) { return thing.Has<HiddenCoin>(); });
void AddTapCommand(Registry& registry, const std::string& kind, bool (*isOfKind)(GameEntity));
