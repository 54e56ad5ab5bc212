// The start-up's loaders of this layer; each stands in the list beside main.
#pragma once

#include "app/startup/loader.h"

// The hub and what it needs; from the next frame on it runs.
void InitFendral(Loading& loading);

// Shows the splash screen. Its pictures are loaded on demand, like all of the interface.
void LoadKeyedAssets(Loading& loading);

void InitAppInstall(Loading& loading);
void InitFirstSession(Loading& loading);
void InitSessionService(Loading& loading);

void InitAppSystems(Loading& loading);

void DisableSplashScreen(Loading& loading);  // the loading bar is full from now on
void DestroyTempSplashScreen(Loading& loading);
