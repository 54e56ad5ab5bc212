// Ways home from a map.
#pragma once

#include "game/level/navigation/home_records.h"

// To the page from which the map in play is started.
void GoBackHome();
void GoBackHome(UiTab tab, HomeTarget target = {});

UiTab TabOfMapInPlay();
