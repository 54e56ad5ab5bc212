// How the camera may look at a map. A zoom is half the height that is seen, in world units; nearer is less.
#pragma once

#include "base/math/math.h"

struct CameraSettingsData;

// What lies over the edges of the screen, as parts of its width and height: the panel, a phone's notch.
struct Covered {
    float Left = 0, Bottom = 0, Right = 0, Top = 0;
};

struct MapSight {
    Vec2 Screen;  // in pixels
    Covered Edges;

    float Aspect() const { return Screen.X / Screen.Y; }
    // What the player really sees of the world from here.
    Rect From(Vec2 at, float zoom) const;
};

// From here the camera comes so far that nothing beyond the area is seen. Where the area is too small for that, its
// lower left corner decides.
Vec2 KeptInside(Vec2 at, float zoom, const MapSight& sight, const Rect& area);

struct ZoomLimits {
    float Nearest = 0, Farthest = 0;
    friend bool operator==(const ZoomLimits&, const ZoomLimits&) = default;
};
float Limited(float zoom, const ZoomLimits& limits);  // where they cross, the nearest holds

// As authored, for a screen of this size.
float FarthestZoom(const CameraSettingsData& settings, Vec2 screen);
// For this area: as authored where the mode insists on that, else as its smaller side allows; never so far that a wide
// window would see beyond it.
float FarthestZoom(const CameraSettingsData& settings, Vec2 screen, const Rect& area, bool asAuthored);

// What is left of a glide's speed after so long: the map comes to rest within half a second.
float GlideLeftAfter(float seconds);
