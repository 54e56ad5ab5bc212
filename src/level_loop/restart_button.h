// Starts the level again, after an interstitial.
#pragma once

#include "base/tasks/signal.h"
#include "base/tasks/task.h"
#include "ui/views/ui_view.h"

struct LevelMetaData;

class RestartButton : public UiView {
public:
    void Describe(Names& names) override { names("Restart", &RestartButton::Restart); }

    Signal<> OnInterstitialComplete;

protected:
    virtual void Restart(const Act& act);
    virtual void TrackLevelRestart(const LevelMetaData& data);

private:
    Task<> RestartAfterAd(Scope& scope, int attempt, Widget button);

    std::optional<int> restartedAttempt;  // each attempt is restarted at most once
};
