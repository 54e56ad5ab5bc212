// The start-up loaders for the player's data.
#pragma once

class Loading;

void CreateUserData(Loading& loading);
void LoadUserData(Loading& loading);  // migrates the data of earlier versions first
