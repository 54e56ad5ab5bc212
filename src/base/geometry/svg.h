// Drawings as plain shapes, y up: for paths along which things move, and for places that are drawn rather than typed.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/geometry/spline.h"
#include "base/math/math.h"

struct SvgShape {
    std::string Id;
    bool HasFill = false, HasStroke = false;
    Color Fill{0, 0, 0, 0}, Stroke{0, 0, 0, 0};
    float StrokeWidth = 0;
};
struct SvgPath : SvgShape {
    std::vector<Vec2> Points;
    bool IsClosed = false;
};
struct SvgRect : SvgShape {
    Vec2 Position, Size;
    float Rotation = 0;  // degrees, as written
};
struct SvgEllipse : SvgShape {  // circles, too
    Vec2 Position, Radius;
};

struct SvgDrawing {
    float Width = 0, Height = 0;
    std::vector<SvgPath> Paths;
    std::vector<SvgRect> Rects;
    std::vector<SvgEllipse> Circles, Ellipses;
};

// Curves become so many points for each unit. Places are scaled, sizes are as written. A drawing that is broken or
// lacks a number throws an Error that names it.
SvgDrawing ReadSvg(std::string_view text, float pointsPerUnit = 1, float scale = 1);

// What a path's "d" says in M, L, H, V, C and Z; all other commands are left out.
SvgPath ReadSvgPath(std::string_view d, float pointsPerUnit = 1, float scale = 1);

// The same as a path to move along, without the loss: y stays down and every command must be one of these. Nothing,
// when it is no such path.
std::optional<Spline> ReadPath(std::string_view d);
