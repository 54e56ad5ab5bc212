// What a player has spent so far, for those who decide where we advertise.
#pragma once

class Loading;

void IncreaseLifetimeValue(float amount);  // by the price of what was bought
void ReportLifetimeValue(Loading& loading);
