#include "engine/frame/engine.h"

#include <chrono>
#include <cmath>
#include <optional>
#include <thread>

#include "base/clock.h"
#include "base/error.h"
#include "base/log.h"
#include "base/random.h"
#include "base/task.h"
#include "base/the.h"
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
#include "engine/scene/objects.h"
#include "engine/scene/stage.h"
#include "engine/scene/templates.h"
#include "engine/sound/audio.h"
#include "engine/store/store.h"
#include "engine/text/text.h"
#include "engine/tween/tween.h"

static Logger logger{"Engine"};

namespace {

using Seconds = std::chrono::duration<double>;
using SteadyClock = std::chrono::steady_clock;

// Any fixed time will do, as long as a run on another day gives the same.
constexpr DateTime ScriptedStart = std::chrono::sys_days(std::chrono::year(2027) / 1 / 1) + std::chrono::hours(9);

constexpr int MostPages = 96;  // of pictures and letters at once: the interface and one world

std::unique_ptr<Renderer> OpenRenderer(const EngineOptions& options, Pages& pages) {
    if (options.Shows == EngineOptions::View::Nothing) return nullptr;
    const bool opensWindow = options.Shows == EngineOptions::View::Window;
    if (opensWindow && !Window::HasDisplay()) {
        Fail("there is no display here; --script FILE --headless plays without one");
    }
    auto renderer = Renderer::Open({.Window = opensWindow, .Layers = MostPages}, pages);
    if (!renderer && opensWindow) Fail("the game cannot draw here");
    return renderer;
}

bool IsPlayedByHand(const EngineOptions& options) {
    return options.Shows == EngineOptions::View::Window && !options.Scripted;
}

Color BackgroundOf(const Stage& stage) {
    return stage.Cameras().empty() ? Color{} : stage.Cameras().front()->Background;
}

}  // namespace

// In the order in which they are made; each may use those above it, also when it ends.
struct Engine::State {
    explicit State(EngineOptions options)
        : Options(std::move(options)),
          Draws(OpenRenderer(Options, AllPages)),
          Shown(Draws && Draws->Window()
                    ? std::make_unique<Window>(Draws->Window(), Options.Scripted ? Ignored : Fingers)
                    : nullptr) {}

    // Whoever ends may still use all the rest.
    ~State() {
        Things.Clear();
        Living.RunEnds();
    }

    const EngineOptions Options;
    Provided<Clock> Time;
    Provided<RandomServices> Chance{Options.Seed};
    Provided<Tasks> Waiting{Time};
    Provided<Tweens> Moving{Time};
    Provided<Lifecycle> Living;
    Pages AllPages;
    const std::unique_ptr<Renderer> Draws;  // absent when nothing is drawn
    std::optional<Provide<Renderer>> DrawsHere;
    Provided<Pictures> AllPictures{AllPages, Options.Folders.Made / "atlas"};
    Provided<Fonts> AllFonts{AllPages, Options.Folders.Made / "fonts"};
    Provided<Audio> Sounds{Options.Folders.Made / "sounds",
                           IsPlayedByHand(Options) ? Audio::Output::Speakers : Audio::Output::Frames};
    AudioSource ScreenSounds;
    Provided<Store> Kept{Options.Folders.Data.string()};
    Provided<Journal> Asked{Options.Folders.Data / "journal.txt"};
    Provided<Device> Phone{Asked, IsPlayedByHand(Options)};
    Provided<Notifications> Messages{Asked};
    Provided<Network> Web;
    Provided<Stage> Seen;
    Provided<Objects> Things;
    Provided<Templates> Authored;
    Provided<Input> Fingers;
    Provided<Interface> Screens;
    Provided<Pointers> Touching{Fingers, Seen, &Screens};
    Provided<FrameTimes> Times;
    Input Ignored;                        // what a real hand does while a script plays
    const std::unique_ptr<Window> Shown;  // absent without one

    SteadyClock::time_point LastFrame = SteadyClock::now();
    bool IsPaused = false, IsOver = false;
    int Status = 0;
};

Engine::Engine(EngineOptions options) : state(std::make_unique<State>(std::move(options))) {
    if (state->Draws) state->DrawsHere.emplace(*state->Draws);
    state->Screens.OnSound = [this](std::string_view name) { state->ScreenSounds.PlayOnce(state->Sounds.Find(name)); };
    state->Screens.OnWriting = [this](bool on) {
        if (state->Shown) state->Shown->SetWriting(on);
    };
    if (state->Options.Scripted) state->Time.SetDeviceTime(ScriptedStart);
}

Engine::~Engine() = default;

int Engine::Run() {
    while (!state->IsOver) Frame();
    Quitting.Raise();
    state->Kept.SaveNow();
    return state->Status;
}

void Engine::Quit(int status) {
    state->IsOver = true;
    state->Status = status;
}

bool Engine::IsOver() const { return state->IsOver; }
bool Engine::IsPaused() const { return state->IsPaused; }
const EngineOptions& Engine::Options() const { return state->Options; }

void Engine::Frame() {
    State& s = *state;
    // Nobody sees the game: no frame runs and no time passes, so the first one afterwards holds the time away.
    if (s.IsPaused) TakeWindowEvents();
    if (s.IsPaused) return;

    const auto enter = [&](const char* step) { s.Times.Enter(step); };
    s.Times.BeginFrame();
    ReadClock();

    enter("window");
    TakeWindowEvents();
    if (s.IsPaused) return;
    enter("loads");
    TakeLoads();

    enter("input");
    if (Source) Guarded(logger, "source of input", Source);
    s.Fingers.TakeSnapshot();
    s.Touching.Deliver();
    for (const std::string& key : s.Fingers.KeysDown()) s.Screens.Key(key);
    if (!s.Fingers.Typed().empty()) s.Screens.Type(s.Fingers.Typed());

    enter("tweens");
    s.Moving.Step(Tweens::Phase::Normal);

    enter("app");
    s.Living.RunStarts();
    RunAppStep();

    enter("objects");
    s.Living.RunFrames();
    enter("tasks");
    s.Waiting.RunTurn();

    enter("late");
    s.Moving.Step(Tweens::Phase::Late);
    s.Living.RunLate();
    enter("ends");
    s.Living.RunEnds();

    enter("layout");
    s.Living.RunStarts();  // nothing is drawn before its start
    s.Screens.Step();
    s.Screens.Layout();
    enter("cull");
    s.Seen.Cull();
    enter("draw");
    Draw();

    enter("sound");
    s.Sounds.Update(s.Time.UnscaledDelta());
    enter("end");
    s.Waiting.RunEndOfFrame();
    s.Living.RunEnds();
    s.Times.EndFrame();

    if (s.Phone.HasQuit()) Quit();
    WaitForNextFrame();
}

void Engine::ReadClock() {
    const auto now = SteadyClock::now();
    const double passed = std::chrono::duration<double>(now - state->LastFrame).count();
    state->LastFrame = now;
    state->Time.Advance(state->Options.Scripted ? FrameSeconds : passed);
}

void Engine::TakeWindowEvents() {
    State& s = *state;
    if (!s.Shown) return;
    // While nobody sees the game there is nothing to do but to wait.
    s.Shown->TakeEvents(s.IsPaused ? 100 : 0);
    if (s.Shown->AskedToClose()) Quit();
    if (s.Shown->TakeLowMemory()) LowOnMemory.Raise();
    if (s.Options.Scripted) return;

    const Rect shown = s.Shown->Shown();
    if (shown.Size() != s.Seen.Screen()) Resize(shown.Size());
    if (s.IsPaused == s.Shown->IsSeen()) SetPaused(!s.IsPaused);
}

void Engine::SetPaused(bool paused) {
    State& s = *state;
    s.IsPaused = paused;
    if (paused) {
        s.Fingers.CancelAll();
        s.Sounds.Pause();
        Pausing.Raise();
        RunAppStep();
        s.Kept.SaveNow();  // the phone may end the game at any moment now
    } else {
        s.Sounds.Resume();
        Resumed.Raise();
    }
}

void Engine::Resize(Vec2 pixels) {
    state->Seen.SetScreen(pixels);
    state->Screens.Resize(pixels);
}

void Engine::RunAppStep() {
    if (AppStep) Guarded(logger, "app step", AppStep);
}

void Engine::TakeLoads() {
    state->Web.Update();
    state->Messages.Update(state->Time.UtcNow());
    if (state->Options.Scripted) {
        state->AllPictures.FinishLoading();
        FinishLoads.Raise();
    } else {
        state->AllPictures.Upload();
    }
}

void Engine::Draw() {
    State& s = *state;
    if (!s.Shown) return;
    const Vec2 shown = s.Shown->Shown().Size();
    s.Draws->BeginWindow({static_cast<int>(shown.X), static_cast<int>(shown.Y)}, BackgroundOf(s.Seen));
    DrawFrame(*s.Draws, s.Seen, s.Screens);
    s.Draws->End();
}

void Engine::SavePicture(const std::filesystem::path& file) {
    State& s = *state;
    if (!s.Draws) Fail("no picture '{}': nothing can be drawn here", file.string());
    const Vec2 screen = s.Seen.Screen();
    std::filesystem::create_directories(file.parent_path());
    s.Draws->Begin({1080, static_cast<int>(std::lround(1080 * screen.Y / screen.X))}, BackgroundOf(s.Seen));
    DrawFrame(*s.Draws, s.Seen, s.Screens);
    s.Draws->End();
    if (!s.Draws->SavePicture(file)) Fail("picture '{}' cannot be written", file.string());
}

// The window waits for the display; where it does not, for one that is hidden behind others, we do.
void Engine::WaitForNextFrame() {
    // Servers answer in real time, so a script waits with them.
    if (state->Options.Scripted && !state->Web.IsBusy()) return;
    constexpr std::chrono::duration<double> Least{FrameSeconds - 0.002};
    std::this_thread::sleep_until(state->LastFrame + std::chrono::duration_cast<SteadyClock::duration>(Least));
}
