/*
 * Owns the game's services and drives them frame by frame. Run repeats Frame until Quit is called;
 * each frame reads the clock, takes events and loads, delivers input, runs app, objects and tasks,
 * then lays out, culls, draws and plays sound. Played by hand, time and screen size follow the
 * real device; in a scripted run each frame advances by a fixed time and the window's input goes
 * to a separate Input. Both real and simulated absences pass through SetPaused.
 */
#include "engine/frame/engine.h"

#include <chrono>
#include <cmath>
#include <optional>
#include <thread>

#include "base/core/clock.h"
#include "base/core/error.h"
#include "base/core/log.h"
#include "base/core/the.h"
#include "base/math/random.h"
#include "base/tasks/task.h"
#include "engine/canvas/interface.h"
#include "engine/device/device.h"
#include "engine/device/notifications.h"
#include "engine/draw/picture.h"
#include "engine/draw/renderer.h"
#include "engine/frame/draw_frame.h"
#include "engine/frame/frame_times.h"
#include "engine/frame/window.h"
#include "engine/input/input.h"
#include "engine/input/pointers.h"
#include "engine/network/network.h"
#include "engine/scene/camera.h"
#include "engine/scene/lifecycle.h"
#include "engine/scene/living_thing.h"
#include "engine/scene/objects.h"
#include "engine/scene/stage.h"
#include "engine/scene/templates.h"
#include "engine/sound/audio.h"
#include "engine/store/store.h"
#include "engine/text/text.h"
#include "engine/tween/tween.h"

static Logger logger{"Engine"};

namespace {

using SteadyClock = std::chrono::steady_clock;

// An arbitrary fixed time, so that scripted runs do not depend on the date.
constexpr DateTime ScriptedStart = std::chrono::sys_days(std::chrono::year(2027) / 1 / 1) + std::chrono::hours(9);

// Returns null if nothing is to be drawn, or if drawing without a window is impossible; the game
// then runs on and only SavePicture fails. With a window, either obstacle is an error.
std::unique_ptr<Renderer> OpenRenderer(const EngineOptions& options, Pages& pages) {
    if (options.Output == EngineOptions::OutputKind::Nothing) return nullptr;
    const bool opensWindow = options.Output == EngineOptions::OutputKind::Window;
    if (opensWindow && !Window::HasDisplay()) {
        Fail("there is no display here; --script FILE --headless plays without one");
    }
    auto renderer = Renderer::Open({.Window = opensWindow}, pages);
    if (!renderer && opensWindow) Fail("the game cannot draw here");
    return renderer;
}

bool IsPlayedByHand(const EngineOptions& options) {
    return options.Output == EngineOptions::OutputKind::Window && !options.Scripted;
}

Window::Options WindowOptions(const EngineOptions& options) {
    // Scripted runs and desktop tools get an empty path, so they leave window.json alone.
    const bool isKept = IsPlayedByHand(options) && !options.IsDesktopTool;
    return {.Icon = options.Folders.Generated / "icon.png",
            .Kept = isKept ? options.Folders.Data / "window.json" : std::filesystem::path(),
            .IsDesktopTool = options.IsDesktopTool};
}

Color BackgroundOf(const Stage& stage) {
    return stage.Cameras().empty() ? Color{} : stage.Cameras().front()->Background;
}

}  // namespace

// In construction order. Each member may use those above it, also in its destructor.
struct Engine::State {
    // Members are built in the order of their declaration below, not of this list. TheWindow is
    // declared last of these, so TheInput and Ignored exist when one of them is handed to it.
    explicit State(EngineOptions options)
        : Options(std::move(options)),
          TheRenderer(OpenRenderer(Options, ThePages)),
          TheWindow(TheRenderer && TheRenderer->Window()
                        ? std::make_unique<Window>(TheRenderer->Window(), Options.Scripted ? Ignored : TheInput,
                                                   WindowOptions(Options))
                        : nullptr) {}

    // Destroy the objects first, while all services that their callbacks use still exist.
    ~State() {
        TheObjects.Clear();
        // Runs the ends that clearing the objects brought about, while the services are still
        // there.
        TheLifecycle.RunEnds();
    }

    const EngineOptions Options;
    Provide<const ::Folders> FoldersHere{Options.Folders};
    Provided<Clock> TheClock;
    Provided<RandomServices> TheRandom{Options.Seed};
    Provided<Tasks> TheTasks{TheClock};
    Provided<Tweens> TheTweens{TheClock};
    Provided<Lifecycle> TheLifecycle;
    Provided<Pages> ThePages;
    const std::unique_ptr<Renderer> TheRenderer;  // absent when nothing is drawn
    // Filled by Engine's constructor, and only if there is a renderer to provide.
    std::optional<Provide<Renderer>> RendererHere;
    Provided<Pictures> ThePictures{ThePages, Options.Folders.Generated / "atlas"};
    Provided<Fonts> TheFonts{ThePages, Options.Folders.Generated / "fonts"};
    Provided<Audio> TheAudio{Options.Folders.Generated / "sounds",
                             IsPlayedByHand(Options) ? Audio::Output::Speakers : Audio::Output::Frames};
    AudioSource ScreenSounds;
    Provided<Store> TheStore{Options.Folders.Data.string()};
    Provided<Journal> TheJournal{Options.Folders.Data / "journal.txt"};
    Provided<Device> TheDevice{TheJournal, IsPlayedByHand(Options)};
    Provided<Notifications> TheNotifications{TheJournal, (Options.Folders.Data / "notifications.json").string()};
    Provided<Network> TheNetwork;
    Provided<Stage> TheStage;
    Provided<LivingThings> TheLivingThings;
    Provided<Objects> TheObjects;
    Provided<Templates> TheTemplates;
    Provided<Input> TheInput;
    Provided<Interface> TheInterface;
    Provided<Pointers> ThePointers{TheInput, TheStage, &TheInterface};
    Provided<FrameTimes> TheTimes{Options.Scripted};
    Input Ignored;                            // receives real input while a script plays
    const std::unique_ptr<Window> TheWindow;  // null without a window

    SteadyClock::time_point LastFrame = SteadyClock::now();
    bool IsPaused = false, HasReturned = false, IsOver = false;
    double SecondsAway = 0;  // simulated by Leave
    int Status = 0;
};

Engine::Engine(EngineOptions options) : state(std::make_unique<State>(std::move(options))) {
    if (state->TheRenderer) state->RendererHere.emplace(*state->TheRenderer);
    state->TheInterface.OnSound = [this](std::string_view name) {
        state->ScreenSounds.PlayOnce(state->TheAudio.Find(name));
    };
    state->TheInterface.OnKeyboardNeeded = [this](bool on) {
        // Without a window there is no keyboard to show, and the request is dropped.
        if (state->TheWindow) state->TheWindow->SetWriting(on);
    };
    // A script must play the same game however long it takes.
    state->TheInterface.WatchesFiles = state->TheWindow && !state->Options.Scripted;
    if (state->Options.Scripted) state->TheClock.SetDeviceTime(ScriptedStart);
    if (state->Options.IsDesktopTool) Resize(ScriptedToolScreen);
}

Engine::~Engine() = default;

int Engine::Run() {
    while (!state->IsOver) Frame();
    // Raised before the last save, so whatever its handlers put into the store is saved too.
    Quitting.Raise();
    const bool isSaved = state->TheStore.SaveNow();
    // A failed save turns success into 1 but does not hide another status: 3 stays 3.
    return state->Status == 0 && !isSaved ? 1 : state->Status;
}

void Engine::Close() {
    // Without a MayClose nothing can object, so the game quits. Quit itself does not ask.
    if (!MayClose || MayClose()) return Quit();
    if (state->TheWindow) state->TheWindow->Restore();  // to show why it stays open
}

void Engine::Quit(int status) {
    // Only marks the end: a frame under way still runs to its end before Run leaves its loop.
    state->IsOver = true;
    state->Status = status;
}

bool Engine::IsOver() const { return state->IsOver; }
bool Engine::IsPaused() const { return state->IsPaused; }
const EngineOptions& Engine::Options() const { return state->Options; }

void Engine::Frame() {
    State& s = *state;
    // While paused no frame runs, so the first frame afterwards includes the whole pause.
    if (s.IsPaused) TakeWindowEvents();
    // The events may have ended the pause, so it is checked again. If it lasts, Run simply calls
    // Frame once more.
    if (s.IsPaused) return;

    const auto enter = [&](const char* step) { s.TheTimes.Enter(step); };
    // Must precede ReadClock, which uses the start time noted here.
    s.TheTimes.BeginFrame();
    ReadClock();
    if (std::exchange(s.HasReturned, false)) Resumed.Raise();  // after the clock is read, since handlers use it

    enter("loads");
    TakeWindowEvents();
    // The window may just have gone out of sight; the rest of the frame is then skipped.
    if (s.IsPaused) return;
    TakeLoads();

    enter("input");
    // Runs before the snapshot, so the input it produces counts in this very frame.
    if (Source) Guarded(logger, "source of input", Source);
    s.TheInput.TakeSnapshot();
    s.ThePointers.Deliver();
    if (s.TheWindow && !s.Options.Scripted) s.TheWindow->ShowHand(s.TheInterface.Hover(s.TheWindow->MousePlace()));
    // WentDown also catches a Control that was pressed and released within one frame.
    const bool hasControl = s.TheInput.IsDown("Control") || s.TheInput.WentDown("Control");
    for (const std::string& key : s.TheInput.KeyStrokes()) {
        // Control and A reach the interface as SelectAll, but the key is consumed under its own
        // name. Keys the interface uses are consumed here, before the app step runs.
        if (s.TheInterface.Key(hasControl && key == "A" ? "SelectAll" : key)) s.TheInput.Consume(key);
    }
    if (!s.TheInput.Typed().empty()) s.TheInterface.Type(s.TheInput.Typed());

    enter("app");
    s.TheTweens.Step(Tweens::Phase::Normal);
    s.TheLifecycle.RunStarts();
    RunAppStep();

    enter("objects");
    s.TheLifecycle.RunFrames();
    s.TheLivingThings.Step(s.TheClock.Time());
    enter("tasks");
    s.TheTasks.RunTurn();

    enter("late");
    // The late tweens follow app, objects and tasks, so they see what those did in this frame.
    s.TheTweens.Step(Tweens::Phase::Late);
    s.TheLifecycle.RunLate();
    s.TheLifecycle.RunEnds();

    enter("layout");
    s.TheLifecycle.RunStarts();  // nothing is drawn before its start
    s.TheInterface.Step();
    // Layout and culling come before drawing, because DrawFrame draws their last results.
    s.TheInterface.Layout();
    enter("cull");
    s.TheStage.Cull();
    enter("draw");
    s.ThePictures.PrepareToDraw();
    Draw();
    // Done after drawing and only with time left, so that a busy frame is not made longer.
    if (s.TheTimes.HasTimeToSpare()) s.TheFonts.DrawNextExpected();

    enter("sound");
    s.TheAudio.Update(s.TheClock.UnscaledDelta());
    enter("end");
    s.TheTasks.RunEndOfFrame();
    // A second time, for what the end-of-frame tasks have ended.
    s.TheLifecycle.RunEnds();
    s.TheTimes.EndFrame();

    // Quits without asking MayClose, unlike a request to close the window.
    if (s.TheDevice.HasQuit()) Quit();
    WaitForNextFrame();
}

void Engine::ReadClock() {
    const SteadyClock::time_point now = state->TheTimes.FrameStart();
    const double passed = std::chrono::duration<double>(now - state->LastFrame).count();
    state->LastFrame = now;
    // A script gets FrameSeconds per frame however long the frame took. The exchange adds the time
    // from Leave just once: after Leave(60) the next frame is 60 seconds longer.
    state->TheClock.Advance(state->Options.Scripted ? FrameSeconds + std::exchange(state->SecondsAway, 0) : passed);
}

void Engine::TakeWindowEvents() {
    State& s = *state;
    if (!s.TheWindow) return;
    // While paused, block on window events instead of spinning.
    s.TheWindow->TakeEvents(s.IsPaused ? 100 : 0);
    if (s.TheWindow->TakeCloseRequest()) Close();
    if (s.TheWindow->TakeLowMemory()) LowOnMemory.Raise();
    // The real window's size, focus and visibility must not influence a script.
    if (s.Options.Scripted) return;

    if (const Vec2 pixels = s.TheWindow->Pixels(); pixels != s.TheStage.Screen()) Resize(pixels);
    s.TheDevice.IsInFront = s.TheWindow->IsInFront();
    // Equal means that they disagree: paused although seen, or running although unseen. Either way
    // the state flips.
    if (s.IsPaused == s.TheWindow->IsSeen()) SetPaused(!s.IsPaused);
}

void Engine::SetPaused(bool paused) {
    State& s = *state;
    s.IsPaused = paused;
    if (paused) {
        s.TheInput.CancelAll();
        s.TheNotifications.Leave();
        Pausing.Raise();
        // Gives the app one more step after Pausing, so that its reaction is part of the save that
        // follows.
        RunAppStep();
        s.TheStore.SaveNow();  // the phone may end the game at any moment now
        s.TheAudio.Pause();    // last, because it waits for the sound server, which may hang
    } else {
        s.TheAudio.Resume();
        // Resumed is not raised here but in the next frame, once the clock has been read.
        s.HasReturned = true;
    }
}

void Engine::Leave(double seconds) {
    SetPaused(true);
    // Adds up, so leaving for 60 and then 30 seconds before the next frame makes 90. Both
    // transitions happen at once; the time passes in the next ReadClock.
    state->SecondsAway += seconds;
    SetPaused(false);
}

void Engine::Resize(Vec2 pixels) {
    // Ignore an empty window: positions computed for it would be invalid and stay so.
    if (pixels.X < 1 || pixels.Y < 1) return;
    state->TheStage.SetScreen(pixels);
    state->TheInterface.Resize(pixels, state->TheInterface.Safe());
}

void Engine::RunAppStep() {
    if (AppStep) Guarded(logger, "app step", AppStep);
}

void Engine::TakeLoads() {
    // Set before the update, so that it already works with the current connection.
    state->TheNetwork.SetOnline(state->TheDevice.Network != NetworkKind::None);
    state->TheNetwork.Update();
    state->TheNotifications.Update(state->TheClock.UtcNow());
    state->ThePictures.BeginFrame();
    if (state->Options.Scripted) {
        // A script waits for its loads in every frame, so what it sees does not depend on the
        // speed of the machine.
        state->ThePictures.FinishLoadingAhead();
        FinishLoads.Raise();
    } else {
        state->ThePictures.Upload();
    }
}

void Engine::Draw() {
    State& s = *state;
    // Without a window frames are not drawn at all; SavePicture draws on demand.
    if (!s.TheWindow) return;
    const Vec2 pixels = s.TheWindow->Pixels();
    if (pixels.X < 1 || pixels.Y < 1) return;
    s.TheRenderer->BeginWindow(BackgroundOf(s.TheStage));
    DrawFrame(*s.TheRenderer, s.TheStage, s.TheInterface);
    s.TheRenderer->End();
}

void Engine::SavePicture(const std::filesystem::path& file) {
    State& s = *state;
    if (!s.TheRenderer) Fail("no picture '{}': nothing can be drawn here", file.string());
    const Vec2 screen = s.TheStage.Screen();
    std::filesystem::create_directories(file.parent_path());
    // Pages may have moved since the last frame was drawn.
    s.TheInterface.Layout();
    s.TheStage.Cull();
    s.ThePictures.PrepareToDraw();
    // Uses the stage's screen size rather than the window's, so it also works without a window.
    s.TheRenderer->Begin({static_cast<int>(screen.X), static_cast<int>(screen.Y)}, BackgroundOf(s.TheStage));
    DrawFrame(*s.TheRenderer, s.TheStage, s.TheInterface);
    s.TheRenderer->End();
    if (!s.TheRenderer->SavePicture(file)) Fail("picture '{}' cannot be written", file.string());
}

// Limits the frame rate when vsync does not, for example while the window is covered.
void Engine::WaitForNextFrame() {
    // Servers answer in real time, so a script waits with them.
    if (state->Options.Scripted && !state->TheNetwork.IsBusy()) return;
    // Wakes 2 ms early to leave the exact moment to vsync: at 60 frames a second, about 14.7 ms
    // after the frame's start. The lower bound of 1 prevents a division by zero.
    const std::chrono::duration<double> least{1.0 / std::max(state->TheClock.TargetFrameRate, 1) - 0.002};
    // Measured from the frame's start, so a frame that took longer than this does not sleep.
    std::this_thread::sleep_until(state->LastFrame + std::chrono::duration_cast<SteadyClock::duration>(least));
}
