// Lets other features navigate the tabs of the home screen.
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "game/level/navigation/home_records.h"

bool IsTabAvailable(UiTab tab);

// Does nothing if the tab is unavailable or a map is played.
void MoveMainMenuActiveTabTo(UiTab tab, HomeTarget target = {});
void MoveMainMenuActiveTabToClassic();
void MoveMainMenuActiveTabToDailies();

// Code that navigates deeper into a tab adds a step that goes back. While there are steps, the home screen shows a back
// arrow.
void AddNavigationStep(std::string id, std::function<void()> goBack);
void RemoveNavigationSteps(std::string_view id);
void GoBackOneStep();
