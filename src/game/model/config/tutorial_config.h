// The help that a new player gets. A section of content/config/Trovara.json.
#pragma once

#include "base/records/asset_ref.h"

struct TutorialData;

struct TutorialConfig {
    AssetRef<TutorialData> IntroTutorial;
    int TutorialNbHintedItems = 0;
    float TutorialPopupDelay = 0;
};

template <class F>
void Fields(F& f, TutorialConfig& c) {
    f("IntroTutorial", c.IntroTutorial).Under("Tutorials");
    f("TutorialNbHintedItems", c.TutorialNbHintedItems).Under("Tutorial");
    f("TutorialPopupDelay", c.TutorialPopupDelay);
}
