/*
 * Builds a scene from a map drawing and lets the user move over it and tap its items. The
 * constructor reads the drawing and loads the pictures before AddAreas makes an object for each
 * area, with its ground, things and items below it, and then the camera. Map units become world
 * units at 100 to 1, with y turned upwards. A tapped item plays its own celebration and reports
 * its name through OnFound.
 */
#include "gallery/park.h"

#include <fmt/format.h>

#include "base/core/the.h"
#include "base/math/random.h"
#include "base/tasks/task.h"
#include "engine/draw/picture.h"
#include "engine/input/pointers.h"
#include "engine/scene/camera.h"
#include "engine/scene/collider.h"
#include "engine/scene/ground_view.h"
#include "engine/scene/living_thing.h"
#include "engine/scene/objects.h"
#include "engine/scene/sprite_view.h"
#include "engine/scene/templates.h"
#include "engine/sound/audio.h"

namespace {

constexpr float ZoomAtStart = 1.7f, NearestZoom = 4;

// The sorting order resolves depths to a thousandth of a map unit.
int OrderOf(float depth) { return static_cast<int>(std::lround(depth * 1000)); }

// When tapped, the item rises with a white rim and sparks, then settles back.
class HiddenItem : public Component, public PointerListener {
public:
    HiddenItem(std::string kind, std::function<void()> found) : kind(std::move(kind)), found(std::move(found)) {}

    bool OnClick(const PointerEvent&) override {
        // Taps during a celebration are swallowed, so an item is not reported twice for one burst.
        if (!celebration.IsRunning()) celebration = Celebrate();
        return true;
    }

private:
    // Reports the find at once, then swaps the picture for a burst during 1.2 seconds. It needs a
    // child called "Picture", which AddItem provides.
    Task<> Celebrate() {
        const int step = The<RandomServices>().Looks.Int(1, 9);
        sound.PlayOnce(The<Audio>().Find(fmt::format("find-{}", step)));
        found();
        Object& picture = *Owner().Find("Picture");
        picture.SetActive(false);

        Object& burst = The<Templates>().Make("FindBurst", &Owner());
        burst.Find("Found/Picture")->Get<SpriteView>()->SetPicture("found-" + kind);
        co_await Seconds(1.2);
        burst.Destroy();
        picture.SetActive(true);
    }

    std::string kind;
    std::function<void()> found;
    AudioSource sound;
    Task<> celebration;
};

// One finger pans the map; a pinch or the wheel zooms.
class MapCamera : public Component {
public:
    MapCamera(Rect map, float farthest) : map(map), farthest(farthest) {}

    void OnFrame() override {
        const Input& input = The<Input>();
        Camera& camera = *Owner().Get<Camera>();
        const std::span<const Touch> touches = input.Touches();
        if (touches.empty()) {
            isMoving = false;
        } else if (touches.back().Phase == TouchPhase::Began) {
            // Decided when a finger goes down and kept until all are lifted, so a drag begun on a
            // button never moves the map.
            isMoving = !The<Pointers>().IsAnyInputOverInterface();
        }

        if (isMoving && touches.size() == 2) {
            const Vec2 first = touches[0].Position, second = touches[1].Position;
            // Taking off the deltas gives the fingers' distance a frame ago. Spreading from 200 to
            // 400 pixels gives the factor 0.5, which halves the visible height. The lower bound of
            // 1 avoids dividing by zero.
            const float before = Distance(first - touches[0].Delta, second - touches[1].Delta);
            Zoom(camera, before / std::max(Distance(first, second), 1.0f), (first + second) / 2);
        } else if (isMoving && touches.size() == 1) {
            glide = touches[0].Delta;
            Move(camera, glide);
        } else if (!isMoving && LengthSquared(glide) > 0.01f) {
            // With the fingers lifted the map coasts on the last movement, losing 15 % a frame: 10
            // pixels, then 8.5, then 7.2, until it is under a tenth of a pixel.
            Move(camera, glide);
            glide *= 0.85f;
        }
        if (input.Wheel().Y != 0 && !The<Pointers>().IsAnyInputOverInterface()) {
            Zoom(camera, std::pow(0.88f, input.Wheel().Y), input.Pointer());
        }
    }

private:
    void Move(Camera& camera, Vec2 pixels) {
        // The camera moves against the finger, so the map follows it. The difference of two
        // ToWorld calls turns pixels into a world distance.
        Place(camera, Owner().WorldPosition().XY() + camera.ToWorld({}) - camera.ToWorld(pixels));
    }
    void Zoom(Camera& camera, float factor, Vec2 about) {
        // Must be taken before HalfHeight changes; the camera then moves by the difference, which
        // keeps this point under the fingers or the pointer.
        const Vec2 before = camera.ToWorld(about);
        camera.HalfHeight = std::clamp(camera.HalfHeight * factor, farthest / NearestZoom, farthest);
        Place(camera, Owner().WorldPosition().XY() + before - camera.ToWorld(about));
    }
    void Place(const Camera& camera, Vec2 at) {
        // Keeps the centre half a view away from each edge, so nothing beyond the map is seen.
        const Vec2 half{camera.HalfHeight * camera.Aspect(), camera.HalfHeight};
        Owner().SetWorldPosition(Rect{map.Min + half, map.Max - half}.Clamp(at));
    }

    Rect map;
    float farthest;
    Vec2 glide;
    bool isMoving = false;
};

}  // namespace

Park::Park(const std::filesystem::path& worlds) : map(ReadMapDrawing(worlds / "park/map.json")) {
    The<Pictures>().Load("park");
    AddAreas();
}

void Park::AddAreas() {
    Object& root = The<Objects>().New("Park");
    for (const MapDrawing::Area& area : map.Areas) {
        Object& view = root.NewChild(area.Id);
        Object& ground = view.NewChild("Ground");
        // The centre of the area's cell: column 1 at a width of 1000 gives 1500.
        const float x = (static_cast<float>(area.Column) + 0.5f) * map.AreaWidth;
        const float y = (static_cast<float>(area.Row) + 0.5f) * map.AreaHeight;
        ground.SetWorldPosition(InWorld(x, y));
        ground.Add<GroundView>(area.Ground);
        for (const MapDrawing::Thing& thing : map.Things) {
            if (thing.Area == area.Id) AddThing(thing, view);
        }
        for (const MapDrawing::Item& item : map.Items) {
            if (item.Area == area.Id) AddItem(item, view);
        }
    }

    // Half an area's height in world units: 1200 map units are 12 high, so 6. The view starts at 6
    // / 1.7, about 3.5.
    const float farthest = map.AreaHeight / 200;
    Object& eye = The<Templates>().Make("Trovara Camera", &root);
    eye.SetWorldPosition(InWorld(map.Width / 2, map.Height / 2));
    eye.Add<MapCamera>(Rect{{0, 0}, {map.Width / 100, map.Height / 100}}, farthest);
    eye.Get<Camera>()->HalfHeight = farthest / ZoomAtStart;
}

void Park::AddThing(const MapDrawing::Thing& thing, Object& parent) {
    Object& object = parent.NewChild(thing.Sprite);
    // Sets a world position as a local one, which holds only under a parent at the origin. The
    // turn changes sign because the drawing's angles are clockwise.
    object.SetLocal({.Position = Vec3(InWorld(thing.X, thing.Y)),
                     .Angles = {0, 0, -thing.Turn},
                     .Scale = {thing.Flip ? -thing.Scale : thing.Scale, thing.Scale, 1}});
    Sprite& sprite = object.Add<SpriteView>(thing.Sprite).Change();
    sprite.Layer = SortingLayer::Props;
    sprite.Order = OrderOf(thing.Depth);
    if (!thing.Motion) return;
    Motion motion = *thing.Motion;
    // Depths within a motion need the same scale as the sprite's order above.
    for (float& depth : motion.Depths) depth = static_cast<float>(OrderOf(depth));
    object.Add<LivingThing>(std::move(motion));
}

void Park::AddItem(const MapDrawing::Item& item, Object& parent) {
    Object& object = parent.NewChild(item.Kind);
    // The object stands at the touch centre, as its collider does, and not at the picture's foot.
    object.SetWorldPosition(Vec3(InWorld(item.TouchX, item.TouchY), 0));
    object.Add<CircleCollider>(item.Touch / 100);
    object.Add<HiddenItem>(item.Kind, [this, name = item.Name] {
        if (OnFound) OnFound(name);
    });
    AddThing(item, object);
    Object& picture = *object.Children().back();
    picture.SetName("Picture");
    // AddThing placed the picture relative to the touch centre, so its world position is set
    // again. On a map 1000 high, a touch at (500, 250) puts the object at (5, 7.5), and a foot at
    // (500, 300) puts the picture at (5, 7).
    picture.SetWorldPosition(Vec3(InWorld(item.X, item.Y)));
}
