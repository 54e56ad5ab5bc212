// The starter pack. A section of content/config/Trovara.json.
#pragma once

#include "base/records/asset_ref.h"

struct StarterPackData;

struct StarterPackConfig {
    // The leading :: is needed because the member bears the name of its type, which would
    // otherwise hide the type inside the struct.
    AssetRef<::StarterPackData> StarterPackData;
    bool StarterPackEnabled = false;
};

template <class F>
void Fields(F& f, StarterPackConfig& c) {
    f("StarterPackData", c.StarterPackData).Under("Starter Pack");
    f("StarterPackEnabled", c.StarterPackEnabled).Under("Experiments").Remote();
}
