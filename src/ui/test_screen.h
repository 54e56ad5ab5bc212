// For tests: the engine without a window, and the systems that show what entities ask for, as the app runs them.
#pragma once

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "base/clock.h"
#include "ecs/contexts.h"
#include "ecs/feature.h"
#include "ecs/steps.h"
#include "engine/canvas/interface.h"
#include "engine/frame/engine.h"
#include "engine/input/input.h"
#include "ui/modals/go_back.h"
#include "ui/modals/modal_feature.h"
#include "ui/modals/modal_view.h"
#include "ui/views/create_view.h"
#include "ui/views/views.h"

class TestScreen : public testing::Test {
protected:
    explicit TestScreen(const std::string& templates) {
        systems.Add<GoBackSystem>();
        systems.Add<ModalFeature>();
        systems.Add<AddViewSystem>();
        systems.Add<EventsOf<AppContext>>();
        systems.Add<EventsOf<GameContext>>();
        systems.Add<CleanupOf<AppContext>>();
        systems.Add<CleanupOf<GameContext>>();
        engine.AppStep = [this] { systems.Execute(), systems.Cleanup(); };

        std::filesystem::create_directories(folder);
        std::ofstream(folder / "screens.ui") << templates;
        UseModalViews(The<Interface>());
        EXPECT_TRUE(The<Interface>().Load({"content/interface", folder}));
        systems.Initialise();
    }
    ~TestScreen() override { std::filesystem::remove_all(folder); }

    void Frames(int count = 1) {
        for (int i = 0; i < count; ++i) engine.Frame();
    }
    void Seconds(double seconds) { Frames(static_cast<int>(seconds / Engine::FrameSeconds)); }

    void PressBack() {
        The<Input>().KeyDown("Escape");
        The<Input>().KeyUp("Escape");
        engine.Frame();
    }

    // The templates of what can be seen, the top one first.
    static std::string Seen() {
        std::string names;
        for (const View* view : The<Interface>().OpenViews()) {
            if (view->CurrentPose() != Pose::Shown) continue;
            names += (names.empty() ? "" : " ") + std::string(view->TemplateName());
        }
        return names;
    }

    const std::filesystem::path folder =
        std::filesystem::path(testing::TempDir()) / ("ui_test." + std::to_string(getpid()));
    Engine engine{{.Folders = {"content", "build/content", folder / "data"},
                   .Shows = EngineOptions::View::Nothing,
                   .Scripted = true}};
    Contexts contexts;
    GameContext& game = contexts.Game;
    Views views;
    Provide<Views> viewsHere{views};
    Feature systems{"Test"};
};
