// Tells the player when nothing is being saved, as on a full disk.
#pragma once

class Loading;

void InitSaveWarning(Loading& loading);
