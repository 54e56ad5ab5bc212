/*
 * Builds small object trees, runs frames by hand and compares the callbacks that come with
 * expected lists. The components write into one shared list, told, which Told() hands over and
 * empties, so a check sees what happened since the last one. An action stored in onCallback runs
 * inside the callback it is stored for and may change the tree or throw there.
 */
#include "engine/scene/objects.h"

#include <gtest/gtest.h>

#include "base/core/error.h"
#include "base/core/log.h"

namespace {

// Writes down every callback as "<object>.<callback>", and does in it what a test asks for.
std::vector<std::string> told;
std::map<std::string, std::function<void()>> onCallback;

struct Teller : Component {
    void Tell(const char* callback) {
        const std::string line = Owner().Name() + "." + callback;
        told.push_back(line);
        // The line is written before the action runs, so what the action sets off is listed after
        // it. An action may add entries while it runs: a std::map keeps the running one in place.
        if (const auto found = onCallback.find(line); found != onCallback.end()) found->second();
    }
    void OnCreated() override { Tell("created"); }
    void OnEnabled() override { Tell("enabled"); }
    void OnStart() override { Tell("start"); }
    void OnFrame() override { Tell("frame"); }
    void OnLate() override { Tell("late"); }
    void OnDisabled() override { Tell("disabled"); }
    void OnDestroyed() override { Tell("destroyed"); }
};

struct First : Component {
    // Makes the class run ahead of Teller in a frame, even where it is added after it.
    static constexpr int FrameOrder = -1;
    void OnFrame() override { told.push_back(Owner().Name() + ".first"); }
};

// Sleeps after each frame callback.
struct Sleeper : Component {
    using Component::Wake;
    void OnFrame() override {
        told.push_back(Owner().Name());
        Sleep();
    }
};

struct Quiet : Component {};

struct Once : Component {
    void OnEnabled() override { DestroyNow(); }
};

class ObjectTest : public testing::Test {
protected:
    void SetUp() override {
        told.clear();
        onCallback.clear();
    }
    // Ending objects needs the lifecycle, and this body runs before the members are destroyed.
    ~ObjectTest() override { objects.Clear(); }

    // RunEnds comes last, so the disabled and destroyed lines of an object given to Destroy()
    // follow the late lines of the others.
    void Frame() {
        lifecycle.RunFrames();
        lifecycle.RunLate();
        lifecycle.RunEnds();
    }
    std::vector<std::string> Told() { return std::exchange(told, {}); }

    // map ( area ( item ) )
    void BuildMap() {
        map = &objects.New("map");
        map->SetActive(false);
        area = &map->NewChild("area");
        item = &area->NewChild("item");
        // Added while the map is off, so no callback runs yet. Adding from the bottom up shows
        // that the parents-first order comes from the tree.
        for (Object* object : {item, area, map}) object->Add<Teller>();
    }

    Provided<Lifecycle> lifecycle;
    Provided<Objects> objects;
    Object *map = nullptr, *area = nullptr, *item = nullptr;
};

using Lines = std::vector<std::string>;

TEST_F(ObjectTest, CallbacksComeInOrder) {
    struct Case {
        const char* name;
        std::function<void()> act;
        Lines expected;
    };
    BuildMap();
    // The cases share one map and build on each other. For example, item's Teller is switched off
    // alone before area is destroyed, so item.destroyed comes there without item.disabled.
    const Case cases[] = {
        {"nothing runs below what is off", [&] { Frame(); }, {}},
        {"switching on creates and enables at once, parents first",
         [&] { map->SetActive(true); },
         {"map.created", "map.enabled", "area.created", "area.enabled", "item.created", "item.enabled"}},
        {"start comes once, before the first frame callback",
         [&] { Frame(); },
         {"map.start", "area.start", "item.start", "map.frame", "area.frame", "item.frame", "map.late", "area.late",
          "item.late"}},
        {"off and on again: no second created or start",
         [&] {
             area->SetActive(false);
             area->SetActive(true);
             Frame();
         },
         {"area.disabled", "item.disabled", "area.enabled", "item.enabled", "map.frame", "area.frame", "item.frame",
          "map.late", "area.late", "item.late"}},
        {"a component alone", [&] { item->Get<Teller>()->SetEnabled(false); }, {"item.disabled"}},
        {"what was asked to end runs no more, and ends with the frame",
         [&] {
             area->Destroy();
             area->Destroy();
             Frame();
         },
         {"map.frame", "map.late", "area.disabled", "area.destroyed", "item.destroyed"}},
        {"destroyed at once", [&] { map->DestroyNow(); }, {"map.disabled", "map.destroyed"}},
    };
    for (const Case& c : cases) {
        c.act();
        EXPECT_EQ(Told(), c.expected) << c.name;
    }
    EXPECT_EQ(objects.Count(), 0);
}

TEST_F(ObjectTest, ASleeperIsCalledAgainOnceItWakes) {
    Sleeper* sleepers[3];
    for (int i = 0; i < 3; ++i) sleepers[i] = &objects.New(std::to_string(i)).Add<Sleeper>();
    const auto wake = [&](std::initializer_list<int> which) {
        for (const int i : which) sleepers[i]->Wake();
    };
    struct Case {
        const char* name;
        std::function<void()> act;
        Lines expected;
    };
    // Each case goes on from where the one before left the sleepers, and one frame follows its
    // action. Waking 2 before 1 still gives 1, 2.
    const Case cases[] = {
        {"all begin awake", [] {}, {"0", "1", "2"}},
        {"and sleep", [] {}, {}},
        {"they keep their order", [&] { wake({2, 1}); }, {"1", "2"}},
        {"also when others have left",
         [&] {
             wake({2});
             sleepers[0]->Owner().DestroyNow();
         },
         {"2"}},
        {"woken while switched off",
         [&] {
             sleepers[1]->SetEnabled(false);
             // The wake is kept while the component is off: nothing runs in this frame, and "1"
             // comes in the next case once it is enabled.
             wake({1});
         },
         {}},
        {"it is called when it is on again", [&] { sleepers[1]->SetEnabled(true); }, {"1"}},
        {"asleep through off and on",
         [&] {
             sleepers[1]->SetEnabled(false);
             sleepers[1]->SetEnabled(true);
         },
         {}},
    };
    for (const Case& c : cases) {
        c.act();
        Frame();
        EXPECT_EQ(Told(), c.expected) << c.name;
    }
}

TEST_F(ObjectTest, CallbacksMayDoAnything) {
    struct Case {
        const char* when;
        std::function<void()> act;
        Lines expected;  // from switching the map on to the end of a frame
    };
    // Switching the map off in map.created leaves out even map.enabled. An item moved to the root
    // in map.enabled is switched on at once, ahead of area, and start, frame and late keep that
    // order. An exception in area.frame ends just that callback: area's late and item's frame
    // still come.
    const Case cases[] = {
        {"map.created", [&] { map->SetActive(false); }, {"map.created"}},
        {"map.enabled",
         [&] { item->SetParent(nullptr); },
         {"map.created", "map.enabled", "item.created", "item.enabled", "area.created", "area.enabled", "map.start",
          "item.start", "area.start", "map.frame", "item.frame", "area.frame", "map.late", "item.late", "area.late"}},
        {"area.enabled",
         [&] { map->DestroyNow(); },
         {"map.created", "map.enabled", "area.created", "area.enabled", "map.disabled", "area.disabled",
          "map.destroyed", "area.destroyed"}},
        {"map.start",
         [&] { area->SetActive(false); },
         {"map.created", "map.enabled", "area.created", "area.enabled", "item.created", "item.enabled", "map.start",
          "area.disabled", "item.disabled", "map.frame", "map.late"}},
        {"map.frame",
         [&] {
             area->DestroyNow();
             // An object made during the frame callbacks gets start and late in the same frame,
             // but no frame callback in it.
             map->NewChild("new").Add<Teller>();
         },
         {"map.created", "map.enabled", "area.created", "area.enabled", "item.created", "item.enabled", "map.start",
          "area.start", "item.start", "map.frame", "area.disabled", "item.disabled", "area.destroyed", "item.destroyed",
          "new.created", "new.enabled", "new.start", "map.late", "new.late"}},
        {"map.frame",
         [&] {
             // Destroys the parent while its child is halfway through its end. item.destroyed
             // still comes, once, after map's own lines.
             onCallback["area.destroyed"] = [&] { map->DestroyNow(); };
             area->DestroyNow();
             ASSERT_EQ(objects.Count(), 0);
             EXPECT_NE(&objects.New("one"), &objects.New("other"));
         },
         {"map.created", "map.enabled", "area.created", "area.enabled", "item.created", "item.enabled", "map.start",
          "area.start", "item.start", "map.frame", "area.disabled", "item.disabled", "area.destroyed", "map.disabled",
          "map.destroyed", "item.destroyed"}},
        {"area.frame",
         [] { throw std::runtime_error("no area"); },
         {"map.created", "map.enabled", "area.created", "area.enabled", "item.created", "item.enabled", "map.start",
          "area.start", "item.start", "map.frame", "area.frame", "item.frame", "map.late", "area.late", "item.late"}},
    };
    for (const Case& c : cases) {
        BuildMap();
        onCallback = {{c.when, c.act}};
        map->SetActive(true);
        Frame();
        EXPECT_EQ(Told(), c.expected) << c.when;
        onCallback.clear();
        objects.Clear();
        Frame();
        told.clear();
    }
}

TEST_F(ObjectTest, AComponentThatLeavesTakesNobodysTurn) {
    Object& object = objects.New("object");
    // Off while adding, so that both are switched on in one pass. Once sits at index 0 and leaves,
    // Teller moves from 1 to 0, and it must be neither skipped nor told twice.
    object.SetActive(false);
    object.Add<Once>();
    object.Add<Teller>();
    object.SetActive(true);
    EXPECT_EQ(Told(), (Lines{"object.created", "object.enabled"}));
}

TEST_F(ObjectTest, FailuresNameTheObject) {
    std::vector<std::string> lines;
    const LogWatch watch([&](const LogLine& line) { lines.emplace_back(line.Text); });
    BuildMap();
    onCallback["item.start"] = [] { throw std::runtime_error("no picture"); };
    map->SetActive(true);
    Frame();
    ASSERT_EQ(lines.size(), 1u);
    EXPECT_NE(lines[0].find("map/area/item"), std::string::npos) << lines[0];
    EXPECT_NE(lines[0].find("start: no picture"), std::string::npos) << lines[0];
}

TEST_F(ObjectTest, ClassesRunInAFixedOrder) {
    Object& one = objects.New("one");
    one.Add<Quiet>();
    one.Add<Teller>();
    one.Add<First>();
    objects.New("two").Add<First>();
    // Runs just this phase, so no late lines come. Both Firsts run before Teller: the order of
    // classes outranks that of objects.
    lifecycle.RunFrames();
    EXPECT_EQ(Told(), (Lines{"one.created", "one.enabled", "one.start", "one.first", "two.first", "one.frame"}));
}

// A view that ends gives its parts back to a pool first; there they must work again.
TEST_F(ObjectTest, WhatLeavesAnEndingParentLivesOn) {
    BuildMap();
    map->SetActive(true);
    const ObjectRef areaRef = area->Ref(), itemRef = item->Ref();
    area->Destroy();
    EXPECT_TRUE(areaRef);
    // Leaving the ending parent takes back the end that item shared with it.
    item->SetParent(map);
    Frame();
    EXPECT_FALSE(areaRef);
    Told();
    Frame();
    EXPECT_EQ(Told(), (Lines{"map.frame", "item.frame", "map.late", "item.late"}));

    // A new object in the old one's place is not taken for it.
    item->DestroyNow();
    // Takes the slot item has just freed, with a newer generation, so the index in itemRef matches
    // but the generation does not.
    objects.New("other");
    EXPECT_FALSE(itemRef);
}

TEST_F(ObjectTest, ScopesEndWithTheirBehaviour) {
    BuildMap();
    map->SetActive(true);
    const auto say = [](const char* line) { return [line] { told.push_back(line); }; };
    Teller& teller = *item->Get<Teller>();
    teller.Life.Defer(say("life"));
    teller.WhileOn.Defer(say("while on"));
    Told();
    item->SetActive(false);
    item->SetActive(true);
    // The first WhileOn action was used up when item went off, so the second stretch of being on
    // needs its own. Life waits for the end of the component and runs after item.destroyed.
    teller.WhileOn.Defer(say("second"));
    item->DestroyNow();
    EXPECT_EQ(Told(), (Lines{"item.disabled", "while on", "item.enabled", "item.disabled", "second", "item.destroyed",
                             "life"}));
}

TEST_F(ObjectTest, LookUp) {
    BuildMap();
    EXPECT_EQ(map->Find("area/item"), item);
    EXPECT_EQ(map->Find("area/nobody"), nullptr);
    EXPECT_EQ(objects.Find("map/area"), area);
    EXPECT_EQ(map->Down<Teller>(), nullptr);
    EXPECT_EQ(map->Down<Teller>(Inactive::Include), map->Get<Teller>());
    map->SetActive(true);
    EXPECT_EQ(item->Up<Teller>(), item->Get<Teller>());
    EXPECT_EQ(map->AllDown<Behaviour>().size(), 3u);
    EXPECT_EQ(objects.First<Teller>(), map->Get<Teller>());
}

struct MoveListener : Component {
    // Declaring it here changes the type of &T::OnMoved, by which Object::Add tells that the
    // component listens to moves.
    void OnMoved() override { ++Moves; }
    int Moves = 0;
};

TEST_F(ObjectTest, Placement) {
    Object& parent = objects.New("parent");
    parent.SetLocal({.Position = {10, 0, 1}, .Angles = {0, 0, 90}, .Scale = {2, 2, 2}});
    Object& child = parent.NewChild("child");
    child.SetLocalPosition({3, 1, 5});
    const auto near = [](Vec3 a, Vec3 b) { return Distance(a.XY(), b.XY()) < 1e-4f && std::abs(a.Z - b.Z) < 1e-4f; };
    // (3, 1) times 2 is (6, 2), turned by 90 degrees (-2, 6), plus (10, 0) gives (8, 6). Z is only
    // added, 1 + 5, and not scaled.
    EXPECT_TRUE(near(child.WorldPosition(), {8, 6, 6}));

    MoveListener& listener = child.Add<MoveListener>();
    parent.SetLocalPosition({0, 0, 0});
    parent.SetLocalAngle(0);
    // The check above cached the transform. SetLocalPosition() makes it stale and calls OnMoved;
    // SetLocalAngle() finds it stale already.
    EXPECT_EQ(listener.Moves, 1);  // nobody has asked in between
    EXPECT_TRUE(near(child.WorldPosition(), {6, 2, 5}));

    // To another parent and back, mirrored, without a visible change.
    child.SetLocal({.Position = {1, 1, 0}, .Angles = {0, 0, 30}, .Scale = {-1, 1, 1}});
    const Affine before = child.World();
    Object& other = objects.New("other");
    other.SetLocal({.Position = {-3, 4, 0}, .Angles = {0, 0, -70}, .Scale = {0.5f, 0.5f, 1}});
    child.SetParent(&other);
    // A point away from the origin also shows a wrong angle or mirroring, which the position alone
    // would hide.
    EXPECT_TRUE(near(Vec3(child.World() * Vec2{1, 2}), Vec3(before * Vec2{1, 2})));
    EXPECT_LT(child.LocalScale().X, 0);
    child.SetParent(&parent);
    EXPECT_NEAR(child.LocalAngle(), 30, 1e-3);
    EXPECT_NEAR(child.LocalScale().X, -1, 1e-4);
    EXPECT_THROW(parent.SetParent(&child), InvalidOperation);

    child.SetLocal({.Position = {2, 0, 0}});
    // The distance to the fixed point grows with the scale: from 1 to 2, so X goes from 2 to 4.
    child.ScaleAbout({0, 0}, 2);
    EXPECT_TRUE(near(child.LocalPosition(), {4, 0, 0}));
}

// Whoever restores a look when his tween is killed still finds the component that shows it.
TEST_F(ObjectTest, ItsLifeEndsBeforeItsComponents) {
    BuildMap();
    item->Life.Defer([&] { told.push_back(item->Get<Teller>() ? "life" : "too late"); });
    // The map was never switched on, so the Tellers had no created callback and get no destroyed
    // one; "life" is the only line.
    map->DestroyNow();
    EXPECT_EQ(Told(), std::vector<std::string>{"life"});
}

}  // namespace
