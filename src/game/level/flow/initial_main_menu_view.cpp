/*
 * Shows the start screen over the first map and begins the round from it, on the player's tap or
 * by itself. OpenTapToPlaySystem creates the screen only when the game begins on a map, under the
 * same name that AddInitialMainMenu registers for the view.
 */
#include "game/level/flow/initial_main_menu_view.h"

#include "app/config/config.h"
#include "app/startup/registry.h"
#include "base/tasks/task.h"
#include "engine/tween/tween.h"
#include "game/level/flow/flow_config.h"
#include "game/map/map_records.h"
#include "game/model/progression/world_progress.h"
#include "ui/screens/main_menu.h"
#include "ui/views/create_view.h"

namespace {

class TrovaraInitialMainMenuView : public MainMenuView {
public:
    void Describe(Names& names) override {
        names("Play", &TrovaraInitialMainMenuView::Play)("OpenSettings", &TrovaraInitialMainMenuView::OpenSettings);
    }

    void Show(std::function<void()> done) override {
        MainMenuView::Show(std::move(done));
        // Closes when another map starts to load.
        Listeners.On<Added<LevelLoading>>(Game(), [this] { Close(); });
        // With tap to play switched off the menu is still shown, but starts the round itself one
        // frame later.
        if (!Config<FlowConfig>().EnableTapToPlayOnFirstLaunch) PlayAtOnce(WhileLinked).Forget();
    }

    // The base Hide, and with it done, runs only after the fade of 0.35 seconds.
    void Hide(std::function<void()> done) override {
        constexpr double Seconds = 0.35;
        const auto gone = [this, done = std::move(done)] { MainMenuView::Hide(done); };
        The<Tweens>().To<WidgetAlpha>({Life, Root()}, 0, Seconds).OnDone(gone);
    }

private:
    // The round's events of this frame have already been sent when the menu is shown.
    Task<> PlayAtOnce(Scope&) {
        co_await NextFrame();
        Play();
    }
};

}  // namespace

void OpenTapToPlaySystem::Initialise() {
    if (BeginsOnMap()) CreateAppScreen("Trovara TapToPlayMenu");
}

void AddInitialMainMenu(Registry& registry) { registry.AddView<TrovaraInitialMainMenuView>("Trovara TapToPlayMenu"); }
