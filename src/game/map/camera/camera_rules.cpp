#include "game/map/camera/camera_rules.h"

#include "game/content/camera_settings_data.h"

namespace {

// How far to go so that what is seen lies within the area, along one axis.
float WayInto(float areaMin, float areaMax, float seenMin, float seenMax) {
    if (seenMin < areaMin) return areaMin - seenMin;
    if (seenMax > areaMax) return std::max(areaMax - seenMax, areaMin - seenMin);
    return 0;
}

}  // namespace

Rect MapSight::From(Vec2 at, float zoom) const {
    const Vec2 size{2 * zoom * Aspect(), 2 * zoom};
    const Rect all = Rect::Around(at, size);
    return {all.Min + size * Vec2{Edges.Left, Edges.Bottom}, all.Max - size * Vec2{Edges.Right, Edges.Top}};
}

Vec2 KeptInside(Vec2 at, float zoom, const MapSight& sight, const Rect& area) {
    const Rect seen = sight.From(at, zoom);
    return at + Vec2{WayInto(area.Min.X, area.Max.X, seen.Min.X, seen.Max.X),
                     WayInto(area.Min.Y, area.Max.Y, seen.Min.Y, seen.Max.Y)};
}

float Limited(float zoom, const ZoomLimits& limits) {
    return std::max(std::min(zoom, limits.Farthest), limits.Nearest);
}

float FarthestZoom(const CameraSettingsData& settings, Vec2 screen) {
    const bool isWide =
        settings.UseCustomMaxZoomOutForDeviceSizeWh && screen.X / screen.Y >= settings.WhRateMinIfCustomMaxZoom;
    return isWide ? settings.MaxZoomOutIfDeviceWh : settings.MaxZoomOut;
}

float FarthestZoom(const CameraSettingsData& settings, Vec2 screen, const Rect& area, bool asAuthored) {
    const float wanted = asAuthored ? FarthestZoom(settings, screen) : std::min(area.Width(), area.Height()) / 2;
    return std::min(wanted, area.Width() / 2 * screen.Y / screen.X);
}

float GlideLeftAfter(float seconds) { return std::pow(0.7225f, 60 * seconds); }
