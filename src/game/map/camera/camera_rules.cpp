/*
 * Computes what the camera may show, from plain values and without any game state. The uncovered
 * part of the screen is the basis: positions are clamped so that it stays within the area, and the
 * farthest zoom is derived from its width.
 */
#include "game/map/camera/camera_rules.h"

#include "game/model/modes/camera_settings_data.h"

namespace {

// Like std::clamp, but `least` wins if the bounds cross.
float Between(float least, float most, float value) { return std::max(std::min(value, most), least); }

}  // namespace

Rect MapSight::From(Vec2 at, float zoom) const {
    const Vec2 size{2 * zoom * Aspect(), 2 * zoom};
    const Rect all = Rect::Around(at, size);
    return {all.Min + size * Vec2{Edges.Left, Edges.Bottom}, all.Max - size * Vec2{Edges.Right, Edges.Top}};
}

Vec2 KeptInside(Vec2 at, float zoom, const MapSight& sight, const Rect& area) {
    // Clamps to fixed bounds. Correcting by the overshoot would round differently each frame and make the camera jitter
    // at the edge.
    const Rect seen = sight.From({}, zoom);
    // With the camera at the origin, the seen edges are offsets from it. An area from -5 to 5 and
    // a view reaching 2.5 to each side allow X from -2.5 to 2.5.
    const Vec2 least = area.Min - seen.Min, most = area.Max - seen.Max;
    const float across = least.X > most.X ? (least.X + most.X) / 2 : std::clamp(at.X, least.X, most.X);
    return {across, Between(least.Y, most.Y, at.Y)};
}

float Limited(float zoom, const ZoomLimits& limits) { return Between(limits.Nearest, limits.Farthest, zoom); }

float FarthestZoom(const CameraSettingsData& settings, Vec2 screen) {
    const bool isWide =
        settings.UseCustomMaxZoomOutForDeviceSizeWh && screen.X / screen.Y >= settings.WhRateMinIfCustomMaxZoom;
    return isWide ? settings.MaxZoomOutIfDeviceWh : settings.MaxZoomOut;
}

float FarthestZoom(const CameraSettingsData& settings, const MapSight& sight, const Rect& area, bool asAuthored) {
    const float wanted = asAuthored ? FarthestZoom(settings, sight.Screen) : std::min(area.Width(), area.Height()) / 2;
    // Sight grows in proportion to zoom, so the width seen at zoom 1 gives the zoom at which the
    // area's sides are reached.
    const float withinSides = area.Width() / sight.From({}, 1).Width();
    return std::min(wanted, std::max(withinSides, std::min(LeastSeenHeight, area.Height()) / 2));
}

// The exponent counts sixtieths of a second, so the result does not depend on how the time is
// split into frames.
float GlideLeftAfter(float seconds) { return std::pow(0.7225f, 60 * seconds); }
