// A post-processing effect of a mode, such as black and white or night.
#pragma once

#include <vector>

#include "base/records/asset_ref.h"
#include "engine/draw/color_grade.h"

struct MapData;
struct WorldData;

struct PostEffect {
    ColorGrade Grade;
    float Blur = 0;            // its standard deviation on a screen 1080 wide, up to 15
    bool ShowsLights = false;  // the lamps, windows and fires of the scenery glow
    friend bool operator==(const PostEffect&, const PostEffect&) = default;
};

struct PostEffectData {
    struct VolumeOverride {
        AssetRef<WorldData> WorldDataRef;
        PostEffect VolumeProfile;
    };
    PostEffect DefaultVolumeProfile;
    std::vector<VolumeOverride> VolumeOverrides;  // the first one for the map's world is used
};

// Returns the neutral effect if `map` is null or its mode has none.
PostEffect PostEffectOf(const MapData* map);

template <class F>
void Fields(F& f, PostEffect& e) {
    f("Grade", e.Grade);
    f("Blur", e.Blur);
    f("ShowsLights", e.ShowsLights);
}
template <class F>
void Fields(F& f, PostEffectData::VolumeOverride& o) {
    f("WorldDataRef", o.WorldDataRef);
    f("VolumeProfile", o.VolumeProfile);
}
template <class F>
void Fields(F& f, PostEffectData& d) {
    f("DefaultVolumeProfile", d.DefaultVolumeProfile);
    f("VolumeOverrides", d.VolumeOverrides);
}
