// Answers a wrong tap with a sound and a mark on the map, unless a tutorial is speaking.
#pragma once

#include "ecs/contexts.h"
#include "ecs/subscriptions.h"
#include "ui/views/world_view.h"

class WrongTapViewSpawner {
public:
    void Initialise(GameContext& game);

private:
    Subscriptions listeners;
};

// The mark of a wrong tap. It keeps the same size on the screen at any zoom.
class WrongTapView : public WorldView {
public:
    void OnLinked() override;

private:
    void FitToZoom();
};
