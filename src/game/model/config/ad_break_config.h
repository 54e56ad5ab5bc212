// When interstitial ads are shown. A section of content/config/Trovara.json.
#pragma once

#include <string>
#include <vector>

#include "base/records/asset_ref.h"

// A declaration is enough, since the config holds only references to these records.
struct AdBreakData;

struct AdBreakConfig {
    // The leading :: names the global type. The member has the same name, and without the :: the
    // name would change its meaning inside the struct, which C++ does not allow. CurrentAdBreak
    // picks one entry from this list, and gives a null reference while it is empty.
    std::vector<AssetRef<::AdBreakData>> AdBreakData;
    float InterstitialTimeInterval = 0;
    int InterstitialCollectedItemsCount = 0;
    bool ProgressBasedInterstitialsEnabled = false;
    int InitialProgressInterstitialCollectedThreshold = 0;
    float InitialProgressInterstitialTimeInterval = 0;
    int InitialProgressInterstitialCollectedItemsInterval = 0;
    bool ProgressBasedInterstitialsFixMissingUserdataUntilFirstAd = false;
    // Handed over as one text; nothing here takes it apart.
    std::string InterstitialIntervalData;
    bool NewInterstitialIntervalLogicEnabled = false;

    // The index into AdBreakData. CurrentAdBreak clamps it: with three entries, -3 selects the
    // first and 7 the last.
    int AdBreakConfigVersionAndroid = 0;
    bool InterstitialFixEnabled = false;

    // Read and shown, but without an effect.
    int AdBreakConfigVersionIOS = 0;
};

// Ties each member to its name in the JSON. The name is a separate string, so renaming a member
// does not rename the key.
template <class F>
void Fields(F& f, AdBreakConfig& c) {
    f("AdBreakData", c.AdBreakData).Under("AdConfig");
    f("InterstitialTimeInterval", c.InterstitialTimeInterval).Remote();
    f("InterstitialCollectedItemsCount", c.InterstitialCollectedItemsCount).Remote();
    f("ProgressBasedInterstitialsEnabled", c.ProgressBasedInterstitialsEnabled).Remote();
    f("InitialProgressInterstitialCollectedThreshold", c.InitialProgressInterstitialCollectedThreshold).Remote();
    f("InitialProgressInterstitialTimeInterval", c.InitialProgressInterstitialTimeInterval).Remote();
    f("InitialProgressInterstitialCollectedItemsInterval", c.InitialProgressInterstitialCollectedItemsInterval)
        .Remote();
    f("ProgressBasedInterstitialsFixMissingUserdataUntilFirstAd",
      c.ProgressBasedInterstitialsFixMissingUserdataUntilFirstAd)
        .Remote();
    f("InterstitialIntervalData", c.InterstitialIntervalData).Remote();
    f("NewInterstitialIntervalLogicEnabled", c.NewInterstitialIntervalLogicEnabled).Remote();
    // Marked Remote, yet also WithoutEffect: CurrentAdBreak reads only the Android version.
    f("AdBreakConfigVersionIOS", c.AdBreakConfigVersionIOS).Under("Experiments").Remote().WithoutEffect();
    f("AdBreakConfigVersionAndroid", c.AdBreakConfigVersionAndroid).Remote();
    f("InterstitialFixEnabled", c.InterstitialFixEnabled).Remote();
}
