/*
 * Runs small features and compares what their systems write into a Journal, a shared text that
 * steps add words to, so that order, repeats and skipped runs show in one string. The Journal has
 * to be provided before such a step runs, because steps and callbacks fetch it with The. Where a
 * test uses entities, its Contexts is declared before the feature and so outlives the systems. Two
 * tests call Execute from within a callback, since a list has to bear being run inside itself.
 */
#include "ecs/feature.h"

#include <gtest/gtest.h>

#include <string>

#include "base/core/log.h"
#include "ecs/contexts.h"
#include "ecs/reactive.h"
#include "ecs/steps.h"
#include "ecs/subscriptions.h"

namespace {

struct Journal {
    std::string Text;
    // Leaves the text empty, so the next comparison sees only what was written after this one.
    std::string Take() { return std::exchange(Text, {}); }
};

struct Request {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "Request", .Events = {{On::Added, 1}}, .Cleanup = {Ends::Entity, 1}};
    int Value = 0;
};

struct ClockSystem {
    void Initialise(Journal& journal) { journal.Text += "begin "; }
    void Execute(Journal& journal) { journal.Text += "clock "; }
    void TearDown(Journal& journal) { journal.Text += "end "; }
};
// Single throws when several entities match, so two requests make Execute fail. Cleanup shows that
// a system that failed still gets its later steps.
template <class T>
struct FailingSystem {
    void Execute(GameContext& game) { game.Group(All<T>()).Single(); }
    void Cleanup(Journal& journal) { journal.Text += "tidy "; }
};
class RequestSystem : public Reactive {
public:
    // The callback is handed only the entity, so it fetches the Journal itself. It writes one word
    // per request.
    RequestSystem() : Reactive(Added<Request>(), [](GameEntity) { The<Journal>().Text += "request "; }) {}
};

class ReadyFeature : public Feature {
public:
    // The systems are added while this feature has no parent yet, so Take has to bring their steps
    // and their wakefulness to the parent afterwards.
    ReadyFeature() {
        Add<ClockSystem>();
        Add<RequestSystem>();
    }
};

}  // namespace

TEST(Feature, RunsItsSystemsInTheWrittenOrder) {
    Provided<Journal> journal;
    Contexts contexts;
    std::string logged;
    LogWatch watch([&](const LogLine& line) { logged += line.Text; });

    Feature app{"App"};
    app.Add<ClockSystem>();
    Feature& game = app.Add<Feature>("Game");
    game.Add<FailingSystem<Request>>();
    game.Add<RequestSystem>();
    app.Add<EventsOf<GameContext>>();
    app.Add<CleanupOf<GameContext>>();
    Subscriptions listeners;
    listeners.On<Added<Request>>(contexts.Game, [&] { journal.Text += "event "; });

    app.Initialise();
    contexts.Game.Create(Request{1});
    contexts.Game.Create(Request{2});
    app.Execute();
    app.Cleanup();
    // Two requests give two words from the reactive system and two from the listener.
    // FailingSystem adds nothing in Execute, but "tidy" in Cleanup.
    EXPECT_EQ(journal.Take(), "begin clock request request event event tidy ");
    EXPECT_EQ(logged, "FailingSystem<Request>: 2 entities of Game where one may be: All(Request)");
    EXPECT_EQ(contexts.Game.Group(All<Request>()).Count(), 0u);  // a failing system does not keep requests alive

    using Names = std::vector<std::string>;
    EXPECT_EQ(app.Order(Feature::Initialising), Names{"ClockSystem"});
    EXPECT_EQ(app.Order(Feature::CleaningUp), (Names{"Game/FailingSystem<Request>", "CleanupOf<GameContext>"}));
    EXPECT_EQ(app.Order(Feature::TearingDown), Names{"ClockSystem"});

    // The emptied feature stays in the list and can still be run. Its "tidy" is missing from the
    // text below.
    game.Clear();
    app.Execute();
    app.Cleanup();
    app.TearDown();
    EXPECT_EQ(journal.Take(), "clock end ");
}

namespace {

struct SwitchRequest {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "SwitchRequest"};
};

// Ends the old game by a whole frame inside its own step.
class SwitchSystem : public Reactive {
public:
    // The system is owned by the very list it runs, so the reference to app stays valid as long as
    // the callback can be called.
    explicit SwitchSystem(Feature& app)
        : Reactive(Added<SwitchRequest>(), [&app](GameEntity) {
              The<Journal>().Text += "( ";
              Game().Create(Request{});
              app.Execute();
              app.Cleanup();
              The<Journal>().Text += ") ";
          }) {}
};

}  // namespace

TEST(Feature, MayBringItsSystemsAlong) {
    Provided<Journal> journal;
    Contexts contexts;
    Feature app;
    app.Add<Feature>("Game").Add<ReadyFeature>();
    app.Execute();
    contexts.Game.Create(Request{});
    app.Execute();
    // The first frame has only the clock, the second also the request. There is no "begin", since
    // Initialise is not called.
    EXPECT_EQ(journal.Take(), "clock clock request ");
}

namespace {

struct Countdown {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "Countdown"};
    int Left = 0;
};

struct CountdownSystem {
    static constexpr auto While = All<Countdown>();

    void Execute(GameContext& game, Journal& journal) {
        journal.Text += "run ";
        for (GameEntity entity : game.Group(While)) {
            // The record may be removed during the walk, because a group allows changes while it
            // is iterated.
            if (--entity.Get<Countdown>().Left == 0) entity.Remove<Countdown>();
        }
    }
};

}  // namespace

TEST(Feature, ASystemMaySleepWhileNothingNeedsIt) {
    Provided<Journal> journal;
    Contexts contexts;
    // Made before the system is added, so nothing enters the group later to wake it: RunWhileAny
    // has to notice it.
    contexts.Game.Create(Countdown{1});
    Feature app;
    // Two features lie between the system and app, so a wake has to climb through both.
    app.Add<Feature>("Game").Add<Feature>("Timers").Add<CountdownSystem>();
    const auto runsIn = [&](int frames) {
        for (int frame = 0; frame < frames; ++frame) app.Execute();
        return journal.Take();
    };
    // Frame 1 takes Left from 1 to 0 and removes the record, frame 2 finds none, and frames 3 and
    // 4 are slept through.
    EXPECT_EQ(runsIn(4), "run run ") << "once more after the last has gone";
    contexts.Game.Create(Countdown{3});
    contexts.Game.Create(Countdown{2});
    // The countdown of 2 goes in the second run and that of 3 in the third. The fourth is the
    // extra one.
    EXPECT_EQ(runsIn(9), "run run run run ");
}

TEST(Feature, AReactiveSystemMayRunAgainInsideItself) {
    Contexts contexts;
    Feature app;
    std::string order;
    app.Add<Reactive>(Added<Request>(), [&](GameEntity request) {
        order += std::to_string(request.Get<Request>().Value);
        // Only request 1 starts an inner frame. Without this return, 3 and 4 would create requests
        // without end.
        if (request.Get<Request>().Value > 1) return;
        for (const int value : {3, 4}) contexts.Game.Create(Request{value});
        app.Execute();
    });
    for (const int value : {1, 2}) contexts.Game.Create(Request{value});
    app.Execute();
    // Request 1 creates 3 and 4, which the inner frame handles at once. Request 2 waits in the
    // outer batch until that frame returns.
    EXPECT_EQ(order, "1342");
}

TEST(Feature, LaterSystemsEndFirst) {
    struct System {
        explicit System(std::string& ended, char name) : Ended(ended), Name(name) {}
        ~System() { Ended += Name; }
        // Does nothing, but Add refuses a class without a step.
        void Execute() {}
        std::string& Ended;
        const char Name;
    };
    // Declared outside the block, since the destructors still write to it when app goes.
    std::string ended;
    {
        Feature app;
        app.Add<System>(ended, 'a');
        Feature& inner = app.Add<Feature>();
        for (const char name : {'b', 'c'}) inner.Add<System>(ended, name);
        app.Add<System>(ended, 'd');
    }
    // The inner feature is destroyed between d and a, and its own Clear takes c before b.
    EXPECT_EQ(ended, "dcba");
}

TEST(Feature, TheListMayRunInsideItsLastSystem) {
    Provided<Journal> journal;
    Contexts contexts;
    Feature app;
    app.Add<Feature>("Sleeps until there is a request").Add<RequestSystem>();
    app.Add<EventsOf<GameContext>>();
    app.Add<CleanupOf<GameContext>>();
    app.Add<SwitchSystem>(app);
    Subscriptions listeners;
    listeners.On<Added<Request>>(contexts.Game, [&] { journal.Text += "event "; });

    contexts.Game.Create(Request{});
    contexts.Game.Create(SwitchRequest{});
    contexts.Game.Create(SwitchRequest{});
    app.Execute();
    app.Cleanup();
    // The first request is handled once, before the switches. Each switch then runs a frame for
    // its new request. The brackets follow one another instead of nesting, so the inner frame does
    // not hand out the second switch request again.
    EXPECT_EQ(journal.Take(), "request event ( request event ) ( request event ) ");
}
