// Registers the popup that covers the game while the device is offline.
#pragma once

class Interface;
class Loading;

void AddReachabilityPopup(Interface& interface);

// Starts to watch whether the device is online.
void InitReachability(Loading& loading);
