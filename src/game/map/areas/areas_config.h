// The clouds and the scenery of areas. A section of content/config/Trovara.json.
#pragma once

#include "base/records/asset_ref.h"

class Object;

struct AreasConfig {
    AssetRef<Object> CloudsTemplate;
    AssetRef<Object> CloudsBottomTemplate;
    AssetRef<Object> CloudsTopTemplate;
    AssetRef<Object> CloudsSideTemplate;  // for the right side; the left one mirrors it
    AssetRef<Object> CloudsFxTemplate;    // the shadows of clouds that pass over each area
    int AsyncAreaAwakeMaxFrames = 0;
    bool AreAnimatedObjectDisabledOnToyMap = false;
};

template <class F>
void Fields(F& f, AreasConfig& c) {
    f("CloudsTemplate", c.CloudsTemplate).Under("Clouds");
    f("CloudsBottomTemplate", c.CloudsBottomTemplate);
    f("CloudsTopTemplate", c.CloudsTopTemplate);
    f("CloudsSideTemplate", c.CloudsSideTemplate);
    f("CloudsFxTemplate", c.CloudsFxTemplate);
    f("AsyncAreaAwakeMaxFrames", c.AsyncAreaAwakeMaxFrames).Under("Async Loading");
    f("AreAnimatedObjectDisabledOnToyMap", c.AreAnimatedObjectDisabledOnToyMap).Under("Toy Map Animations").Remote();
}
