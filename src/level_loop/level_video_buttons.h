// The buttons of the bottom strip that are paid with a video: a hint, and skipping the level.
#pragma once

#include "base/tasks/task.h"
#include "level_loop/bottom_ui.h"

struct LevelMetaData;

class LevelVideoButton : public BottomUiButton {
protected:
    explicit LevelVideoButton(const char* adLocation) : adLocation(adLocation) {}

    void OnLinked() override;
    void UpdateVisibility();

    virtual bool IsOffered() const { return true; }  // asked only while the level is not failed
    virtual void Reward() = 0;                       // called only if the attempt that asked is still in play

private:
    Task<> WatchVideo(Scope& scope);

    const char* const adLocation;
    bool isWatching = false;
};

// Restarts the level with the record LevelHint set. What the hint shows is up to the game.
class LevelHintView : public LevelVideoButton {
public:
    LevelHintView() : LevelVideoButton("level_hint") {}

private:
    void OnLinked() override;
    bool IsOffered() const override;
    void Reward() override;
};

class LevelSkipView : public LevelVideoButton {
public:
    LevelSkipView() : LevelVideoButton("level_skip") {}

protected:
    virtual void TrackLevelSkip(const LevelMetaData& data);

private:
    void Reward() override;
};
