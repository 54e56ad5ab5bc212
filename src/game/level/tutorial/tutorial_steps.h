// What the steps of a tutorial do: a small function for each.
#pragma once

#include <optional>

#include "base/tasks/task.h"
#include "game/level/tutorial/tutorial_records.h"
#include "game/map/camera/camera_service.h"

// All that a running tutorial holds. With it the locks, the dark and the pointing hand are gone.
class Lesson {
public:
    explicit Lesson(const TutorialData& tutorial);
    ~Lesson();
    Lesson(const Lesson&) = delete;
    Lesson& operator=(const Lesson&) = delete;

    TutorialShown& Shown() const { return screen.Get<TutorialShown>(); }
    void Say(const TutorialStep& step);

    std::optional<CameraLock> Lock;
    GameEntity Focused;  // the item that the player was led to

    // When the words came. What the player does from then on counts, also before somebody waits for it.
    struct {
        int Found = 0;
        Vec2 Place;
        float Zoom = 0;
    } Before;

private:
    const TutorialData& tutorial;
    GameEntity screen;
};

Task<> PlayStep(Scope& tutorial, Lesson& lesson, const TutorialStep& step);
