// The camera over the map. A section of content/config/Trovara.json.
#pragma once

#include "base/records/asset_ref.h"

struct CameraSettingsData;

struct CameraConfig {
    // Used unless the mode of the current map overrides it.
    AssetRef<CameraSettingsData> CameraSettings;
    // If true, zooming holds the place under the fingers or pointer, otherwise the screen's
    // middle.
    bool ZoomOnInputPosition = false;
    float WorldUiCameraZoom = 0;
};

template <class F>
void Fields(F& f, CameraConfig& c) {
    f("CameraSettings", c.CameraSettings).Under("Camera");
    f("ZoomOnInputPosition", c.ZoomOnInputPosition);
    f("WorldUiCameraZoom", c.WorldUiCameraZoom).Under("World Ui");
}
