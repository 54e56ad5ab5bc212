// The systems that send the events of level_events.h: where each map was opened, what was found and how it ended.
#pragma once

#include "base/tasks/scope.h"
#include "ecs/reactive.h"

// Reports each paid interstitial, video and banner to analytics. The publisher's ad manager reports it once more.
class InitializeTrackingCustomAdImpressionSystem {
public:
    void Initialise();

private:
    Scope life{"ad impressions"};
};

// Lets other services ask for the number of completed worlds as the player's highest level.
class ShareMaxLevelSystem {
public:
    void Initialise();

private:
    Scope life{"highest level"};
};

// Saves the versions of the app and of the framework with the player's data.
class InitializeTrackingUserDataSystem {
public:
    void Initialise();
};

// Calls SetupLevelTrackingInfo for each map that is opened.
class SetupLevelTrackingSystem : public Reactive {
public:
    SetupLevelTrackingSystem();
};

class TrackLevelStartSystem : public Reactive {
public:
    TrackLevelStartSystem();
};

// Reports an unlocked area as a new level start on the same map.
class TrackUnlockedAreaSystem : public Reactive {
public:
    TrackUnlockedAreaSystem();
};

class TrackCollectSystem : public Reactive {
public:
    TrackCollectSystem();
};

// Must run before the counters of the round are reset.
class TrackLevelEndSystem : public Reactive {
public:
    TrackLevelEndSystem();
};
