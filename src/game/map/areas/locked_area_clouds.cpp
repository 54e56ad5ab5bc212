/*
 * Builds a bank of clouds out of sprites and animates it. MakeClouds creates the object from a
 * template, and Cover must then be called once to fill it. Cover records the sprites in two lists,
 * clouds and others, on which Gather and Part work. Part destroys the object at its end, so nobody
 * may use the component after that.
 */
#include "game/map/areas/locked_area_clouds.h"

#include <fmt/format.h>

#include "app/config/config.h"
#include "app/startup/registry.h"
#include "base/core/log.h"
#include "base/math/random.h"
#include "base/records/fields.h"
#include "engine/draw/picture.h"
#include "engine/scene/sprite_view.h"
#include "engine/scene/templates.h"
#include "engine/tween/tween.h"
#include "game/model/config/trovara_config.h"
#include "game/model/levels/area_scenery.h"

namespace {

const Logger logger{"Clouds"};

constexpr int CloudPictures = 6;  // cloud-0 to cloud-5
constexpr double SecondsToPart = 1.5, SecondsToGather = 0.5;

RandomService& Chance() { return The<RandomServices>().Looks; }

}  // namespace

template <class F>
void Fields(F& f, CloudRow& r) {
    f("Y", r.Y);
    f("Size", r.Size);
    f("Step", r.Step);
    f("Wave", r.Wave);
}
template <class F>
void Fields(F& f, CloudsLayout& l) {
    f("RunsUpwards", l.RunsUpwards);
    f("Mist", l.Mist);
    f("MistTop", l.MistTop);
    f("MistBottom", l.MistBottom);
    f("Back", l.Back);
    f("Front", l.Front);
    f("Drift", l.Drift);
    f("LandmarksY", l.LandmarksY);
    f("LandmarksHeight", l.LandmarksHeight);
}

LockedAreaClouds* MakeClouds(const std::string& thing, Object& parent) {
    auto* clouds = The<Templates>().Make(thing, &parent).Get<LockedAreaClouds>();
    if (!clouds) logger.Error("things/{}.json has no component 'LockedAreaClouds'", thing);
    return clouds;
}

void AddLockedAreaClouds(Registry& registry) { registry.AddThing<LockedAreaClouds, CloudsLayout>("LockedAreaClouds"); }

void LockedAreaClouds::Cover(const std::vector<Landmark>& landmarks) {
    AddMist();
    // Every row and landmark starts 100 above the one before, which leaves room for the pieces
    // inside it. With two back rows and one landmark, the rows start at 100 and 200, the landmark
    // at 300 and the first front row at 400.
    int order = 0;
    for (const CloudRow& row : layout.Back) AddRow(row, order += 100);
    for (const Landmark& landmark : landmarks) AddLandmark(landmark, order += 100);
    for (const CloudRow& row : layout.Front) AddRow(row, order += 100);
}

// Places are computed with X along the row and Y across it. For rows that run upwards the two are
// swapped, so {2, 0.5} becomes {0.5, 2}.
Vec2 LockedAreaClouds::Turned(Vec2 place) const { return layout.RunsUpwards ? Vec2{place.Y, place.X} : place; }

void LockedAreaClouds::AddMist() {
    Object& mist = Owner().NewChild("Mist");
    // A picture's size divided by 100 is its size in world units. If the white picture is 0.5
    // units wide, an area 10 wide needs a scale of 20.
    const Vec2 area = Config<TrovaraConfig>().AreaSize, white = The<Pictures>().White()->Size / 100;
    const float height = layout.MistTop - layout.MistBottom;
    const Vec2 size = layout.RunsUpwards ? Vec2{height, area.Y} : Vec2{area.X, height};
    mist.SetLocalPosition(Turned({0, (layout.MistTop + layout.MistBottom) / 2}));
    mist.SetLocalScale({size.X / white.X, size.Y / white.Y, 1});
    Sprite& sprite = mist.Add<SpriteView>().Change();
    sprite.Picture = The<Pictures>().White();
    sprite.Layer = SortingLayer::Flying;
    sprite.Tint = layout.Mist;
    others.push_back(mist.Get<SpriteView>());
}

void LockedAreaClouds::AddRow(const CloudRow& row, int order) {
    const Vec2 area = Config<TrovaraConfig>().AreaSize;
    const float half = (layout.RunsUpwards ? area.Y : area.X) / 2;
    int i = 0;
    // The row begins just outside the area and runs past its far edge, so that no gap shows there.
    // For a length of 10 and a Step of 2, x goes from -5.3 to 6.7, which makes seven clouds.
    for (float x = -half - 0.3f; x < half + row.Step; x += row.Step, ++i) {
        Object& cloud = Owner().NewChild("Cloud");
        const Vec2 place = Turned({x, row.Y + std::sin(static_cast<float>(i) * 2.1f) * row.Wave});
        cloud.SetLocalPosition(place);
        // Sizes vary with the index and not by chance, so a layout looks the same each time. The
        // remainder goes 0, 2, 4, 1, 3, which adds at most 0.16 to Size.
        cloud.SetLocalScale(row.Size + static_cast<float>(i * 37 % 5) * 0.04f);
        Sprite& sprite = cloud.Add<SpriteView>(fmt::format("cloud-{}", i % CloudPictures)).Change();
        sprite.Layer = SortingLayer::Flying;
        sprite.Order = order + (layout.RunsUpwards ? -i : i);  // lower ones are nearer
        // The component is added even when the clouds do not drift, because Gather and Part fetch
        // it from each cloud without a check.
        cloud.Add<RandomMovement>(layout.Drift).SetEnabled(layout.Drift.Speed > 0);
        clouds.push_back({&cloud, place});
    }
}

// Smaller than in its place: it stands far away.
void LockedAreaClouds::AddLandmark(const Landmark& landmark, int order) {
    // The tallest part sets the scale of the whole. With a LandmarksHeight of 2, a tallest part of
    // 5 units gives 0.4, while one of 2 units would give 1 and is held to 0.6. A landmark must
    // have at least one part, as the first supplies its X.
    float height = 0;
    for (const SceneryThing& part : landmark) {
        height = std::max(height, The<Pictures>().Find(part.Picture)->Size.Y * part.Scale / 100);
    }
    Object& whole = Owner().NewChild("Landmark");
    whole.SetLocalPosition(Vec2{landmark.front().Position.X, layout.LandmarksY});
    whole.SetLocalScale(std::min(layout.LandmarksHeight / height, 0.6f));
    for (SceneryThing part : landmark) {
        // The whole already stands at the landmark's X, so its parts are centred on it. The part
        // is a copy, and the caller's position stays as it was.
        part.Position = {};
        // The sorting depths of an orbiting part do not apply among the clouds.
        if (part.Motion) part.Motion->Depths.clear();
        SpriteView& sprite = *AddSceneryThing(whole, part).Get<SpriteView>();
        sprite.Change().Layer = SortingLayer::Flying;
        sprite.Change().Order = order++;
        others.push_back(&sprite);
    }
}

void LockedAreaClouds::Fade(SpriteView& sprite, float alpha, double seconds, double delay) {
    The<Tweens>().To<SpriteAlpha>(sprite, alpha, seconds).Delay(delay).Curve(ease::InOutSine);
}

void LockedAreaClouds::Gather() {
    for (SpriteView* sprite : others) {
        sprite->Change().Tint.A = 0;
        Fade(*sprite, 1, SecondsToGather);
    }
    for (const Cloud& cloud : clouds) {
        // Otherwise the drift and the tween would both move the cloud.
        cloud.Thing->Get<RandomMovement>()->SetEnabled(false);
        const double delay = Chance().Float();
        // The cloud starts 2 to 4 units further out, on the line from the middle through its
        // place. A place 5 units out and a draw of 3 give 0.6, so it starts at 1.6 times its
        // place, 8 units out. The lower limit of 0.1 prevents a division by zero for a cloud in
        // the middle.
        const float way = Chance().Float(2, 4) / std::max(Length(cloud.Place), 0.1f);
        cloud.Thing->SetLocalPosition(cloud.Place * (1 + way));
        cloud.Thing->Get<SpriteView>()->Change().Tint.A = 0;
        Fade(*cloud.Thing->Get<SpriteView>(), 1, SecondsToGather, delay);
        The<Tweens>().To<ObjectLocalPlace>(*cloud.Thing, cloud.Place, SecondsToGather).Delay(delay);
    }
}

Task<> LockedAreaClouds::Part() {
    // Mist and landmarks are gone after 0.75 seconds, while the clouds are still on their way out.
    for (SpriteView* sprite : others) Fade(*sprite, 0, SecondsToPart / 2);
    for (const Cloud& cloud : clouds) {
        cloud.Thing->Get<RandomMovement>()->SetEnabled(false);
        const double delay = Chance().Float(0, 0.4f);
        const float way = Chance().Float(4, 8) / std::max(Length(cloud.Place), 0.1f);
        Fade(*cloud.Thing->Get<SpriteView>(), 0, SecondsToPart, delay);
        The<Tweens>()
            .To<ObjectLocalPlace>(*cloud.Thing, cloud.Place * (1 + way), SecondsToPart)
            .Delay(delay)
            .Curve(ease::InOutSine);
    }
    // The last cloud may end after 0.4 + 1.5 = 1.9 seconds. Waiting for 2.5 lets every tween
    // finish before its target is destroyed.
    co_await Seconds(SecondsToPart + 1);
    Owner().Destroy();
}
