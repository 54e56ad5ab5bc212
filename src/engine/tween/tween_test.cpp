/*
 * Checks easing curves, single tweens, sequences and callbacks in a world whose time is moved by
 * hand, mostly one Frame at a time. Callbacks append marks to world.Told: < for the start, - for a
 * step, > for completion and x for the kill, after the name of the tween if it has one. The tests
 * compare this string and the values of their things. Many times are binary fractions such as
 * 0.25, which lets values be compared exactly.
 */
#include "engine/tween/tween.h"

#include "base/core/error.h"
#include "base/core/log.h"
#include "base/math/random.h"
#include "engine/tween/test_world.h"

#include <gtest/gtest.h>

#include <optional>

namespace {

TEST(Ease, GoesFromStartToEndInItsOwnWay) {
    const struct {
        const char* name;
        // The expected values at 0.2 and 0.7 of the time. For OutQuad they are 1 - 0.8² = 0.36 and
        // 1 - 0.3² = 0.91.
        float at02, at07;
    } cases[] = {
        {"Linear", 0.20000f, 0.70000f},        {"InSine", 0.04894f, 0.54601f},     {"OutSine", 0.30902f, 0.89101f},
        {"InOutSine", 0.09549f, 0.79389f},     {"InQuad", 0.04000f, 0.49000f},     {"OutQuad", 0.36000f, 0.91000f},
        {"InOutQuad", 0.08000f, 0.82000f},     {"InCubic", 0.00800f, 0.34300f},    {"OutCubic", 0.48800f, 0.97300f},
        {"InOutCubic", 0.03200f, 0.89200f},    {"InQuart", 0.00160f, 0.24010f},    {"OutQuart", 0.59040f, 0.99190f},
        {"InOutQuart", 0.01280f, 0.93520f},    {"InQuint", 0.00032f, 0.16807f},    {"OutQuint", 0.67232f, 0.99757f},
        {"InOutQuint", 0.00512f, 0.96112f},    {"InExpo", 0.00391f, 0.12500f},     {"OutExpo", 0.75000f, 0.99219f},
        {"InOutExpo", 0.00781f, 0.96875f},     {"InCirc", 0.02020f, 0.28586f},     {"OutCirc", 0.60000f, 0.95394f},
        {"InOutCirc", 0.04174f, 0.90000f},     {"InBack", -0.04645f, 0.09287f},    {"OutBack", 0.70580f, 1.08020f},
        {"InOutBack", -0.09256f, 1.07883f},    {"InElastic", -0.00195f, 0.12500f}, {"OutElastic", 1.12500f, 1.00391f},
        {"InOutElastic", -0.00391f, 0.97606f}, {"InBounce", 0.06000f, 0.31937f},   {"OutBounce", 0.30250f, 0.93063f},
        {"InOutBounce", 0.11375f, 0.95500f},
    };
    for (const auto& c : cases) {
        const ease::Function ease = ease::Find(c.name);
        ASSERT_TRUE(ease) << c.name;
        EXPECT_NEAR(ease(0), 0, 1e-6) << c.name;
        EXPECT_NEAR(ease(0.2f), c.at02, 2e-5) << c.name;
        EXPECT_NEAR(ease(0.7f), c.at07, 2e-5) << c.name;
        EXPECT_NEAR(ease(1), 1, 1e-6) << c.name;
    }
    // Names are matched with their case, and an unknown one gives an empty function.
    EXPECT_FALSE(ease::Find("outquad"));
}

TEST(Ease, GathersSpeedAndSlowsDown) {
    const struct {
        // Attack and decay are shares of the duration. With both at 0 the curve is linear; with an
        // attack of 1 it is cubic, so 0.5 gives 0.125.
        float attack, decay, at01, at05, at09;
    } cases[] = {{0.25f, 0.25f, 0.008f, 0.5f, 0.992f}, {0, 0, 0.1f, 0.5f, 0.9f}, {1, 0, 0.001f, 0.125f, 0.729f}};
    for (const auto& c : cases) {
        const auto ease = ease::AttackDecay(c.attack, c.decay);
        const float expected[] = {0, c.at01, c.at05, c.at09, 1}, times[] = {0, 0.1f, 0.5f, 0.9f, 1};
        for (int i = 0; i < 5; ++i) EXPECT_NEAR(ease(times[i]), expected[i], 1e-6) << c.attack << " at " << times[i];
    }
    // Together the two shares would take 1.1 of the time.
    EXPECT_THROW(ease::AttackDecay(0.6f, 0.5f), ArgumentError);
}

// --- one tween: alpha from 0 to 8 in a second, linear, in frames of a quarter

TEST(Tween, EndsInOneOfFourWays) {
    // Each way to end is applied after one quarter, when alpha is 2 and "<-" has been told.
    // Completing adds one step and jumps to 8; killing leaves the 2 and skips OnDone.
    const struct {
        const char* name;
        void (*end)(TweenWorld&, Tween, std::optional<Thing>&);
        float alpha;
        const char* told;
        bool isKept = false;
    } cases[] = {
        {"it reaches its end",
         [](TweenWorld& w, Tween, auto&) {
             w.Frame(0.25);
             w.Frame(0.25);
             w.Frame(0.25);
         },
         8, "<----> x"},
        {"it is kept",
         [](TweenWorld& w, Tween, auto&) {
             w.Frame(0.25);
             w.Frame(0.25);
             w.Frame(0.25);
         },
         8, "<---->", true},
        {"complete", [](TweenWorld&, Tween t, auto&) { t.Complete(); }, 8, "<--> x"},
        {"kill", [](TweenWorld&, Tween t, auto&) { t.Kill(); }, 2, "<-x"},
        {"its owner goes", [](TweenWorld& w, Tween, auto&) { w.Map.End(); }, 2, "<-x"},
        {"its target goes", [](TweenWorld&, Tween, auto& thing) { thing->Life.End(); }, 2, "<-x"},
    };
    for (const auto& c : cases) {
        TweenWorld world;
        std::optional<Thing> thing(std::in_place);
        Tween tween = world.Listen(world.Moving.To<Alpha>({world.Map, *thing}, 8.0f, 1).Curve(ease::Linear));
        if (c.isKept) tween.Keep();
        world.Frame(0.25);
        c.end(world, tween, thing);
        std::string told = c.told;
        // The spaces in the table are only there for reading.
        std::erase(told, ' ');
        EXPECT_EQ(world.Told, told) << c.name;
        EXPECT_EQ(thing->Alpha, c.alpha) << c.name;
        EXPECT_EQ(tween.IsActive(), c.isKept) << c.name;
        EXPECT_EQ(tween.IsComplete(), c.isKept) << c.name;
        // Whatever comes after the end must tell nothing more. A kept tween is the exception: it
        // is still active, so Kill ends it with its one x, and Complete then finds it over.
        world.Frame(0.25);
        tween.Kill();
        tween.Complete();
        EXPECT_EQ(world.Told, told + (c.isKept ? "x" : "")) << c.name;
    }
}

TEST(Tween, ShowsTheValueOfItsPosition) {
    using Make = Tween (*)(TweenWorld&, Thing&);
    const Make linear = [](TweenWorld& w, Thing& t) { return w.Moving.To<Alpha>(t, 8.0f, 1).Curve(ease::Linear); };
    const struct {
        const char* name;
        void (*change)(Tween);
        // Alpha grows by 2 in each quarter. With a delay of 0.375, the second frame is 0.125 into
        // the motion and shows 1. A boundary between two loops shows the start of the next one,
        // hence 0 after 6 in "twice", while the last loop stays at its end. Complete does nothing
        // for an endless tween, and the largest int count behaves as endless too.
        std::vector<float> alphas;  // after each quarter of a second
    } cases[] = {
        {"as it is", [](Tween) {}, {2, 4, 6, 8, 8}},
        {"default ease", [](Tween t) { t.Curve(ease::OutQuad); }, {3.5f, 6, 7.5f, 8}},
        {"after a delay", [](Tween t) { t.Delay(0.375); }, {0, 1, 3, 5, 7, 8}},
        {"twice", [](Tween t) { t.Loops(2); }, {2, 4, 6, 0, 2, 4, 6, 8}},
        {"there and back", [](Tween t) { t.Loops(2, true); }, {2, 4, 6, 8, 6, 4, 2, 0, 0}},
        {"for ever", [](Tween t) { t.Loops(Tween::Endless).Complete(); }, {2, 4, 6, 0, 2, 4, 6, 0, 2}},
        {"largest count", [](Tween t) { t.Loops(2147483647, true).Complete(); }, {2, 4, 6, 8, 6, 4, 2, 0, 2}},
        {"stopped", [](Tween t) { t.Stop(); }, {0, 0}},
    };
    for (const auto& c : cases) {
        TweenWorld world;
        Thing thing;
        c.change(linear(world, thing));
        std::vector<float> alphas;
        while (alphas.size() < c.alphas.size()) {
            world.Frame(0.25);
            alphas.push_back(thing.Alpha);
        }
        EXPECT_EQ(alphas, c.alphas) << c.name;
    }
}

TEST(Tween, ReadsItsStartWhenItBegins) {
    TweenWorld world;
    Thing thing;
    thing.Angle = 350;
    world.Moving.To<Angle>(thing, 20, 0.5).Delay(0.25).Curve(ease::Linear);
    world.Moving.By<Place>(thing, {2, 4}, 0.5).Delay(0.25).Curve(ease::Linear);
    // These writes come after the creation but before the delay has passed, so they are the start
    // values. Halfway, the angle is 340 + 40 / 2 = 360; a start read at creation would give 365.
    // It is not wrapped to 0. The place is {1, 1} plus half of {2, 4}.
    thing.Angle = 340;
    thing.Place = {1, 1};
    world.Frame(0.25);
    world.Frame(0.25);
    EXPECT_EQ(thing.Angle, 360) << "the shortest way";
    EXPECT_EQ(thing.Place, (Vec2{2, 3}));
}

struct ThingRef {  // may outlive its thing
    std::optional<Thing>* thing;
    // Tells the tween which scope ends its target, or null if the thing is already gone.
    friend Scope* LifeOf(const ThingRef& ref) { return *ref.thing ? &(*ref.thing)->Life : nullptr; }
};
struct RefAlpha {
    using Value = float;
    // Get and Set do not check the optional. They rely on the tween being killed when the scope of
    // the thing ends.
    static float Get(ThingRef ref) { return (*ref.thing)->Alpha; }
    static void Set(ThingRef ref, float value) { (*ref.thing)->Alpha = value; }
};

TEST(Tween, KeepsAHandleAndEndsWithItsThing) {
    TweenWorld world;
    std::optional<Thing> thing(std::in_place);
    world.Listen(world.Moving.To<RefAlpha>(ThingRef{&thing}, 1.0f, 0.5).Curve(ease::Linear));
    world.Frame(0.25);
    EXPECT_EQ(thing->Alpha, 0.5f);
    // Destroying the thing ends its scope, which kills the tween at once, without another frame.
    thing.reset();
    EXPECT_EQ(world.Told, "<-x");
    // For a thing that is gone, the caller gets a handle that is not active, even though the other
    // scope still lives.
    EXPECT_FALSE(world.Moving.To<RefAlpha>({world.Map, ThingRef{&thing}}, 1.0f, 0.5).IsActive());
}

TEST(Tween, RunsInItsTimeAndPhase) {
    TweenWorld world;
    Thing thing;
    world.Time.SetScale(0);
    // A length of 0 is not enough to run it: it waits until scaled time moves, which is why it is
    // told only in the last part.
    world.Listen(world.Moving.To<Alpha>(thing, 1, 0), "a");  // a popup that opens while time stands still
    world.Listen(world.Moving.After(world.Map, 0.25, {}), "b").On(Time::Real);
    world.Listen(world.Moving.After(world.Map, 0, {}), "c").On(Time::Real).Late().OnDone([&] {
        world.Moving.After(world.Map, 0, world.Tells("d")).On(Time::Real);  // next frame
    });
    world.Time.Advance(0.25);
    // The phases are stepped one by one here to tell them apart. The late step runs c alone and
    // leaves b for the normal one. OnDone has replaced the mark of c, so there is no "c>", and d,
    // made in that callback, is not yet run by the normal step that follows.
    world.Moving.Step(Tweens::Phase::Late);
    EXPECT_EQ(world.Told, "c<c-cx");
    world.Moving.Step(Tweens::Phase::Normal);
    EXPECT_EQ(world.Told, "c<c-cxb<b-b>bx");

    world.Told.clear();
    world.Time.SetScale(1);
    world.Frame(0.25);
    EXPECT_EQ(world.Told, "a<a-a>axd");
}

TEST(Tween, EachHandsOutNumbers) {
    TweenWorld world;
    std::vector<int> counted;
    // The steps are at 1.25, 2.5, 3.75 and 5, and are rounded rather than cut off.
    world.Moving.Each(world.Map, 0, 5, 1, [&](int coins) { counted.push_back(coins); }).Curve(ease::Linear);
    for (int i = 0; i < 4; ++i) world.Frame(0.25);
    EXPECT_EQ(counted, (std::vector<int>{1, 2, 4, 5}));  // halves go to the even neighbour
}

TEST(Tween, SpecialMotions) {
    const RandomServices random(7);
    TweenWorld world;
    Thing punched, curved, bent, hopping, shaken;
    punched.Alpha = 1;
    hopping.Place = {0, 1};
    shaken.Place = {5, 5};
    const auto linear = [](Tween tween) { return tween.Curve(ease::Linear); };
    world.Moving.Punch<Alpha>(punched, 0.5f, 1, 6, 0.5f);
    linear(world.Moving.Bezier<Place>(curved, {0, 0}, {2, 4}, {4, 0}, 1));
    linear(world.Moving.Bezier<Place>(bent, {0, 0}, {0, 4}, {4, 4}, {4, 0}, 1));
    linear(world.Moving.Jump<Place>(hopping, {4, 3}, 2, 2, 1));

    const auto near = [](Vec2 a, Vec2 b) { return Distance(a, b) < 1e-5f; };
    world.Frame(0.25);
    EXPECT_NEAR(punched.Alpha, 1 - 0.5 * 0.5 * 0.75 * 0.75, 1e-5);  // sin(6 pi / 4) is a full back-swing
    // A quarter along, the handle weighs 2 · 0.75 · 0.25 = 0.375 and the end 0.0625: {0.75, 1.5} +
    // {0.25, 0}.
    EXPECT_TRUE(near(curved.Place, {1, 1.5f}));
    // The handles weigh 0.421875 and 0.140625, and the end 0.015625, which adds up to {0.625,
    // 2.25}.
    EXPECT_TRUE(near(bent.Place, {0.625f, 2.25f}));
    EXPECT_TRUE(near(hopping.Place, {1, 3.5f}));  // on top of the first hop
    for (int i = 0; i < 3; ++i) world.Frame(0.25);
    // From here on the comparisons are exact: a motion must land on its target itself, not on a
    // rounded result of its formula.
    EXPECT_EQ(punched.Alpha, 1);
    EXPECT_EQ(curved.Place, (Vec2{4, 0}));
    EXPECT_EQ(bent.Place, (Vec2{4, 0}));
    EXPECT_EQ(hopping.Place, (Vec2{4, 3}));
}

TEST(Tween, ShakesAboutItsPlace) {
    RandomServices random(7);
    const Provide<RandomServices> here(random);
    TweenWorld world;
    Thing thing;
    thing.Place = {5, 5};
    // A strength of 0 in Y must leave Y untouched, so it is compared exactly in every frame. The
    // fixed seed makes each run the same.
    world.Moving.Shake<Place>(thing, {1, 0}, 1, 8);
    float farthest = 0;
    // Fifteen of sixteen frames stay within the shake; the one after the loop lands on the
    // starting place.
    for (int i = 0; i < 15; ++i) {
        world.Frame(1 / 16.0);
        farthest = std::max(farthest, Distance(thing.Place, {5, 5}));
        EXPECT_EQ(thing.Place.Y, 5);
    }
    EXPECT_GT(farthest, 0.1f);
    EXPECT_LT(farthest, 1);
    world.Frame(1 / 16.0);
    EXPECT_EQ(thing.Place, (Vec2{5, 5}));
}

// --- sequences

TEST(Sequence, PlaysItsMembersInTheirTime) {
    TweenWorld world;
    Thing thing;
    // The empty OnStep replaces the one set by Listen, so that the table shows only starts, ends
    // and kills.
    const auto alpha = [&](float to, const char* name) {
        return world.Listen(world.Moving.To<Alpha>(thing, to, 0.25).Curve(ease::Linear), name).OnStep({});
    };
    const Tween nested = world.Moving.Sequence(world.Map).Append(alpha(8, "c")).Delay(0.125).OnDone(world.Tells("n"));
    const Tween whole = world
                            .Listen(world.Moving.Sequence(world.Map)
                                        .Append(alpha(2, "a"))
                                        .Join(world.Moving.By<Place>(thing, {1, 0}, 0.5).Curve(ease::Linear))
                                        .Call(world.Tells("!"))
                                        .Append(alpha(4, "b"))
                                        .Interval(0.25)
                                        .Append(nested)
                                        .CallAt(0.125, world.Tells("?")))
                            .OnStep({});
    // a runs from 0 to 0.25 and the joined move from 0 to 0.5, where the call and b follow. b ends
    // at 0.75, the interval at 1, and nested adds its delay of 0.125 and its 0.25.
    EXPECT_EQ(whole.Duration(), 1.375);
    nested.Kill();
    nested.Loops(5);  // both too late: it belongs to the sequence

    // Within a frame, members are played in order of their start, each up to the current time. So
    // "a>" comes before "?", though the call is due at 0.125 and a ends at 0.25. Finished members
    // are killed only when the whole sequence is over, after its own ">".
    const struct {
        double seconds;
        float alpha, x;
        const char* told;
    } frames[] = {
        {0.0625, 0.5f, 0.125f, "<a<"},
        {0.25, 2, 0.625f, "a>?"},  // past the end of a
        {0.3125, 3, 1, "!b<"},     // into b, with what was left over
        {0.25, 4, 1, "b>"},
        {0.25, 4, 1, "c<"},
        {0.0625, 5, 1, ""},
        {0.3, 8, 1, "c>n>axbxcxx"},
    };
    for (const auto& frame : frames) {
        world.Told.clear();
        world.Frame(frame.seconds);
        EXPECT_EQ(world.Told, frame.told) << "at " << world.Time.Time();
        EXPECT_NEAR(thing.Alpha, frame.alpha, 1e-5) << "at " << world.Time.Time();
        EXPECT_NEAR(thing.Place.X, frame.x, 1e-5) << "at " << world.Time.Time();
    }
}

TEST(Sequence, CarriesLeftOverTime) {
    TweenWorld world;
    int steps = 0;
    const Tween climb = world.Moving.Sequence(world.Map);
    for (int i = 0; i < 100; ++i) climb.Append(world.Moving.After(world.Map, 0.011, [&] { ++steps; }));
    for (int frame = 1; frame <= 60; ++frame) {
        world.Frame(1.0 / 60);
        // A frame of 16.7 ms passes one or two calls that are 11 ms apart: one after the first
        // frame, three after the second. If each call started counting anew at a frame, only one
        // per frame would run.
        ASSERT_EQ(steps, std::min(100, static_cast<int>(frame / 60.0 / 0.011))) << frame;
    }
}

TEST(Sequence, GoesOnWithoutAMemberWhoseTargetIsGone) {
    TweenWorld world;
    Thing thing;
    std::optional<Thing> fleeting(std::in_place);
    world.Listen(world.Moving.Sequence(world.Map)
                     .Append(world.Listen(world.Moving.To<Alpha>(*fleeting, 1.0f, 0.5), "a"))
                     .Append(world.Moving.To<Alpha>(thing, 1.0f, 0.25)));
    world.Frame(0.25);
    // Only the member is killed. Its time stays reserved, so the sequence still ends at 0.75 and
    // not earlier.
    fleeting.reset();
    for (int i = 0; i < 3; ++i) world.Frame(0.25);
    EXPECT_EQ(world.Told, "<a<a--ax-->x");
    EXPECT_EQ(thing.Alpha, 1);
}

TEST(Sequence, AnEndlessMemberKeepsItGoing) {
    TweenWorld world;
    Thing thing;
    const Tween sequence = world.Moving.Sequence(world.Map)
                               .Append(world.Moving.To<Alpha>(thing, 1.0f, 0.25).Loops(2147483647, true))
                               .Append(world.Moving.To<Place>(thing, {1, 1}, 0.25));
    for (int i = 0; i < 9; ++i) world.Frame(0.25);
    // After an endless member there is no end to jump to, so this changes nothing. Alpha is 1
    // because 2.25 seconds are nine passes, a turning point, and the second member is never
    // reached.
    sequence.Complete();
    EXPECT_TRUE(sequence.IsPlaying());
    EXPECT_EQ(thing.Alpha, 1);
    EXPECT_EQ(thing.Place, Vec2());
}

// --- what callbacks may do

TEST(Tween, CallbacksMayChangeTheirOwnTween) {
    TweenWorld world;
    Thing thing;
    // The callbacks below capture the variable tween, not a copy, so they act on the handle
    // assigned last.
    const auto start = [&](double seconds) {
        world.Told.clear();
        thing.Alpha = 0;
        return world.Listen(world.Moving.To<Alpha>(thing, 1.0f, seconds));
    };

    Tween tween = start(1);
    tween.OnStep([&] {
        world.Told += '-';
        // Complete makes a step of its own, which must not call this callback again from within
        // itself.
        tween.Complete();
    });
    world.Frame(0.25);
    EXPECT_EQ(world.Told, "<->x") << "completes itself, and is not called inside itself";

    tween = start(1);
    tween.OnStart([&] {
        world.Told += '<';
        // A kill at the start comes before the first step, so neither a step nor OnDone follows.
        tween.Kill();
    });
    world.Frame(0.25);
    EXPECT_EQ(world.Told, "<x");

    tween = start(0.25).Keep().OnDone([&] {
        world.Told += '>';
        // Restart sets the value back at once, which is why alpha is 0 after the last frame. No x
        // is told, because a kept tween is not killed by completing.
        tween.Restart();
    });  // a pulse
    for (int i = 0; i < 3; ++i) world.Frame(0.25);
    EXPECT_EQ(world.Told, "<-><-><->");
    EXPECT_EQ(thing.Alpha, 0);

    // A press that is still running when the finger leaves: its end starts the release.
    tween.OnDone([&] {
        // This replaces the callback that is running. The old function must live until it returns,
        // since the next line still uses its captured world.
        tween.OnDone(world.Tells("released"));
        world.Told += "pressed ";
    });
    tween.Restart();
    world.Told.clear();
    world.Frame(0.25);
    tween.Restart();
    world.Frame(0.25);
    EXPECT_EQ(world.Told, "<-pressed <-released");
}

TEST(Tween, AFailingCallbackIsLoggedAndTheRestGoesOn) {
    TweenWorld world;
    Thing thing;
    std::vector<std::string> errors;
    const LogWatch watch([&](const LogLine& line) { errors.emplace_back(line.Text); });
    // This callback replaces the one that tells "<". The exception must not leave Frame: it
    // becomes one log line, and the step, the completion and the kill still follow.
    world.Listen(world.Moving.To<Alpha>(thing, 1.0f, 0.25)).OnStart([] { throw std::runtime_error("no widget"); });
    world.Frame(0.25);
    EXPECT_EQ(world.Told, "->x");
    EXPECT_EQ(errors, std::vector<std::string>{"thing: no widget"});
}

// The handle is a parameter by value, so the coroutine keeps its own copy across the wait.
Task<> Fly(Scope&, TweenWorld* world, Tween flight) {
    co_await flight;
    world->Told += "landed";
}

TEST(Tween, CanBeWaitedFor) {
    const struct {
        const char* name;
        void (*end)(TweenWorld&, Tween);
    } cases[] = {
        {"done", [](TweenWorld& w, Tween) { w.Frame(0.25); }},
        {"killed",
         [](TweenWorld& w, Tween t) {
             t.Kill();
             w.Frame(0);
         }},
        {"kept",
         [](TweenWorld& w, Tween t) {
             t.Keep();
             w.Frame(0.25);
         }},
        {"over before", [](TweenWorld&, Tween) {}},
    };
    for (const auto& c : cases) {
        TweenWorld world;
        Thing thing;
        const Tween flight = world.Moving.To<Alpha>(thing, 1.0f, 0.5);
        world.Frame(0.25);
        // Waiting for a tween that is already over must not block: this case runs no further
        // frame, yet expects the task to have gone on.
        if (c.name == std::string("over before")) flight.Kill();
        Fly(world.Map, &world, flight).Forget();
        c.end(world, flight);
        EXPECT_EQ(world.Told, "landed") << c.name;
    }
}

}  // namespace
