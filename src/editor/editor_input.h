// Turns the mouse and the keys into clicks, drags and shortcuts. Panning and zooming are the game's own.
#pragma once

#include <optional>

#include "base/tasks/signal.h"
#include "engine/input/pointers.h"
#include "game/map/camera/camera_service.h"

class BaseLevelEditorLDElement;

// Drags the marker on its object.
class LevelEditorElementInputHandler : public Component, public PointerListener {
public:
    explicit LevelEditorElementInputHandler(BaseLevelEditorLDElement& marker) : marker(marker) {}

    bool OnPointerDown(const PointerEvent& event) override;
    bool OnPointerUp(const PointerEvent& event) override;
    bool OnBeginDrag(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnEndDrag(const PointerEvent& event) override;
    void OnDisabled() override { cameraLock.reset(); }

private:
    BaseLevelEditorLDElement& marker;
    std::optional<CameraLock> cameraLock;
    Vec2 grip;  // from the pointer to the marker, in the world
};

// The mouse in one frame.
struct MouseState {
    struct Button {
        bool WentDown = false, WentUp = false;
    };
    Button Left, Right;
    Vec2 Position;  // in pixels
    bool IsOverUi = false;
    double Time = 0;
};

// Each of the four click detectors is polled once a frame, and answers whether its gesture has just happened. The mouse
// rests while it slips (see Input), so the distances below only have to tell rest from a drag.

struct ClickEvent {
    double MaxClickDuration = 0.2;
    float MaxMoveDistance = 2;
    bool AllowUiClicks = false;
    bool Poll(const MouseState& mouse);

    std::optional<MouseState> Press;
};

struct DoubleClickEvent {
    bool RightClick = false, AllowUiClicks = false;
    double DoubleClickWindow = 0.3;
    bool Poll(const MouseState& mouse);

    double LastRelease = -1;
};

// The end of a drag.
struct MouseReleasedEvent {
    float MinMoveDistance = 0.5f;
    bool AllowOverUi = false;
    bool Poll(const MouseState& mouse);

    std::optional<Vec2> Press;
};

struct RightClickEvent {
    bool AllowUiClicks = false;
    bool Poll(const MouseState& mouse) const { return mouse.Right.WentDown && (AllowUiClicks || !mouse.IsOverUi); }
};

// The frontmost marker that takes a click at this place, or null.
BaseLevelEditorLDElement* MarkerAt(Vec2 world);

class LevelEditorInputSystem {
public:
    void Execute(const Input& input);

private:
    MouseState ReadMouse(const Input& input);

    ClickEvent click{.MaxClickDuration = 0.5};  // a hand on a mouse is slower than the default allows
    MouseReleasedEvent dragEnd;
    RightClickEvent rightClick;
    DoubleClickEvent doubleRightClick{.RightClick = true};
    bool wasRightDown = false;
};
