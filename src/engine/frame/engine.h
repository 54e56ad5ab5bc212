// Everything below the game, made in the right order and reached by The<...>(): const Folders, Clock, RandomServices,
// Tasks, MainThread, Tweens, Lifecycle, Objects, Stage, Input, Pointers, Interface, Pictures, Fonts, Audio, Store,
// Journal, Device, Notifications, Network, FrameTimes. And the one function that is a frame.
#pragma once

#include <filesystem>
#include <functional>
#include <memory>

#include "base/math/math.h"
#include "base/tasks/signal.h"
#include "engine/frame/folders.h"

struct EngineOptions {
    enum class View {
        Window,
        Pictures,  // draws only when a picture is asked for
        Nothing,
    };

    ::Folders Folders;
    View Shows = View::Window;
    // Every frame is 1/60 of a second, however long it takes, and waits for loads that are under way. The screen has
    // always the same size. So the same input gives the same run.
    bool Scripted = false;
    int Seed = 1;
};

class Engine {
public:
    static constexpr double FrameSeconds = 1.0 / 60;
    static constexpr Vec2 ScriptedScreen{1080, 1920};

    // Fails when it shall open a window and cannot.
    explicit Engine(EngineOptions options);
    ~Engine();
    Engine(const Engine&) = delete;
    Engine& operator=(const Engine&) = delete;

    // --- what the app hangs into the frame

    std::function<void()> AppStep;  // once a frame, and once more when the game is paused
    std::function<void()> Source;   // before the input of a frame is read: who plays without a finger
    Signal<> Pausing, Resumed, LowOnMemory;
    Signal<> Quitting;     // the last moment: afterwards everything ends
    Signal<> FinishLoads;  // under a script: what is being loaded must be there when this returns

    // --- running

    int Run();  // frame by frame until somebody quits; gives the status
    void Frame();
    void Quit(int status = 0);
    bool IsOver() const;
    bool IsPaused() const;
    void SetPaused(bool paused);  // the window does so while nobody sees it
    void Leave(double seconds);   // as if the player looked at another app for so long; only under a script
    void Resize(Vec2 pixels);     // the screen, as windows are
    const EngineOptions& Options() const;

    // The game as it looks now, 1080 pixels wide. Only where something can be drawn.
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
