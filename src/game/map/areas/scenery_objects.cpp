#include "game/map/areas/scenery_objects.h"

#include <algorithm>

#include "engine/draw/picture.h"
#include "engine/scene/living_thing.h"
#include "engine/scene/sprite_view.h"
#include "game/content/area_scenery.h"

Object& AddSceneryThing(Object& parent, const SceneryThing& thing) {
    Object& object = parent.NewChild(thing.Picture);
    object.SetLocal({.Position = Vec3(thing.Position),
                     .Angles = {0, 0, thing.Angle},
                     .Scale = {thing.Flipped ? -thing.Scale : thing.Scale, thing.Scale, 1}});
    Sprite& sprite = object.Add<SpriteView>(thing.Picture).Change();
    sprite.Layer = SortingLayer::Props;
    sprite.Order = thing.SortingOrder;
    if (thing.Motion) object.Add<LivingThing>(*thing.Motion);
    return object;
}

std::vector<Landmark> LandmarksOf(const AreaScenery& scenery, int most) {
    // The parts of a thing have the same foot, and one follows the other.
    std::vector<Landmark> things;
    for (const SceneryThing& part : scenery.Props) {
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
    const auto end = things.begin() + std::min<std::ptrdiff_t>(most, std::ssize(things));
    std::ranges::partial_sort(things, end, std::greater(), size);
    things.erase(end, things.end());
    return things;
}
