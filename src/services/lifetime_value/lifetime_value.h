// The total that the player has spent, which is reported for marketing.
#pragma once

class Loading;

void IncreaseLifetimeValue(float amount);  // `amount` is the price of a purchase
void ReportLifetimeValue(Loading& loading);
