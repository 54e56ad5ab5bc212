/*
 * Checks the order of work within a frame, the handling of empty window sizes and the pause, by
 * running a real engine without output on a temporary folder. Callbacks, components, tweens and a
 * task append words to the shared list 'told', which the tests compare with the expected sequence.
 * The fixture empties that list before each test, since it is global and outlives them.
 */
#include "engine/frame/engine.h"

#include <gtest/gtest.h>

#include <thread>

#include "base/core/clock.h"
#include "base/files/temporary_folder.h"
#include "base/tasks/task.h"
#include "engine/scene/objects.h"
#include "engine/scene/stage.h"
#include "engine/store/store.h"
#include "engine/tween/tween.h"

namespace {

using Lines = std::vector<std::string>;
Lines told;

struct Teller : Component {
    void OnStart() override { told.push_back("start"); }
    void OnFrame() override { told.push_back("frame"); }
    void OnLate() override { told.push_back("late"); }
    void OnDestroyed() override { told.push_back("destroyed"); }
};

// One turn of the loop spans a frame, so a single Frame() adds "task" and, behind everything else,
// "end of frame".
Task<> Tell(Scope&) {
    for (;;) {
        co_await NextFrame();
        told.push_back("task");
        co_await EndOfFrame();
        told.push_back("end of frame");
    }
}

class EngineTest : public testing::Test {
protected:
    EngineTest() { told.clear(); }
    EngineOptions Options(bool scripted) {
        return {.Folders = {folder, folder, folder / "data"},
                .Output = EngineOptions::OutputKind::Nothing,
                .Scripted = scripted};
    }
    const TemporaryFolder made;
    const std::filesystem::path folder = made.Path;
};

TEST_F(EngineTest, AFrameHasItsOrder) {
    Engine engine(Options(true));
    engine.Source = [] { told.push_back("input"); };
    engine.AppStep = [] { told.push_back("app"); };
    engine.Frame();
    // Drops the "input" and "app" of the first frame, so that the list holds exactly one frame.
    told.clear();

    Scope scope("test");
    The<Tweens>().Each(scope, 0.0f, 1.0f, 1, [](float) { told.push_back("tween"); });
    The<Tweens>().Each(scope, 0.0f, 1.0f, 1, [](float) { told.push_back("late tween"); }).Late();
    Tell(scope).Forget();
    Object& object = The<Objects>().New("object");
    object.Add<Teller>();
    // Destroyed before its first frame, this object tells only "destroyed". The single "start",
    // "frame" and "late" come from the other one.
    object.Destroy();
    The<Objects>().New("other").Add<Teller>();
    engine.Frame();
    EXPECT_EQ(told, (Lines{"input", "tween", "start", "app", "frame", "task", "late tween", "late", "destroyed",
                           "end of frame"}));
}

TEST_F(EngineTest, AWindowMayShrinkToNothing) {
    Engine engine(Options(true));
    engine.Resize({900, 1600});
    // A size with even one side at zero is ignored, and the last real size stays.
    for (const Vec2 nothing : {Vec2{0, 0}, Vec2{0, 1600}, Vec2{900, 0}}) engine.Resize(nothing);
    EXPECT_EQ(The<Stage>().Screen(), (Vec2{900, 1600}));
}

TEST_F(EngineTest, NothingRunsWhileItIsPaused) {
    // Not scripted, because a scripted frame counts as 1/60 of a second however long the test
    // sleeps.
    Engine engine(Options(false));
    engine.AppStep = [] { told.push_back("app"); };
    Scope scope("test");
    engine.Pausing.Connect(scope, [] {
        told.push_back("pausing");
        The<Store>().SetInt("Coins", 7);
    });
    float away = 0;
    engine.Resumed.Connect(scope, [&] { away = The<Clock>().UnscaledDelta(); });
    engine.Frame();
    engine.SetPaused(true);
    EXPECT_EQ(told, (Lines{"app", "pausing", "app"}));  // once more, to keep what was played
    // A second Store reads the same folder, which proves that the value was on disk when SetPaused
    // returned.
    EXPECT_EQ(Store((folder / "data").string()).GetInt("Coins"), 7);

    const auto frame = The<Clock>().Frame();
    engine.Frame();
    std::this_thread::sleep_for(std::chrono::milliseconds(400));
    EXPECT_EQ(The<Clock>().Frame(), frame);
    engine.SetPaused(false);
    engine.Frame();
    EXPECT_EQ(The<Clock>().Frame(), frame + 1);
    EXPECT_GE(The<Clock>().UnscaledDelta(), 0.4f);  // the time away
    EXPECT_GE(away, 0.4f) << "who returns asks for the time";
    // Delta stays limited where UnscaledDelta shows the full 0.4 seconds or more.
    EXPECT_LE(The<Clock>().Delta(), 0.34f);
}

}  // namespace
