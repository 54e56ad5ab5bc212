// The night mode. A section of content/config/Trovara.json.
#pragma once

#include "base/math/math.h"
#include "base/records/asset_ref.h"

// Needed only for the reference in DebugNightMap, so the map's own header is not included.
struct MapData;

struct NightModeConfig {
    bool IsNightModeEnabled = false;
    int NightModeUnlockMapsCount = 0;
    int NightModeSurfacingPopupCollectInterval = 0;
    int NightModeSurfacingPopupMaxOccurs = 0;
    // Easily confused with NightModeOverlayColor below, which has no effect.
    Color NightUIColorOverlay;

    // Read and shown, but without an effect.
    AssetRef<MapData> DebugNightMap;
    Color NightModeOverlayColor;
};

// The order here differs from that of the members, which does no harm because each line joins a
// name to its member. The first three fields are marked Remote.
template <class F>
void Fields(F& f, NightModeConfig& c) {
    f("IsNightModeEnabled", c.IsNightModeEnabled).Under("Night Mode").Remote();
    f("NightModeUnlockMapsCount", c.NightModeUnlockMapsCount).Remote();
    f("NightModeSurfacingPopupCollectInterval", c.NightModeSurfacingPopupCollectInterval).Remote();
    f("NightModeSurfacingPopupMaxOccurs", c.NightModeSurfacingPopupMaxOccurs);
    f("DebugNightMap", c.DebugNightMap);
    f("NightModeOverlayColor", c.NightModeOverlayColor);
    f("NightUIColorOverlay", c.NightUIColorOverlay);
}
