// The lantern booster, in content/config/TrovaraLanternBooster.json.
#pragma once

#include <algorithm>

#include "base/math/math.h"

struct TrovaraLanternBoosterConfig {
    bool IsLanternBoosterEnabled = false;
    Vec2 LanternViewportPosition;          // the middle of the light, from 0 to 1
    float LanternDuration = 0;             // whole seconds
    float LanternDiminishDelay = 0;        // seconds before the light begins to shrink
    float LanternMaxNormalizedRadius = 0;  // the light's diameter as a fraction of UprightWidth
    float LanternMinNormalizedRadius = 0;
    float LanternMinCameraZoom = 0;  // the zoom range while it burns
    float LanternMaxCameraZoom = 0;
    float LanternInitialCameraZoomDuration = 0;
    float LanternCollectableHighlightShine = 0;  // from 0 to 1
    Color LanternCollectableHighlightColor;
    Color LanternOutlineColor;
    Color LanternOutlineColorOnGreyMaps;  // dark, because only brightness is seen there and the light is pale
    bool LanternDisableInstantlyOnComplete = false;  // lit items stop glowing at once when it runs out
};

// The light is measured by the width of an upright screen, so that it does not fill a landscape one of that height.
constexpr float UprightWidth(Vec2 screen) { return std::min(screen.X, screen.Y * 9 / 16); }

template <class F>
void Fields(F& f, TrovaraLanternBoosterConfig& c) {
    f("IsLanternBoosterEnabled", c.IsLanternBoosterEnabled);
    f("LanternViewportPosition", c.LanternViewportPosition);
    f("LanternDuration", c.LanternDuration);
    f("LanternDiminishDelay", c.LanternDiminishDelay);
    f("LanternMaxNormalizedRadius", c.LanternMaxNormalizedRadius);
    f("LanternMinNormalizedRadius", c.LanternMinNormalizedRadius);
    f("LanternMinCameraZoom", c.LanternMinCameraZoom);
    f("LanternMaxCameraZoom", c.LanternMaxCameraZoom);
    f("LanternInitialCameraZoomDuration", c.LanternInitialCameraZoomDuration);
    f("LanternCollectableHighlightShine", c.LanternCollectableHighlightShine);
    f("LanternCollectableHighlightColor", c.LanternCollectableHighlightColor);
    f("LanternOutlineColor", c.LanternOutlineColor);
    f("LanternOutlineColorOnGreyMaps", c.LanternOutlineColorOnGreyMaps);
    f("LanternDisableInstantlyOnComplete", c.LanternDisableInstantlyOnComplete);
}
