// Owns the engine's services and runs the frame loop. The services are created in dependency order and reached by
// The<...>(): const Folders, Clock, RandomServices, Tasks, MainThread, Tweens, Lifecycle, Objects, Stage, Input,
// Pointers, Interface, Pictures, Fonts, Audio, Store, Journal, Device, Notifications, Network and FrameTimes.
#pragma once

#include <filesystem>
#include <functional>
#include <memory>

#include "base/math/math.h"
#include "base/tasks/signal.h"
#include "engine/frame/folders.h"

struct EngineOptions {
    enum class OutputKind {
        Window,
        Pictures,  // draws only when a screenshot is requested
        Nothing,
    };

    ::Folders Folders;
    OutputKind Output = OutputKind::Window;
    // Makes runs deterministic: every frame counts as 1/60 of a second and waits for pending loads, and the screen has
    // a fixed size.
    bool Scripted = false;
    int Seed = 1;
    bool IsDesktopTool = false;  // a wide window and a real mouse, in place of a phone's screen and fingers
};

class Engine {
public:
    static constexpr double FrameSeconds = 1.0 / 60;
    static constexpr Vec2 ScriptedScreen{1080, 1920}, ScriptedToolScreen{1920, 1080};

    // Throws if a window is requested and cannot be opened.
    explicit Engine(EngineOptions options);
    ~Engine();
    Engine(const Engine&) = delete;
    Engine& operator=(const Engine&) = delete;

    // --- hooks for the app

    std::function<void()> AppStep;   // once a frame, and once more when the game is paused
    std::function<void()> Source;    // called before a frame's input is read, to inject scripted input
    std::function<bool()> MayClose;  // asked when the player closes the window; false keeps it open
    Signal<> Pausing, Resumed, LowOnMemory;
    Signal<> Quitting;     // raised just before everything is destroyed
    Signal<> FinishLoads;  // under a script: handlers must complete their pending loads

    // --- running

    int Run();  // runs frames until Quit, and returns the exit status, which is never 0 if the last save has failed
    void Frame();
    void Close();  // quits as when the player closes the window, so MayClose may keep it open
    void Quit(int status = 0);
    bool IsOver() const;
    bool IsPaused() const;
    void SetPaused(bool paused);  // the game is also paused while its window is hidden
    void Leave(double seconds);   // simulates time spent in another app; only under a script
    void Resize(Vec2 pixels);     // sets the screen size, as resizing the window does
    const EngineOptions& Options() const;

    // Saves a screenshot with the pixels of the screen. It needs a renderer.
    void SavePicture(const std::filesystem::path& file);

private:
    void ReadClock();
    void TakeWindowEvents();
    void TakeLoads();
    void RunAppStep();
    void Draw();
    void WaitForNextFrame();

    struct State;
    std::unique_ptr<State> state;
};
