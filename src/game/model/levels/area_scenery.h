// What an area looks like: its ground and everything that stands on it but is not hidden. The build writes it from the
// drawn map; it is read when the map is loaded.
#pragma once

#include "base/records/asset_ref.h"
#include "engine/scene/motion.h"

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct Picture;

struct SceneryThing {
    std::string Picture;
    Vec2 Position;  // of its foot, from the area's origin
    float Angle = 0, Scale = 1;
    bool Flipped = false;
    int SortingOrder = 0;            // in the layer of props, among the hidden items
    std::optional<::Motion> Motion;  // of what is alive; its depths are sorting orders
};

struct AreaScenery {
    AssetRef<Picture> Background;  // lies about the origin; its edges are the area's
    std::vector<SceneryThing> Props;
};

class Problems;

// The file of a key in the folder of made content. May run on any thread.
AreaScenery ReadScenery(const std::filesystem::path& made, std::string_view key, Problems& problems);

template <class F>
void Fields(F& f, SceneryThing& t) {
    f("Picture", t.Picture), f("Position", t.Position), f("Angle", t.Angle), f("Scale", t.Scale);
    f("Flipped", t.Flipped), f("SortingOrder", t.SortingOrder), f("Motion", t.Motion);
}
template <class F>
void Fields(F& f, AreaScenery& a) {
    f("Background", a.Background), f("Props", a.Props);
}
