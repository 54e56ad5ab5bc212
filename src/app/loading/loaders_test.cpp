/*
 * Tests the start-up with a clock and a task queue that the tests advance by hand, so that each
 * can look at the state after an exact number of turns. The fixture's Begin builds a collection
 * and starts Load, RunTurns moves it on, and the global list told records retries and destroyed
 * services in the order in which they happen. The tests at the end use the progress value and the
 * profiler's report without the fixture.
 */
#include "app/loading/loader_collection.h"

#include <gtest/gtest.h>

#include <numeric>

#include "app/loading/loading_progress.h"
#include "app/loading/performance_service.h"
#include "base/core/error.h"
#include "base/core/log.h"
#include "base/records/fields.h"
#include "base/records/json.h"
#include "engine/network/encoding.h"

namespace {

using Ids = std::vector<std::string_view>;

Ids told;
void Tell(std::string_view what) { told.push_back(what); }

struct Service {
    explicit Service(std::string_view end) : End(end) {}
    ~Service() { Tell(End); }
    std::string_view End;
};

void Nothing(Loading&) {}

class LoadersTest : public testing::Test {
protected:
    // The fixture of an earlier test may have destroyed services on its way out, and these add to
    // the list as well.
    LoadersTest() { told.clear(); }

    void Begin(std::vector<Loader> list, std::string_view priority) {
        loaders.emplace(app, std::move(list), priority, profiler);
        loaders->AskToRetry = [this](std::string_view id) {
            Tell(id);
            // Each request gets a new Answer, so the loader stays suspended until the test gives
            // it.
            return answer.emplace(app).Asked();
        };
        all = loaders->Load(app);
    }
    void RunTurns(int count) {
        for (int i = 0; i < count; ++i) {
            clock.Advance(1.0 / 60);
            tasks.RunTurn();
        }
    }

    // Members are destroyed from last to first, so the collection goes before the profiler and the
    // scope to which it holds references.
    Clock clock;
    Provided<Tasks> tasks{clock};
    Scope app{"app"};
    PerformanceService profiler;
    std::optional<Answer<>> answer;
    std::optional<LoaderCollection> loaders;
    Task<> all;
};

TEST_F(LoadersTest, EachWaitsForThoseBeforeIt) {
    // "needed" is a dependency of the priority loader, so it starts before "c", which is ready too.
    Begin({{.Id = "a", .Load = Nothing},
           {.Id = "b", .After = {"a"}, .Load = Nothing},
           {.Id = "c", .Before = {"b"}, .Load = Nothing},
           {.Id = "needed", .Load = Nothing},
           {.Id = "priority", .After = {"needed", "b"}, .Load = Nothing}},
          "priority");
    RunTurns(1);
    // The sorted order is a, c, b, needed, priority. The first three that are ready are a, c and
    // needed, and c comes last because it is tied to b by its own Before, which does not make it
    // preferred.
    EXPECT_EQ(loaders->Started(), (Ids{"a", "needed", "c"}));
    // The functions have returned by now, but Run yields once more before it marks a loader as
    // finished.
    EXPECT_EQ(loaders->StillLoading(), loaders->Started());
    RunTurns(10);
    EXPECT_EQ(loaders->Started(), (Ids{"a", "needed", "c", "b", "priority"}));
    EXPECT_EQ(loaders->StillLoading(), Ids());
    EXPECT_EQ(all.Status(), TaskStatus::Succeeded);
}

TEST_F(LoadersTest, WhatCannotBeOrderedFailsBeforeAnythingStarts) {
    struct Case {
        const char* name;
        std::vector<Loader> list;
        const char* error;
    };
    const Case cases[] = {
        {"unknown", {{.Id = "a", .After = {"b"}, .Load = Nothing}}, "loader 'a' needs 'b', which is not in the list"},
        {"repeated",
         {{.Id = "a", .Load = Nothing}, {.Id = "b", .After = {"a", "a"}, .Load = Nothing}},
         "b has repeated dependencies"},
        {"twice", {{.Id = "a", .Load = Nothing}, {.Id = "a", .Load = Nothing}}, "loader 'a' is in the list twice"},
        {"circle",
         {{.Id = "a", .After = {"b"}, .Load = Nothing}, {.Id = "b", .After = {"a"}, .Load = Nothing}},
         "Dependency Recursion found: a \n\nStack:\na <<< \n ↳ b\n  ↳ a <<<"},
    };
    for (const Case& c : cases) {
        try {
            const LoaderOrder order(c.list, "a");
            // Reached only if the constructor accepts the list, which is a failure in each of
            // these cases.
            ADD_FAILURE() << c.name;
        } catch (const Error& error) {
            EXPECT_STREQ(error.what(), c.error) << c.name;
        }
    }
}

TEST_F(LoadersTest, FailuresDoNotStallTheStart) {
    Begin({{.Id = "ads",
            .Load =
                [](Loading& loading) {
                    loading.Make<Service>("ads end");
                    Fail("no ads today");
                }},
           {.Id = "data",
            .After = {"ads"},
            .IsEssential = true,
            .Load = [](Loading& l) { l.Make<Service>("data ends"); }},
           {.Id = "game", .After = {"data"}, .Load = [](Loading& l) { l.Make<Service>("game ends"); }}},
          "game");
    loaders->FailNext("data");
    RunTurns(10);
    // The service of "ads" ends as soon as its loader fails, and "data" then starts all the same.
    // The failure set by FailNext comes before the function of "data" is called, so no service of
    // it is made and just the request to retry is recorded.
    EXPECT_EQ(told, (Ids{"ads end", "data"}));
    EXPECT_EQ(loaders->Failed(), (Ids{"ads", "data"}));
    EXPECT_TRUE(all.IsRunning());

    answer->Give();
    RunTurns(10);
    EXPECT_EQ(all.Status(), TaskStatus::Succeeded);
    loaders.reset();
    // The retry made the service of "data" and let "game" start. Destroying the collection ends
    // them in reverse, the dependent first.
    EXPECT_EQ(told, (Ids{"ads end", "data", "game ends", "data ends"}));
}

TEST_F(LoadersTest, StoppedNoMoreStart) {
    Begin({{.Id = "a", .Load = Nothing}, {.Id = "b", .After = {"a"}, .Load = Nothing}}, "b");
    RunTurns(1);
    // At this point "a" has started but is not marked as finished, so the stop takes effect before
    // "b" becomes ready. Load still completes, once "a" is done.
    loaders->StopLoading();
    RunTurns(10);
    EXPECT_EQ(loaders->Started(), (Ids{"a"}));
    EXPECT_EQ(all.Status(), TaskStatus::Succeeded);
}

TEST(LoadingProgress, EasesThroughTheShareOfTheNextStep) {
    Clock clock;
    LoadingProgress progress(clock);
    progress.TotalSteps = 42;
    clock.Advance(5);
    // The last change lies so far back that the first step has used up its whole share.
    EXPECT_FLOAT_EQ(progress.Value(), 1 / 42.0f);
    progress.NextStep();
    clock.Advance(1);
    // One second covers 1 - 2^-2 = 0.75 of the second share, on top of the one that is complete.
    EXPECT_FLOAT_EQ(progress.Value(), 1.75f / 42);
    progress.LastStep();
    EXPECT_FLOAT_EQ(progress.Value(), 1);
}

TEST(PerformanceService, ItsReportCanBeReadBack) {
    std::vector<std::string> lines;
    SetLogLevel(LogLevel::Debug);
    PerformanceService service;
    {
        const LogWatch watch([&](const LogLine& line) { lines.emplace_back(line.Text); });
        // The ids jump about so that they compress badly, and the report needs more than one
        // piece.
        for (int frame = 0; frame < 400; ++frame) service.SetFrame(frame * 7919 % 100'000);
        service.StartWatch("init_fendral");
        service.StopWatch("init_fendral");
        service.EndLoading();
    }
    SetLogLevel(LogLevel::Info);

    ASSERT_GT(lines.size(), 3);
    EXPECT_EQ(FromGZip(FromBase64(lines[1]).value()), service.Diagram());
    EXPECT_EQ(std::accumulate(lines.begin() + 2, lines.end(), std::string()), lines[1]);
    EXPECT_EQ(lines[2].size(), 1000);
    ProfilingSnapshot snapshot;
    Problems problems;
    ASSERT_TRUE(ReadJson(service.Diagram(), snapshot, problems));
    EXPECT_EQ(snapshot.Items[0].Name, "init_fendral");
    EXPECT_EQ(snapshot.Frames.size(), 400);
}

}  // namespace
