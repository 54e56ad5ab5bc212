// Finds screens and popups by the name of their template. ModalService finds them by the class of their view.
#pragma once

#include <string_view>

#include "ecs/entity.h"

GameEntity GetModal(std::string_view name);  // null if none is open or about to open
bool IsModalShowed(std::string_view name);
void DestroyModal(std::string_view name);  // does nothing if there is none
