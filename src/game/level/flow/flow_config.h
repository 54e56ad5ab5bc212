// The popups before, during and after a map. A section of content/config/Trovara.json.
#pragma once

#include "base/records/asset_ref.h"

// Holds the settings of these popups and binds each one to a named config entry. By their defaults
// the switches are off and the delays are zero.
struct AreaData;

// A new setting needs a line in Fields as well, or the config cannot reach it.
struct FlowConfig {
    bool EnableTapToPlayOnFirstLaunch = false;

    float PopupNextAreaUnlockedOpenDelay = 0;
    int AreaUnlockStayButtonMinAreaUnlocks = 0;
    int AreaUnlockStayButtonMinCompletedMaps = 0;

    AssetRef<AreaData> RateMeAreaUnlock;
    int RateMeDelaySeconds = 0;

    bool SpecialHardPopupEnabled = false;
    int SpecialHardPopupOnMapNumber = 0;
    int SpecialHardPopupOnAreaNumber = 0;
};

// The keys repeat the names of the members. Changing one here cuts it off from the values that are
// stored under the old key.
template <class F>
void Fields(F& f, FlowConfig& c) {
    f("EnableTapToPlayOnFirstLaunch", c.EnableTapToPlayOnFirstLaunch).Under("MainMenu").Remote();
    f("PopupNextAreaUnlockedOpenDelay", c.PopupNextAreaUnlockedOpenDelay).Under("Popups");
    f("AreaUnlockStayButtonMinAreaUnlocks", c.AreaUnlockStayButtonMinAreaUnlocks).Remote();
    f("AreaUnlockStayButtonMinCompletedMaps", c.AreaUnlockStayButtonMinCompletedMaps).Remote();
    f("RateMeAreaUnlock", c.RateMeAreaUnlock).Under("Rate Me");
    f("RateMeDelaySeconds", c.RateMeDelaySeconds);
    f("SpecialHardPopupEnabled", c.SpecialHardPopupEnabled).Under("Experiments").Remote();
    f("SpecialHardPopupOnMapNumber", c.SpecialHardPopupOnMapNumber).Remote();
    f("SpecialHardPopupOnAreaNumber", c.SpecialHardPopupOnAreaNumber).Remote();
}
