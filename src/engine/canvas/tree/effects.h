// Rarely used visual effects, stored outside Node. They apply to everything that is painted for a widget.
#pragma once

#include <optional>
#include <vector>

#include "base/math/curve.h"
#include "base/math/math.h"
#include "engine/draw/quad.h"

namespace canvas {

struct Effects {
    float Grey = 0, White = 0;
    float Outline = 0;
    Color OutlineColor;
    std::optional<Gradient> Colours;
    float Degrees = 90;
    std::optional<Rect> Hole;
    float HoleRadius = 0, HoleSoftness = 0;
    std::vector<Quad> Quads;
};

}  // namespace canvas
