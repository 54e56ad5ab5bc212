/*
 * Turns an area's scenery records into world objects and finds those objects again by path.
 * Ground, things and lights become children of the object passed in, and things nest by recursion
 * as their records do. Mistakes in a thing's components are logged and do not stop the building.
 * Landmarks are chosen from the records and picture sizes alone, so they need no built objects.
 */
#include "game/map/areas/scenery_objects.h"

#include <algorithm>

#include "app/config/config.h"
#include "base/core/log.h"
#include "base/records/problems.h"
#include "engine/draw/picture.h"
#include "engine/scene/ground_view.h"
#include "engine/scene/living_thing.h"
#include "engine/scene/sprite_view.h"
#include "game/model/config/trovara_config.h"
#include "game/model/levels/area_scenery.h"

static const Logger logger{"Scenery"};

void LayGround(Object& area, const std::string& picture, bool isMirrored) {
    Object& background = area.NewChild("Background");
    background.Add<GroundView>(picture);
    if (!isMirrored) return;
    Object& mirrored = background.NewChild("Mirrored");
    // A point at height y of the picture appears at -H - y, where H is the area's height, so the
    // fold of the mirror lies at y = -H/2.
    mirrored.SetLocalPosition(Vec2{0, -Config<TrovaraConfig>().AreaSize.Y});
    mirrored.SetLocalScale(Vec3{1, -1, 1});
    mirrored.Add<GroundView>(picture);
}

Object& AddSceneryThing(Object& parent, const SceneryThing& thing) {
    Object& object = parent.NewChild(ObjectName(thing));
    object.SetActive(thing.Active);
    // Only the X scale changes sign: a flipped thing of scale 2 gets (-2, 2, 1).
    object.SetLocal({.Position = Vec3(thing.Position),
                     .Angles = {0, 0, thing.Angle},
                     .Scale = {thing.Flipped ? -thing.Scale : thing.Scale, thing.Scale, 1}});
    if (!thing.Picture.empty()) {
        Sprite& sprite = object.Add<SpriteView>(thing.Picture).Change();
        sprite.Layer = SortingLayer::Props;
        sprite.Order = thing.SortingOrder;
        // Motion needs a picture: a thing without one ignores it, though its children and
        // components are still added.
        if (thing.Motion) object.Add<LivingThing>(*thing.Motion);
    }
    for (const SceneryThing& child : thing.Children) AddSceneryThing(object, child);
    AddSceneryComponents(object, thing.Components);
    return object;
}

Object& AddSceneryLights(Object& parent, const AreaScenery& scenery) {
    // Night takes away mostly red and green; giving back more of them than of blue makes the light warm.
    constexpr Color Warm{1, 0.74f, 0.08f, 1};
    Object& lights = parent.NewChild("Lights");
    for (const SceneryLight& light : scenery.Lights) {
        Object& object = lights.NewChild("Light");
        object.SetLocal({.Position = Vec3(light.Position), .Scale = {light.Radius, light.Radius, 1}});
        Sprite& sprite = object.Add<SpriteView>("effect-light").Change();
        sprite.Layer = SortingLayer::Lights;
        sprite.Tint = Warm.WithAlpha(light.Strength);
    }
    return lights;
}

void AddSceneryComponents(Object& to, const ComponentRecords& components) {
    if (components.empty()) return;
    Problems problems;
    The<Templates>().AddComponents(to, components, to.Path(), problems);
    if (problems.Any()) logger.Error("{}", problems.Text());
}

Object* FindProp(Object& area, std::string_view parent) {
    // The closing slash keeps "/Area park 2/..." from matching an area named "Area park".
    const std::string start = fmt::format("/{}/", area.Name());
    return parent.starts_with(start) ? area.Find(parent.substr(start.size())) : nullptr;
}

std::string ParentPathOf(const Object& prop, const Object& area) {
    // Climbs to the area and joins the names on the way back, so the prop must be the area or lie
    // below it.
    return (&prop == &area ? "" : ParentPathOf(*prop.Parent(), area)) + "/" + prop.Name();
}

Object& CarrierOf(Object& prop) {
    LivingThing* living = prop.Get<LivingThing>();
    return living ? living->Carrier() : prop;
}

int PropsPerFrame(int props, int maxFrames) {
    constexpr int FramesForGround = 4;
    const int frames = std::max(maxFrames - FramesForGround, 1);
    // Rounds up so that the last frame leaves nothing over: 101 props in 14 frames give 10 frames
    // for props and 11 props in each. The result is at least 1, even without props.
    return std::max((props + frames - 1) / frames, 1);
}

std::vector<Landmark> LandmarksOf(const AreaScenery& scenery, int most) {
    // The parts of one thing are consecutive and have the same position.
    std::vector<Landmark> things;
    for (const SceneryThing& part : scenery.Props) {
        if (part.Picture.empty()) continue;
        if (things.empty() || things.back().front().Position != part.Position) things.emplace_back();
        things.back().push_back(part);
    }
    const auto size = [](const Landmark& thing) {
        float largest = 0;
        for (const SceneryThing& part : thing) {
            const Vec2 drawn = The<Pictures>().Find(part.Picture)->Size * part.Scale;
            largest = std::max(largest, drawn.X * drawn.Y);
        }
        return largest;
    };
    // A stable sort keeps the authored order among things of equal size, so the choice is the same
    // each time.
    std::ranges::stable_sort(things, std::greater(), size);

    constexpr float Apart = 4;
    std::vector<Landmark> landmarks;
    for (Landmark& thing : things) {
        // Only the horizontal distance to landmarks already chosen counts. With things at X 0, 3
        // and 5 in falling size, 3 is skipped and 5 is taken, because a skipped thing blocks
        // nothing.
        const auto isNear = [&](const Landmark& other) {
            return std::abs(other.front().Position.X - thing.front().Position.X) < Apart;
        };
        if (std::ssize(landmarks) == most) break;
        if (std::ranges::none_of(landmarks, isNear)) landmarks.push_back(std::move(thing));
    }
    return landmarks;
}
