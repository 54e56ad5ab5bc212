#include "engine/tween/tween.h"

#include "base/the.h"

#include <gtest/gtest.h>

namespace {

struct Group {
    Scope Life{"group"};
    float Alpha = 0;
    Vec2 Place;
};
struct Alpha {
    using Value = float;
    static float Get(const Group& group) { return group.Alpha; }
    static void Set(Group& group, float value) { group.Alpha = value; }
};
struct Place {
    using Value = Vec2;
    static Vec2 Get(const Group& group) { return group.Place; }
    static void Set(Group& group, Vec2 value) { group.Place = value; }
};

struct World {
    Clock clock;
    Tasks tasks{clock};
    Provide<Tasks> tasksHere{tasks};
    Tweens tweens{clock};
    Provide<Tweens> tweensHere{tweens};
    Scope map{"map"};
    std::string told;

    void Frame(double seconds) {
        clock.Advance(seconds);
        tweens.Step(Tweens::Phase::Normal);
        tasks.RunTurn();
        tweens.Step(Tweens::Phase::Late);
    }
};

Task<> Fly(Scope& map, World* world, Group* group) {
    co_await world->tweens.Sequence(map)
        .Append(world->tweens.To<Alpha>(*group, 1.0f, 0.2))
        .Append(world->tweens.To<Place>(*group, {2, 4}, 0.2).Curve(ease::Linear))
        .Join(world->tweens.To<Alpha>(*group, 0.5f, 0.2).Curve(ease::Linear));
    world->told += "landed";
}

TEST(Tween, First) {
    World world;
    Group group;
    Fly(world.map, &world, &group).Forget();
    world.Frame(0.1);
    EXPECT_EQ(group.Alpha, 0.75f);
    world.Frame(0.2);
    EXPECT_EQ(group.Alpha, 0.75f);
    EXPECT_EQ(group.Place, (Vec2{1, 2}));
    world.Frame(0.1);
    EXPECT_EQ(group.Alpha, 0.5f);
    EXPECT_EQ(world.told, "landed");
}

}  // namespace
