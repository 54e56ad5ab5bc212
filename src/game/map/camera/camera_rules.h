// The limits of the map's camera. A zoom is half the visible height in world units, so a smaller value is closer.
#pragma once

#include "base/math/math.h"

struct CameraSettingsData;

// How much of each screen edge is covered, by the bottom panel or a notch, as a fraction of the width or height.
struct Covered {
    float Left = 0, Bottom = 0, Right = 0, Top = 0;
};

struct MapSight {
    Vec2 Screen;  // in pixels
    Covered Edges;

    float Aspect() const { return Screen.X / Screen.Y; }
    // The part of the world that is visible and uncovered from this position.
    Rect From(Vec2 at, float zoom) const;
};

// Clamps the camera's position so that nothing outside `area` is visible. If the area is too narrow it stands in the
// middle, and if it is too low the view is aligned with its lower edge.
Vec2 KeptInside(Vec2 at, float zoom, const MapSight& sight, const Rect& area);

struct ZoomLimits {
    float Nearest = 0, Farthest = 0;
    friend bool operator==(const ZoomLimits&, const ZoomLimits&) = default;
};
float Limited(float zoom, const ZoomLimits& limits);  // if the limits cross, Nearest wins

// The authored limit for a screen of this size.
float FarthestZoom(const CameraSettingsData& settings, Vec2 screen);
// The limit for this area: the authored one if `asAuthored`, otherwise what the area's smaller side allows. Nothing
// beyond the area is seen, unless a wide screen would then show less than `LeastSeenHeight` of it.
constexpr float LeastSeenHeight = 6.5f;
float FarthestZoom(const CameraSettingsData& settings, const MapSight& sight, const Rect& area, bool asAuthored);

// The fraction of the inertia's speed that remains after this time. The map stops within half a second.
float GlideLeftAfter(float seconds);
