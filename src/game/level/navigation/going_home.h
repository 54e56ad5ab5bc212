// Leaves a map for the home screen.
#pragma once

#include <functional>

#include "game/level/navigation/home_records.h"

// Without arguments it opens the tab from which the current map is started.
void GoBackHome();
void GoBackHome(UiTab tab, HomeTarget target = {});

// Calls `leave`, which goes home. If the mode wants it, or a hunt frenzy would be given up, the player is asked first.
void LeaveMap(std::function<void()> leave);

UiTab GetTabFromPlayingMode();
