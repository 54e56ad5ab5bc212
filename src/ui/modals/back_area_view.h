// The swipe-back gesture: dragging a closable screen to the right reveals the one below. A template with
// DragAxis=Vertical in its first line is dragged downwards instead.
#pragma once

#include <cstdint>

#include "base/math/math.h"
#include "base/tasks/signal.h"
#include "ecs/entity.h"

class ModalStageView;
struct TouchEvent;

enum class DragAxis { Horizontal, Vertical };

class BackAreaView {
public:
    explicit BackAreaView(ModalStageView& screen);

private:
    void Hear(const TouchEvent& touching);
    void Begin(const TouchEvent& touching);
    void Follow(const TouchEvent& touching);
    void End(bool isCancelled);
    float Along(Vec2 vector) const { return axis == DragAxis::Horizontal ? vector.X : -vector.Y; }

    ModalStageView& screen;
    DragAxis axis = DragAxis::Horizontal;
    GameEntity below;
    bool isSwiping = false;
    float start = 0, way = 0;  // `way` is the progress, from 0 to 1
    float lastStep = 0;
    std::int64_t lastFrame = 0;
    Connection touches;
};
