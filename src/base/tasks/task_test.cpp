/*
 * Drives coroutine tasks with a hand-stepped clock and checks in which frame they go on, what
 * their awaiters receive and when their locals are released. The tests run on a fresh World, whose
 * Frames() advances the clock, runs the tasks' turn and then the end of the frame. Many
 * coroutines, and the destructors of their locals, append to World::told, so one string comparison
 * covers both what ran and in which order. Failures that reach the log are collected in
 * World::errors.
 */
#include "base/tasks/task.h"

#include "base/core/log.h"
#include "base/tasks/main_thread.h"

#include <gtest/gtest.h>

#include <memory>
#include <thread>

namespace {

// A frame is a sixtieth of a second.
struct World {
    Clock clock;
    Provided<Tasks> tasks{clock};
    std::vector<std::string> errors;
    LogWatch watch{[this](const LogLine& line) { errors.emplace_back(line.Text); }};
    std::string told;
    // Must stay below told and tasks: members are destroyed in reverse order, so the scopes end
    // first, and locals released by that can still write to told.
    Scope map{"map"}, left{"left", map};

    World() { left.End(); }
    // The clock moves first, so tasks that go on in this turn already see the new frame number and
    // time.
    void Turn() {
        clock.Advance(1.0 / 60);
        tasks.RunTurn();
    }
    void Frames(int count) {
        while (count-- > 0) {
            Turn();
            tasks.RunEndOfFrame();
        }
    }
};

struct Releases {  // what a task holds
    World* world;
    char name;
    // Runs when the coroutine frame gives up its locals, so the position of the letter in told
    // shows when that happened relative to other steps.
    ~Releases() { world->told += name; }
};

// --- waits

constexpr int AtOnce = 0;

template <class Wait>
Task<> After(Scope&, World* world, Wait (*wait)(World&), bool fromTurn, int* frame) {
    // Moves the start of the measured wait into a turn. The frame count is read only afterwards,
    // so this extra wait is not measured.
    if (fromTurn) co_await Turn();
    const std::int64_t begin = world->clock.Frame();
    co_await wait(*world);
    *frame = static_cast<int>(world->clock.Frame() - begin);
}

// Returns the frames that the wait took, or -1 if it was not over within 100 frames. A wait that
// ends at once gives 0 before the loop, which then runs no frame.
template <class Wait>
int FramesOf(Wait (*wait)(World&), bool fromTurn, float scale = 1) {
    World world;
    world.clock.SetScale(scale);
    int frame = -1;
    // Started between two frames, the first turn is one frame away.
    After(world.map, &world, wait, fromTurn, &frame).Forget();
    for (int i = 0; i < 100 && frame < 0; ++i) world.Frames(1);
    return frame;
}

TEST(Task, WaitsEndInTheirFrame) {
    using task::Wait;
    // Frames(n) goes on n + 1 frames later, so 3 gives 4. EndOfFrame() begun inside a turn gives
    // 0, because the end of that same frame is still to come. Half a second is 30 frames of 1/60
    // s, or 60 at scale 0.5; at scale 0 game time never gets there, hence -1.
    const struct {
        const char* name;
        Wait (*wait)(World&);
        int before, inside;  // frames until it goes on, begun before a frame's turn and inside it
        float scale = 1;
    } cases[] = {
        {"turn", [](World&) { return Turn(); }, 1, 1},
        {"no frames", [](World&) { return Frames(0); }, 1, 1},
        {"three frames", [](World&) { return Frames(3); }, 4, 4},
        {"next frame", [](World&) { return NextFrame(); }, 1, 1},
        {"end of frame", [](World&) { return EndOfFrame(); }, 1, 0},
        {"no seconds", [](World&) { return Seconds(0); }, AtOnce, AtOnce},
        {"half a second", [](World&) { return Seconds(0.5); }, 30, 30},
        {"half a second in slow motion", [](World&) { return Seconds(0.5); }, 60, 60, 0.5f},
        {"game time that stands still", [](World&) { return Seconds(0.5); }, -1, -1, 0},
        {"real time goes on", [](World&) { return Seconds(0.5, Time::Real); }, 30, 30, 0},
        {"scope that has ended", [](World& world) { return Seconds(5, world.left); }, AtOnce, AtOnce},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(FramesOf(c.wait, false, c.scale), c.before) << c.name;
        EXPECT_EQ(FramesOf(c.wait, true, c.scale), c.inside) << c.name;
    }
}

Task<> AskFrames(Scope&, World* world, int* frames) {
    co_await NextFrame();
    frames[0] = static_cast<int>(world->clock.Frame());
    co_await Turn();
    frames[1] = static_cast<int>(world->clock.Frame());
}

TEST(Task, ATurnMayBeOfThisFrameTheNextFrameNever) {
    World world;
    // Enters frame 1 without running its turn, so both tasks start in a frame whose turn is still
    // ahead.
    world.clock.Advance(1.0 / 60);
    int frames[2] = {}, turn = 0;
    AskFrames(world.map, &world, frames).Forget();
    After<task::Wait>(world.map, &world, [](World&) { return Turn(); }, false, &turn).Forget();
    // The expected result is 0, which is also the initial value. With -1 here, only a write during
    // the coming turn can satisfy the check.
    turn = -1;
    world.tasks.RunTurn();
    EXPECT_EQ(turn, 0);
    EXPECT_EQ(frames[0], 0);
    world.Frames(2);
    EXPECT_EQ(frames[0], 2);
    EXPECT_EQ(frames[1], 3);
}

// The counter runs through all the conditions. The first is tested at the start and in frames 1
// and 2, giving 3. The second is tested at once (4) and in frame 3 (5), then idle ends and it is
// not tested again. The last one throws on its first test, with 6.
Task<> Watch(Scope&, World* world, Scope* idle) {
    const Releases local{world, '~'};
    int tests = 0;
    co_await Until([&] { return ++tests == 3; });
    world->told += std::to_string(tests);
    co_await Until([&] { return ++tests == 100; }, *idle);
    world->told += std::to_string(tests);
    co_await EndOf(*idle);
    world->told += 'e';
    co_await Until([&]() -> bool { throw std::runtime_error("no view after " + std::to_string(++tests)); });
}

TEST(Task, ConditionsAreTestedAtOnceAndThenEachTurn) {
    World world;
    Scope idle("idle");
    Watch(world.map, &world, &idle).Forget();
    world.Frames(1);
    EXPECT_EQ(world.told, "");
    world.Frames(1);
    EXPECT_EQ(world.told, "3");
    world.Frames(1);
    idle.End();
    EXPECT_EQ(world.told, "3") << "never inside the call";
    world.Frames(1);
    EXPECT_EQ(world.told, "35e~");
    ASSERT_EQ(world.errors.size(), 1u);
    // A failure that nobody awaits is logged with the name of the task's scope and the place of
    // its last wait.
    EXPECT_TRUE(world.errors[0].starts_with("map, after task_test.cpp:")) << world.errors[0];
    EXPECT_TRUE(world.errors[0].ends_with(": no view after 6")) << world.errors[0];
}

// The failed wait had been given idle as well. If it stayed tied to that scope, idle.End() in the
// test would cut the five seconds short and "too early" would be told.
Task<> Recover(Scope&, World* world, Scope* idle) {
    try {
        co_await Until([]() -> bool { throw std::runtime_error("no view"); }, *idle);
    } catch (const std::exception&) {
        world->told += '!';
    }
    co_await Seconds(5);
    world->told += "too early";
}

TEST(Task, AFailedConditionLeavesNothingToWakeIt) {
    World world;
    Scope idle("idle");
    Recover(world.map, &world, &idle).Forget();
    idle.End();
    world.Frames(2);
    EXPECT_EQ(world.told, "!");
}

Task<> UntilClosed(Scope& popup, World* world, int test) {
    const Releases local{world, 'r'};
    co_await Until([&] {
        if (test-- > 0) return false;
        // Ends the task's scope from inside the condition that the task is waiting for. Although
        // the condition then returns true, the task must not go on, and its local must be released
        // exactly once.
        popup.End();
        return true;
    });
    world->told += "never";
}

TEST(Task, AConditionMayEndItsOwnTask) {
    // With 0 the scope ends in the test made at the start, with 1 in the first turn, with 2 in the
    // second.
    for (const int test : {0, 1, 2}) {
        World world;
        Scope popup("popup");
        UntilClosed(popup, &world, test).Forget();
        world.Frames(3);
        EXPECT_EQ(world.told, "r") << test;
    }
}

// --- results, failures and ends

enum class Mood { None, Good };

Task<Mood> Ask(Scope&, World* world, char name, bool fails) {
    const Releases local{world, name};
    co_await Turn();
    if (fails) throw std::runtime_error("no card");
    co_return Mood::Good;
}

Task<> Listen(Scope&, World* world, Task<Mood> asked) {
    try {
        world->told += co_await asked == Mood::Good ? '+' : '0';
    } catch (const std::exception& error) {
        world->told += '!';
    }
}

// Two listeners share one outcome, so the result or the exception must reach both. An ended scope
// gives them a default Mood, which is None and tells '0'. In the last case the scope ends before
// the task's first turn, so it never gets to throw and nothing is logged.
TEST(Task, WhoWaitsGetsTheResultTheFailureOrNothing) {
    const struct {
        const char* name;
        bool fails, ends, waits;
        const char* told;
        std::size_t errors;
    } cases[] = {
        {"result", false, false, true, "a++", 0},
        {"failure", true, false, true, "a!!", 0},
        {"scope ended", false, true, true, "a00", 0},
        {"nobody waits", true, false, false, "a", 1},
        {"nobody waits and it ends", true, true, false, "a", 0},
    };
    for (const auto& c : cases) {
        World world;
        Scope popup("popup");
        Task<Mood> asked = Ask(popup, &world, 'a', c.fails);
        for (int i = 0; c.waits && i < 2; ++i) Listen(world.map, &world, asked).Forget();
        if (c.ends) popup.End();
        world.Frames(1);
        // Gives up the test's own handle before the errors are counted; a failure that nobody
        // awaited must be in the log by then.
        asked = {};
        EXPECT_EQ(world.told, c.told) << c.name;
        EXPECT_EQ(world.errors.size(), c.errors) << c.name;
    }
}

// The result cannot be copied, so this covers the path on which an awaiter moves the value out of
// the shared state.
Task<std::unique_ptr<int>> Make(Scope&) {
    co_await Turn();
    co_return std::make_unique<int>(7);
}

struct View {  // its tasks belong to its Life
    World* world;
    Scope Life{"view"};
    Answer<Mood> mood{Life};

    // Has no Scope parameter: the promise takes the Life of the object that the method is called
    // on.
    Task<> Show() {
        world->told += std::to_string(*co_await Make(Life));
        world->told += co_await mood.Asked() == Mood::Good ? '+' : '0';
    }
};

TEST(Task, TheFirstAnswerWinsAndAClosedViewGivesNone) {
    World world;
    {
        View view{&world};
        view.Show().Forget();
        world.Frames(1);
        EXPECT_TRUE(view.mood.Give(Mood::Good));
        EXPECT_FALSE(view.mood.Give(Mood::None));
        EXPECT_EQ(world.told, "7");
        world.Frames(1);
        EXPECT_EQ(world.told, "7+");
    }
    Task<Mood> asked;
    {
        View view{&world};
        asked = view.mood.Asked();
        // This listener belongs to the map and outlives the view, so it tells '0'. Show() belongs
        // to the view and ends with it, telling nothing.
        Listen(world.map, &world, asked).Forget();
        view.Show().Forget();
    }
    world.Frames(1);
    EXPECT_EQ(asked.Status(), TaskStatus::Cancelled);
    EXPECT_EQ(world.told, "7+0");
}

// Ends its own scope, and with it the caller whose local it still uses.
Task<> Close(Scope& popup, World* world, std::string* lent) {
    const Releases local{world, 'i'};
    co_await Turn();
    popup.End();
    *lent += "used";
    world->told += *lent;
    // Zero seconds are normally over at once, but after popup.End() this is where the task stops.
    // Its frame goes first and the caller's second, hence "io".
    co_await Seconds(0);
    world->told += "never";
}
Task<> Caller(Scope& popup, World* world) {
    const Releases local{world, 'o'};
    std::string lent = "still ";
    co_await Close(popup, world, &lent);
}

// Ends those who hold something of its own, which dies right after them.
Task<> Borrower(Scope&, World* world, std::string* lent) {
    struct Returns {
        World* world;
        std::string* lent;
        ~Returns() { world->told += *lent; }
    } local{world, lent};
    co_await Seconds(5);
}
Task<> Lender(Scope& map, World* world) {
    std::string lent = "back";
    co_await Turn();
    // Declared after lent, so it is destroyed first. That ends Borrower, whose local reads lent
    // while it still exists.
    Scope race("race", map);
    Borrower(race, world, &lent).Forget();
}

TEST(Task, LocalsStayAsLongAsTheyMayBeUsed) {
    World world;
    Scope popup("popup");
    Caller(popup, &world).Forget();
    world.Frames(1);
    EXPECT_EQ(world.told, "still usedio");

    world.told.clear();
    Lender(world.map, &world).Forget();
    world.Frames(1);
    EXPECT_EQ(world.told, "back");

    world.told.clear();
    Caller(popup, &world).Forget();  // in a scope that has ended nothing starts
    EXPECT_EQ(world.told, "");
}

Task<int> Number(Scope&, World* world, double after, int value) {
    const Releases local{world, static_cast<char>('0' + value)};
    co_await Seconds(after);
    if (value == 0) throw std::runtime_error("zero");
    co_return value;
}
// After 0.1 s, which is 6 frames, quick releases '2' and wins with index 1; ending race then
// releases '1' from slow. In the group, the failing task releases '0' and the other '3' before the
// exception arrives. It counts as received, so nothing is logged.
Task<> Race(Scope& map, World* world) {
    Scope race("race", map);
    const Task<int> slow = Number(race, world, 5, 1), quick = Number(race, world, 0.1, 2);
    const int winner = co_await AnyOf(race, slow, quick);
    race.End();
    world->told += winner == 1 ? " quick" : " slow";
    try {
        co_await AllOf(map, Number(map, world, 0.2, 3), Number(map, world, 0.1, 0), quick);
    } catch (const std::exception& error) {
        world->told += error.what();
    }
}

TEST(Task, RacesAndGroups) {
    World world;
    Race(world.map, &world).Forget();
    world.Frames(6);
    EXPECT_EQ(world.told, "21 quick");
    world.Frames(20);
    EXPECT_EQ(world.told, "21 quick03zero");
    EXPECT_TRUE(world.errors.empty());
}

TEST(Task, LaterCountsWholeMilliseconds) {
    World world;
    Scope idle("idle");
    const auto tell = [&](char what) { return [&world, what] { world.told += what; }; };
    // Stops game time, so 'b' can only come if the delay runs in real time: 0.5 s is 30 frames,
    // and 29 are not enough.
    world.clock.SetScale(0);
    Later(world.map, 0.0009, tell('a'));  // none: at once
    EXPECT_EQ(world.told, "a");
    Later(world.map, 0.5, tell('b'));
    Later(idle, 0.1, tell('c'));
    idle.End();
    Later(idle, 0, tell('d'));
    world.Frames(29);
    EXPECT_EQ(world.told, "a");
    world.Frames(1);
    EXPECT_EQ(world.told, "ab");
}

TEST(MainThread, RunsWhatCameBeforeInOrder) {
    World world;
    std::thread([&] {
        for (char what : {'a', 'b'}) The<MainThread>().Add([&world, what] { world.told += what; });
    }).join();
    // An action added while the actions run waits for the next call, so 'd' is missing from the
    // first result. The exception below is logged and does not keep 'c' from running.
    The<MainThread>().Add([&] { The<MainThread>().Add([&] { world.told += 'd'; }); });
    The<MainThread>().Add([] { throw std::runtime_error("late answer"); });
    The<MainThread>().Add([&] { world.told += 'c'; });
    world.tasks.RunMainThreadActions();
    EXPECT_EQ(world.told, "abc");
    world.tasks.RunMainThreadActions();
    EXPECT_EQ(world.told, "abcd");
    EXPECT_EQ(world.errors.size(), 1u);
}

}  // namespace
