// The eye over the map. Goes where it is asked to; fingers wait until it is there.
#pragma once

#include "base/tasks/task.h"
#include "engine/tween/tween.h"
#include "ui/views/world_view.h"

class MapCameraView : public WorldView {
public:
    void OnLinked() override;
    void OnLate() override;  // notes the area under the middle of the screen

private:
    void ShowTheme();
    void GoTo(Vec2 place);
    void GoToHint(GameEntity item);
    void ZoomTo(float zoom, double seconds);
    Task<> HoldUntilDone(Tween motion);

    Tween hintMove, move, zooming;
    Vec2 lastPlace;
};
