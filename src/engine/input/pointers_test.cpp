/*
 * Feeds touches, hovers and wheel turns into an Input, lets Pointers dispatch them, and compares
 * the names of the handlers that ran with an expected list. Listener and Bar write to the same
 * list, `told`, so the order of events between objects and the interface is checked too. Told
 * hands over the list and empties it, so a check sees only what happened since the last one.
 */
#include "engine/input/pointers.h"

#include <fmt/core.h>
#include <gtest/gtest.h>

#include "engine/scene/camera.h"
#include "engine/scene/collider.h"
#include "engine/scene/sprite_view.h"
#include "engine/scene/test_world.h"

namespace {

using Lines = std::vector<std::string>;
Lines told;

// Wants the events whose names it is given.
struct Listener : Component, PointerListener {
    // The spaces at both ends let Tell look for a whole word: "down up" becomes " down up ", which
    // contains " up ". An empty string becomes two spaces and matches no event.
    explicit Listener(std::string wants) : Wants(" " + wants + " ") {}
    // Records and consumes only wanted events. An unwanted one leaves no line and bubbles up; for
    // OnDrag and OnEndDrag, which return nothing, it just leaves no line.
    bool Tell(std::string_view event) {
        if (Wants.find(fmt::format(" {} ", event)) == std::string::npos) return false;
        told.push_back(fmt::format("{}.{}", Owner().Name(), event));
        return true;
    }
    bool OnPointerDown(const PointerEvent&) override { return Tell("down"); }
    bool OnPointerUp(const PointerEvent&) override { return Tell("up"); }
    bool OnClick(const PointerEvent&) override { return Tell("click"); }
    bool OnPointerExit(const PointerEvent&) override { return Tell("exit"); }
    bool OnBeginDrag(const PointerEvent&) override { return Tell("begin"); }
    void OnDrag(const PointerEvent&) override { Tell("drag"); }
    void OnEndDrag(const PointerEvent&) override { Tell("end"); }
    bool OnWheel(const PointerEvent&) override { return Tell("wheel"); }
    std::string Wants;
};

// A bar along the lower edge of the screen.
struct Bar : PointerSurface {
    // The comma records the press and yields true, but only if the bar covers the position.
    // Otherwise nothing is recorded and the touch can go to the scene.
    bool Press(int, Vec2 at) override { return Covers(at) && (told.push_back("bar.press"), true); }
    void Move(int, Vec2) override { told.push_back("bar.move"); }
    void Release(int, Vec2) override { told.push_back("bar.release"); }
    void Cancel(int) override { told.push_back("bar.cancel"); }
    bool Wheel(Vec2, Vec2) override { return false; }
    bool Covers(Vec2 at) const override { return at.Y < 200; }
};

// The screen shows 10.8 x 19.2 units of the world, 100 pixels to one, with the origin in its middle.
class PointersTest : public testing::Test {
protected:
    PointersTest() {
        told.clear();
        objects.New("camera").Add<Camera>();
    }

    // The origin lands on {540, 960} and {0, -8} on {540, 160}, which is below 200 and so on the
    // bar.
    static Vec2 Pixel(Vec2 world) { return world * 100 + Vec2{540, 960}; }

    Object& Thing(const char* name, Vec2 at, const char* wants, int order, Object* parent = nullptr) {
        Object& thing = objects.New(name, parent);
        thing.SetWorldPosition(at);
        thing.Add<SpriteView>().Change().Order = order;
        thing.Add<CircleCollider>(1.0f);
        if (*wants) thing.Add<Listener>(wants);
        return thing;
    }
    void Frame() {
        // Taken first, so that Deliver sees what the test has just fed in.
        input.TakeSnapshot();
        pointers.Deliver();
    }
    Lines Told() { return std::exchange(told, {}); }

    // Down at the first place, then one frame at each of the others, then up.
    Lines Gesture(const std::vector<Vec2>& way) {
        input.Press(0, Pixel(way.front()));
        Frame();
        // The first pass stays at the place of the press, so a way of one place takes three
        // frames, and a longer one has a still frame before any movement.
        for (const Vec2 at : way) {
            input.Move(0, Pixel(at));
            Frame();
        }
        input.Release(0, Pixel(way.back()));
        Frame();
        return Told();
    }

    TestWorld world;
    Stage& stage = world.TheStage;
    Objects& objects = world.TheObjects;
    Input input;
    Bar bar;
    Pointers pointers{input, stage, &bar};
};

TEST_F(PointersTest, TheFrontmostThingThatListensIsHit) {
    Thing("back", {0, 0}, "down", 1);
    Object& front = Thing("front", {0, 0}, "down", 2);
    Thing("deaf", {0, 0}, "", 3);
    // One has a collider but no listener, the other a listener but no collider, so neither may be
    // hit.
    objects.New("bare").Add<CircleCollider>(5.0f);
    objects.New("plain").Add<Listener>("down");
    Object& area = objects.New("area");
    area.Add<BoxCollider>(Vec2{10, 19}).Owner().Add<Listener>("down");

    const auto hit = [&](Vec2 world) {
        Object* object = pointers.Under(Pixel(world));
        return object ? object->Name() : "nothing";
    };
    EXPECT_EQ(hit({0.9f, 0}), "front");
    EXPECT_EQ(hit({0.9f, 0.9f}), "area");  // outside both circles; without a sprite it is last
    EXPECT_EQ(hit({5.2f, 0}), "nothing");

    struct Case {
        const char* name;
        std::function<void()> change;
        const char* expected;
    };
    // Each change builds on the ones before it, so their order matters. At 0.9 from the centre, a
    // radius of 0.5 misses; the scale of 2 makes it 1.0 and hits again.
    const Case cases[] = {
        {"lower order", [&] { front.Get<SpriteView>()->Change().Order = 0; }, "back"},
        {"higher layer", [&] { front.Get<SpriteView>()->Change().Layer = SortingLayer::Flying; }, "front"},
        {"smaller", [&] { front.Get<CircleCollider>()->SetRadius(0.5f); }, "back"},
        {"scaled up", [&] { front.SetLocalScale(2); }, "front"},
        {"collider off", [&] { front.Get<CircleCollider>()->SetEnabled(false); }, "back"},
        {"on again, moved away",
         [&] {
             front.Get<CircleCollider>()->SetEnabled(true);
             front.SetWorldPosition(Vec2{4, 4});
         },
         "back"},
        {"a layer no camera sees",
         [&] {
             objects.First<Camera>()->ObjectLayers = AllLayers & ~OnlyLayer(ObjectLayer::Collected);
             objects.Find("back")->SetLayer(ObjectLayer::Collected);
         },
         "area"},
        {"about to end", [&] { area.Destroy(); }, "nothing"},
    };
    for (const Case& c : cases) {
        c.change();
        EXPECT_EQ(hit({0.9f, 0}), c.expected) << c.name;
    }
}

TEST_F(PointersTest, GesturesBecomeEvents) {
    struct Case {
        const char* name;
        const char *item, *group;  // what the item and the group above it want
        std::vector<Vec2> way;
        Lines expected;
    };
    // 100 pixels make one unit, so {0.09, 0} is a move of 9 pixels and stays a tap, while 10
    // pixels start a drag. When the group takes the drag from the item, the item gets its up at
    // once, before the first drag event, and no click.
    const Case cases[] = {
        {"a tap", "down up click", "", {{0, 0}}, {"item.down", "item.up", "item.click"}},
        {"what the item does not want goes up", "down", "up click", {{0, 0}}, {"item.down", "group.up", "group.click"}},
        {"lifted elsewhere", "down up click exit", "", {{0, 0}, {3, 0}}, {"item.down", "item.exit", "item.up"}},
        {"a small move is no drag", "up click begin", "", {{0, 0}, {0.09f, 0}}, {"item.up", "item.click"}},
        {"a drag ends after the up",
         "down up begin drag end",
         "",
         {{0, 0}, {0.1f, 0}, {0.5f, 0}},
         {"item.down", "item.begin", "item.drag", "item.drag", "item.up", "item.end"}},
        {"a list above takes the drag",
         "down up click",
         "begin drag end",
         {{0, 0}, {0.5f, 0}},
         {"item.down", "group.begin", "item.up", "group.drag", "group.end"}},
        {"from the interface over the item",
         "down up click",
         "",
         {{0, -8}, {0, 0}},
         {"bar.press", "bar.move", "bar.release"}},
        {"from the item over the interface", "down up click", "", {{0, 0}, {0, -8}}, {"item.down", "item.up"}},
    };
    for (const Case& c : cases) {
        Object& group = objects.New("group");
        // The group has no collider, so it hears only what bubbles up from the item.
        group.Add<Listener>(c.group);
        Thing("item", {0, 0}, c.item, 0, &group);
        EXPECT_EQ(Gesture(c.way), c.expected) << c.name;
        group.DestroyNow();
    }
}

TEST_F(PointersTest, WhatEndsUnderTheFingerHearsNothing) {
    Object& item = Thing("item", {0, 0}, "down up click", 0);
    input.Press(0, Pixel({0, 0}));
    Frame();
    // The item is to fall silent from here on, even before RunEnds has run.
    item.Destroy();
    input.Release(0, Pixel({0, 0}));
    Frame();
    EXPECT_EQ(Told(), (Lines{"item.down"}));
    world.TheLifecycle.RunEnds();
    input.Press(0, Pixel({0, 0}));
    input.Release(0, Pixel({0, 0}));
    Frame();
    Frame();
    EXPECT_EQ(Told(), Lines{});
}

TEST_F(PointersTest, WheelAndQueries) {
    Thing("item", {0, 0}, "wheel", 0);
    input.Hover(Pixel({0, 0}));
    input.Scroll({0, 1});
    Frame();
    EXPECT_EQ(Told(), (Lines{"item.wheel"}));
    EXPECT_FALSE(pointers.IsAnyInputOverInterface());
    // These are pixels: 500 lies above the bar's edge at 200, and 100 below it.
    input.Press(0, {500, 500});
    input.Press(1, {500, 100});
    Frame();
    EXPECT_TRUE(pointers.IsAnyInputOverInterface());  // the second finger is

    objects.New("square").Add<PolygonCollider>(std::vector<Vec2>{{2, 2}, {4, 2}, {4, 4}, {2, 4}});
    const auto touching = [&](Vec2 at, float radius) { return stage.CollidersTouching(at, radius).size(); };
    // From {2, 0} the item's circle is 1 unit away and the square 2, so the three radii reach
    // neither, one and both.
    EXPECT_EQ(touching({2, 0}, 0.9f), 0u);
    EXPECT_EQ(touching({2, 0}, 1.1f), 1u);
    EXPECT_EQ(touching({2, 0}, 2.1f), 2u);
}

}  // namespace
