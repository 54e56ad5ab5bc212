// The loop of a game that is played as a numbered sequence of levels. The game must be an ILevelBasedGame.
#pragma once

#include "app/hub/fendral_service.h"
#include "ecs/feature.h"

// Each hook adds one system of the loop. A game overrides a hook to put a system of its own in that place.
class LevelFeatureHooks {
public:
    virtual ~LevelFeatureHooks() = default;

    virtual void AddTrackLevelStartedSystem(Feature& loop) const;
    virtual void AddLevelBlockAdsSystem(Feature& loop) const;
    virtual void AddCompletedLevelsUserDataSystem(Feature& loop) const;
    virtual void AddStartLevelSystem(Feature& loop) const;
    virtual void AddLevelFailedSystem(Feature& loop) const;
    virtual void AddLevelCompleteSystem(Feature& loop) const;
    virtual void AddLevelCheatsSystem(Feature&) const {}
};

class LevelFeature : public Feature {
public:
    explicit LevelFeature(const LevelFeatureHooks& hooks = {},
                          bool isFirstSession = The<FendralService>().IsFirstSession);

    // A game switch runs the systems once more after their tear-down. The loop sits that out, or it could block ads
    // again or schedule a popup that opens in the next game.
    void Execute();
    void TearDown();

private:
    bool isTornDown = false;
};
