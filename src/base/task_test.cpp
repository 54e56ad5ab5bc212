/*
 * Steps a Clock and Tasks by hand and reads from one shared string how far each coroutine has
 * come.
 */
#include "base/task.h"

#include "base/log.h"
#include "base/the.h"

#include <gtest/gtest.h>

#include <memory>

namespace {

struct World {
    Clock clock;
    Tasks tasks{clock};
    Provide<Tasks> here{tasks};
    // Declared after tasks, so it is destroyed first and ends whatever still waits in it while
    // Tasks exists.
    Scope map{"map"};
    std::string told;

    void Frame(double seconds = 1.0 / 60) {
        clock.Advance(seconds);
        tasks.RunTurn();
        tasks.RunEndOfFrame();
    }
};

Task<> Tell(Scope&, World* world, char what) {
    world->told += what;
    co_await Turn();
    world->told += what;
}
Task<int> Number(Scope&, int value, double after) {
    co_await Seconds(after);
    co_return value;
}
Task<> Add(Scope& map, World* world) {
    int sum = co_await Number(map, 1, 0) + co_await Number(map, 2, 0.1);
    world->told += std::to_string(sum);
}
Task<> Broken(Scope&) {
    co_await Turn();
    throw std::runtime_error("no card");
}

TEST(Task, First) {
    World world;
    Tell(world.map, &world, 'a').Forget();
    Add(world.map, &world).Forget();
    Broken(world.map).Forget();
    world.Frame();
    EXPECT_EQ(world.told, "aa");
    // The second Number starts only when the first is done, and its 0.1 s needs several frames of
    // 1/60 s.
    for (int i = 0; i < 10; ++i) world.Frame();
    EXPECT_EQ(world.told, "aa3");
    Tell(world.map, &world, 'b').Forget();
    world.map.End();
    // 'b' was written before End, but its second letter never comes; this task starts in an ended
    // scope and writes nothing.
    Tell(world.map, &world, 'c').Forget();
    world.Frame();
    EXPECT_EQ(world.told, "aa3b");
}

}  // namespace
