// The compass booster. A section of content/config/Trovara.json.
#pragma once

#include "base/math/math.h"

struct CompassConfig {
    Vec2 CompassViewportPosition;
    // The default of 0 is no usable setting: this is the one field here that is marked Positive.
    float CompassDuration = 0;
    // A float although it counts finds, so take care when comparing it for equality.
    float CompassUnlockCollectCount = 0;
    float CompassTargetMaxDistance = 0;
    float CompassMinScale = 0;
    float CompassMaxScale = 0;
    float CompassMinScaleCameraZoom = 0;
    float CompassMaxScaleCameraZoom = 0;
};

// Only the duration and the unlock count are marked Remote. The position, distance, scales and
// zooms are not.
template <class F>
void Fields(F& f, CompassConfig& c) {
    f("CompassViewportPosition", c.CompassViewportPosition).Under("Compass");
    f("CompassDuration", c.CompassDuration).Remote().Positive();
    f("CompassUnlockCollectCount", c.CompassUnlockCollectCount).Remote();
    f("CompassTargetMaxDistance", c.CompassTargetMaxDistance);
    f("CompassMinScale", c.CompassMinScale);
    f("CompassMaxScale", c.CompassMaxScale);
    f("CompassMinScaleCameraZoom", c.CompassMinScaleCameraZoom);
    f("CompassMaxScaleCameraZoom", c.CompassMaxScaleCameraZoom);
}
