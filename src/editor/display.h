// How the editor shows the map: the camera, the borders around the loaded areas, and the toolbar's three switches.
#pragma once

#include "base/tasks/signal.h"
#include "engine/scene/object.h"
#include "engine/tween/tween.h"

class LevelEditor;

class LevelEditorDisplay {
public:
    explicit LevelEditorDisplay(const LevelEditor& editor) : editor(editor) {}

    Signal<bool> OnMasksVisibilityChanged, OnEffectsVisibilityChanged, OnStaticLevelActivityChanged;

    void SetMasksVisible(bool isVisible);
    void SetEffectsActive(bool isActive);
    void SetStaticLevel(bool animationsRun);
    bool AreMasksVisible() const { return masksVisible; }
    bool AreEffectsActive() const { return isEffectsActive; }
    bool AreAnimationsActive() const { return isAnimationsActive; }

    void ShowLoadedAreas();  // applies the switches to them, and moves the camera and the borders there

    void MoveCamera(Vec2 position, double seconds);
    void StopCamera() { moveCameraTween.Kill(); }
    bool IsCameraMoving() const { return moveCameraTween.IsPlaying(); }

private:
    void ApplySwitches();
    void SetupCamera(const Rect& areas, const Rect& start);
    void CreateMapBorders(const Rect& inner);

    const LevelEditor& editor;
    Scope life{"level editor display"};
    ObjectRef borders;
    bool masksVisible = true, isEffectsActive = true, isAnimationsActive = true;
    Tween moveCameraTween;
};
