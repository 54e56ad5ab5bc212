// An invisible mask. Items can be set to show only inside or only outside it.
#pragma once

#include "ui/views/world_view.h"

struct LevelMaskInfo;

class MaskView : public WorldView {
public:
    void OnLinked() override;

    // For the level editor, where a mask has no entity. Only there is its collider on.
    void Setup(const LevelMaskInfo& mask);  // applies its angle and scale
    void SetAngle(float degrees) { Owner().SetLocalAngle(degrees); }
    void SetScale(float x, float y) { Owner().SetLocalScale(Vec3{x, y, 1}); }
    void SetColor(Color color);   // shows the mask's shape in this colour
    void SetShown(bool isShown);  // switches that shape and the collider; the mask keeps cutting

private:
    void Place();
    Object& Highlight();
};
