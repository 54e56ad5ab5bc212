// The implementation of the tutorial steps, one small function for each.
#pragma once

#include <optional>

#include "base/tasks/task.h"
#include "game/level/tutorial/tutorial_records.h"
#include "game/map/camera/camera_service.h"

// The state of a running tutorial. Destroying it removes the locks, the dark overlay and the hand.
class Lesson {
public:
    explicit Lesson(const TutorialData& tutorial);
    ~Lesson();
    Lesson(const Lesson&) = delete;
    Lesson& operator=(const Lesson&) = delete;

    TutorialShown& Shown() const { return screen.Get<TutorialShown>(); }
    void ShowText(const TutorialStepData& step);

    std::optional<CameraLock> Lock;
    GameEntity Focused;  // the item that the player was led to

    // A snapshot from when the current text appeared. Waiting steps compare against it, so actions made before the wait
    // began also count.
    struct {
        int Found = 0;
        Vec2 Place;
        float Zoom = 0;
    } Before;

private:
    const TutorialData& tutorial;
    GameEntity screen;
};

Task<> PlayStep(Scope& tutorial, Lesson& lesson, const TutorialStepData& step);
