// The swipe-back gesture: dragging a closable screen to the right reveals the one below.
#pragma once

#include <cstdint>

#include "base/tasks/signal.h"
#include "ecs/entity.h"

class ModalStageView;
struct Touching;

class BackAreaView {
public:
    explicit BackAreaView(ModalStageView& screen);

private:
    void Hear(const Touching& touching);
    void Begin(const Touching& touching);
    void Follow(const Touching& touching);
    void End();

    ModalStageView& screen;
    GameEntity below;
    bool isSwiping = false;
    float start = 0, way = 0;  // `way` is the progress, from 0 to 1
    float lastStep = 0;
    std::int64_t lastFrame = 0;
    Connection touches;
};
