// The start-up of the ads, in its order, and what else they add to the program.
#pragma once

#include "base/tasks/task.h"

class Loading;
class Registry;

// Provide one before the start-up to replace all providers by DebugAds.
struct UseDebugAds {};

void CreateAds(Loading& loading);
void SetBannerBackground(Loading& loading);  // uses the theme's colour
Task<> ShowAppOpenAds(Loading& loading);     // holds the splash screen while the ad loads, and shows one on each return
Task<> InitAds(Loading& loading);            // shows the banner once the game is ready

void RegisterAds(Registry& registry);
