// An area's scenery is its ground and everything on it except the hidden items. The build generates it from the drawn
// map, and it is read when the map loads.
#pragma once

#include "base/records/asset_ref.h"
#include "engine/scene/motion.h"
#include "engine/scene/templates.h"

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct Picture;

struct SceneryThing {
    std::string Name;     // unique in its area, so that a placement can name it as its parent
    std::string Picture;  // empty for a thing that only holds children
    Vec2 Position;        // of its base, relative to the area's origin
    float Angle = 0, Scale = 1;
    bool Flipped = false;
    int SortingOrder = 0;            // in the layer of props, among the hidden items
    std::optional<::Motion> Motion;  // for animated things; its depths are sorting orders
    bool Active = true;
    ComponentRecords Components;  // as in the template of a thing
    std::vector<SceneryThing> Children;
};

// The glow of a lamp, a window or a fire.
struct SceneryLight {
    Vec2 Position;
    float Radius = 1;
    float Strength = 1;  // 0 to 1
};

// The name of the thing's object. One without a name is called after its picture.
inline const std::string& ObjectName(const SceneryThing& thing) {
    return thing.Name.empty() ? thing.Picture : thing.Name;
}

struct AreaScenery {
    AssetRef<Picture> Background;  // centred on the origin; it defines the area's edges
    std::vector<SceneryThing> Props;
    std::vector<SceneryLight> Lights;
    ComponentRecords Components;  // of the area's own object; a class derived from MapAreaView replaces that view
};

// Whether a placement's Parent, such as "/Area park/Props/tree 120,340", names a prop of this area.
bool HasProp(const AreaScenery& scenery, std::string_view areaId, std::string_view parent);

class Problems;

// Reads the file for `key` from the generated content. It may run on any thread.
AreaScenery ReadScenery(const std::filesystem::path& generated, std::string_view key, Problems& problems);

template <class F>
void Fields(F& f, SceneryThing& t) {
    f("Name", t.Name);
    f("Picture", t.Picture);
    f("Position", t.Position);
    f("Angle", t.Angle);
    f("Scale", t.Scale);
    f("Flipped", t.Flipped);
    f("SortingOrder", t.SortingOrder);
    f("Motion", t.Motion);
    f("Active", t.Active);
    f("Components", t.Components);
    f("Children", t.Children);
}
template <class F>
void Fields(F& f, SceneryLight& l) {
    f("Position", l.Position);
    f("Radius", l.Radius);
    f("Strength", l.Strength);
}
template <class F>
void Fields(F& f, AreaScenery& a) {
    f("Background", a.Background);
    f("Props", a.Props);
    f("Lights", a.Lights);
    f("Components", a.Components);
}
