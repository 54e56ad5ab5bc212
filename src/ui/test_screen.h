// A test fixture: a headless engine with the app's view and modal systems.
#pragma once

#include <gtest/gtest.h>

#include <fstream>

#include "app/config/test_config.h"
#include "base/core/clock.h"
#include "base/files/temporary_folder.h"
#include "ecs/feature.h"
#include "ecs/steps.h"
#include "engine/canvas/interface.h"
#include "engine/frame/engine.h"
#include "engine/input/input.h"
#include "ui/game_ui/game_ui_view.h"
#include "ui/loading/async_loading.h"
#include "ui/modals/go_back.h"
#include "ui/modals/modal_feature.h"
#include "ui/modals/modal_stage_view.h"
#include "ui/themes/theme_config.h"
#include "ui/views/create_view.h"
#include "ui/views/views.h"

// Puts the given templates into a temporary folder, loads them beside the app's own content and
// sets up the app's systems around an engine without output. A test then acts through input and
// frames: PressBack and Tap send the input and step the engine, and Seen tells which views came of
// it. The members are declared in the order they need each other, since C++ builds them from top
// to bottom and destroys them in reverse.
class TestScreen : public testing::Test {
protected:
    // `addClasses` registers view classes before the templates are read.
    explicit TestScreen(const std::string& templates, const std::function<void(Interface&)>& addClasses = {}) {
        // The stream is a temporary, so it is closed, and the file complete, before Load reads the
        // folder below.
        std::ofstream(folder / "screens.ui") << templates;
        Interface& interface = The<Interface>();
        UseModalViews(interface);
        AddLoadingView(interface);
        // Calling an empty std::function throws, and the default argument is an empty one.
        if (addClasses) addClasses(interface);
        EXPECT_TRUE(interface.Load({"content/interface", folder}));
        FromText("loadingIn", themeConfig.AsyncLoadingFadeInDuration);

        systems.Add<GoBackSystem>();
        systems.Add<AsyncLoadingSystem>();
        game = &systems.Add<Feature>("Game");
        systems.Add<ModalFeature>();
        systems.Add<GameUiModalStackBlockerSystem>();
        systems.Add<AddViewSystem>();
        systems.Add<EventsOf<AppContext>>();
        systems.Add<EventsOf<GameContext>>();
        systems.Add<CleanupOf<AppContext>>();
        systems.Add<CleanupOf<GameContext>>();
        systems.Initialise();
        // A step executes the systems before it cleans up, so what one system leaves for another
        // lasts until the whole round is done.
        engine.AppStep = [this] {
            systems.Execute();
            systems.Cleanup();
        };
    }

    void Wait(double seconds) {
        // Rounds up to whole frames: a wait of 2.5 frames runs 3, and a wait of 0 runs none.
        for (double t = 0; t < seconds; t += Engine::FrameSeconds) engine.Frame();
    }
    void Frame() { engine.Frame(); }

    void PressBack() {
        The<Input>().KeyDown("Escape");
        The<Input>().KeyUp("Escape");
        Frame();
    }
    void Tap(std::string_view widget) {
        const Widget found = The<Interface>().FindToTap(widget);
        // A failed ASSERT leaves only this method, so the test itself goes on after a tap that
        // found nothing.
        ASSERT_TRUE(found) << widget << " cannot be tapped";
        The<Input>().Press(0, found.Owner()->OwnCanvas().ToScreen(found.Centre()));
        The<Input>().Release(0, found.Owner()->OwnCanvas().ToScreen(found.Centre()));
        Frame();
        Frame();
    }

    // The template names of the views that are shown, the top one first.
    static std::string Seen() {
        std::string names;
        for (const View* view : The<Interface>().OpenViews()) {
            // A view that is open but in another pose is left out, so a test may have to wait
            // before a view counts as seen.
            if (view->CurrentPose() != Pose::Shown) continue;
            names += (names.empty() ? "" : " ") + std::string(view->TemplateName());
        }
        return names;
    }

    // Comes before the engine, whose options use the folder, and so is destroyed after it.
    const TemporaryFolder made;
    const std::filesystem::path& folder = made.Path;
    Engine engine{{.Folders = {"content", "build/content", folder / "data"},
                   .Output = EngineOptions::OutputKind::Nothing,
                   .Scripted = true}};
    TestConfig<ThemeConfig> themeConfig;
    Contexts contexts;
    Views views;
    Provide<Views> viewsHere{views};
    Feature systems{"Test"};
    Feature* game;  // the slot for the game's systems
};
