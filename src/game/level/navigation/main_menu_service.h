// The pages of the home screen, for all who lead the player there.
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "game/model/menus/main_menu_data.h"

bool IsTabAvailable(UiTab tab);

void MoveMainMenuActiveTabTo(UiTab tab);  // one that is not there leaves it where it is
void MoveMainMenuActiveTabToClassic();
void MoveMainMenuActiveTabToDailies();

// Whoever leads deeper into a page tells how to come back. While there are such steps, the home screen has an arrow.
void AddNavigationStep(std::string id, std::function<void()> goBack);
void RemoveNavigationSteps(std::string_view id);
void GoBackOneStep();
