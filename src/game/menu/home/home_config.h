// The home screen and its tabs. A section of content/config/Trovara.json.
#pragma once

#include "base/records/asset_ref.h"

struct MainMenuData;

struct HomeConfig {
    bool PreloadFirstPageIcons = false;
    int PreloadFirstPageIconsCount = 0;
    AssetRef<::MainMenuData> MainMenuData;
    int MainMenuTabsConfigVersion = 0;
    int ChallengesTabExperimentVersion = 0;  // above 0, the challenges of each mode have a page of their own
};

template <class F>
void Fields(F& f, HomeConfig& c) {
    f("PreloadFirstPageIcons", c.PreloadFirstPageIcons).Under("Preload");
    f("PreloadFirstPageIconsCount", c.PreloadFirstPageIconsCount);
    f("MainMenuData", c.MainMenuData).Under("MainMenu");
    f("MainMenuTabsConfigVersion", c.MainMenuTabsConfigVersion).Remote();
    f("ChallengesTabExperimentVersion", c.ChallengesTabExperimentVersion).Under("Challenges UI Experiment").Remote();
}
