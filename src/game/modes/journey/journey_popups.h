// The journey's popups: those that open a day, those that end it, the upgrades and the next restaurant.
#pragma once

class Registry;

void RegisterJourneyPopups(Registry& registry);
