// Reads SVG files as plain shapes with y up, for motion paths and for positions authored in a drawing tool.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/geometry/bezier_spline.h"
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

struct SvgData {
    float Width = 0, Height = 0;
    std::vector<SvgPath> Paths;
    std::vector<SvgRect> Rects;
    std::vector<SvgEllipse> Circles, Ellipses;
};

// Curves are flattened to `pointsPerUnit` points per unit of length. Positions are scaled, sizes are not. Throws an
// Error that names the fault if the drawing is malformed or lacks a number.
SvgData ReadSvg(std::string_view text, float pointsPerUnit = 1, float scale = 1);

// Parses the "d" attribute of a path. Commands other than M, L, H, V, C and Z are skipped.
SvgPath ReadSvgPath(std::string_view d, float pointsPerUnit = 1, float scale = 1);

// Parses a "d" attribute into a spline, without flattening and with y still pointing down. Returns nullopt if the text
// is malformed or uses any other command.
std::optional<BezierSpline> ReadPath(std::string_view d);
