// Sends players to the store: to rate the game, or to update it.
#pragma once

#include <string>

#include "base/tasks/task.h"

class AppRatingService {
public:
    // Requests the store's own rating dialog. If the store declines and `doStoreFallback` is set, the store page opens.
    // In each case, also where there is no store, the player counts as asked.
    Task<> RateOrganically(Scope& scope, std::string trigger, bool doStoreFallback = false);
    bool IsAppRated() const;

    void RateUserInitiated(std::string trigger);
    void UpdateApp();
};
