// The start-up loaders of this layer. They are listed in src/program/loaders.cpp.
#pragma once

#include "app/loading/loader.h"

// Creates the hub and its dependencies. The hub runs from the next frame on.
void InitFendral(Loading& loading);

// Shows the splash screen. Its pictures are loaded on demand, like all of the interface.
void LoadKeyedAssets(Loading& loading);

void InitAppInstall(Loading& loading);
void InitFirstSession(Loading& loading);
void InitSessionService(Loading& loading);

void InitAppSystems(Loading& loading);

void DisableSplashScreen(Loading& loading);  // also fills the loading bar
void DestroyTempSplashScreen(Loading& loading);
