// Sends players to the store: to rate the game, or to update it.
#pragma once

#include <string>

#include "base/tasks/task.h"

class AppRatingService {
public:
    // The store asks by itself, if it likes to. Where it does not, and the caller wants, its page opens. Either way the
    // player was asked.
    Task<> RateOrganically(Scope& scope, std::string trigger, bool doStoreFallback = false);
    bool IsAppRated() const;

    void RateUserInitiated(std::string trigger);
    void UpdateApp();
};
