// The start-up steps that bring up tracking.
#pragma once

class Loading;

void CreateTracking(Loading& loading);    // the event builders; the facade exists from the first frame on
void ConnectAnalytics(Loading& loading);  // checks the kit and gives it the player's consent
void OpenTracking(Loading& loading);      // sends all that was tracked so far
