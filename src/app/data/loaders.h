// The start-up's steps for what the player owns.
#pragma once

class Loading;

void CreateUserData(Loading& loading);
void LoadUserData(Loading& loading);  // what earlier versions kept differently is put in order first
