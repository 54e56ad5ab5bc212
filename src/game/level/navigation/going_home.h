// Leaves a map for the home screen.
#pragma once

#include "game/level/navigation/home_records.h"

// Without arguments it opens the tab from which the current map is started.
void GoBackHome();
void GoBackHome(UiTab tab, HomeTarget target = {});

UiTab GetTabFromPlayingMode();
