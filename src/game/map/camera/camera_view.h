// The view of the map's camera. It animates requested moves and locks touch input until they finish.
#pragma once

#include "base/tasks/task.h"
#include "engine/tween/tween.h"
#include "ui/views/world_view.h"

class TrovaraCameraView : public WorldView {
public:
    void OnLinked() override;
    void OnLate() override;  // updates CurrentAreaId

private:
    void ShowTheme();
    void GoTo(Vec2 place);
    void GoToHint(GameEntity item);
    void ZoomTo(float zoom, double seconds);
    Task<> HoldUntilDone(Tween motion);

    Tween hintMove, move, zooming;
    Vec2 lastPlace;
};
