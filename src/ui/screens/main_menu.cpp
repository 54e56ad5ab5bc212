#include "ui/screens/main_menu.h"

#include "app/hub/fendral_service.h"
#include "app/systems/game_state_service.h"
#include "app/systems/round_records.h"
#include "engine/device/device.h"
#include "ui/rating/app_rating.h"
#include "ui/screens/instagram.h"
#include "ui/views/create_view.h"

void MainMenuView::Describe(Names& names) {
    names("Play", &MainMenuView::Play)("OpenSettings", &MainMenuView::OpenSettings);
    names("Rate", [] { The<AppRatingService>().RateUserInitiated("main_menu"); });
    names("HasStorePage", HasStorePage)("HasInstagram", HasInstagram)("OpenInstagram", OpenInstagram);
}

void MainMenuView::OnLinked() {
    HasStorePage = The<Device>().HasStorePage;
    HasInstagram = HasInstagramButton();
}

void MainMenuView::Show(std::function<void()> done) {
    const GameStateContext& state = The<GameStateContext>();
    Listeners.On<Added<StartRound>>(state, [this] { RoundBegins(); });
    Listeners.On<Removed<Pause>>(state, [this] { RoundBegins(); });

    // The animation would be hidden by the splash screen, so it plays at start-up only in the first session.
    GameStateService& game = The<GameStateService>();
    IsAnimated = game.IsGameReady() || The<FendralService>().IsFirstSession;
    ModalStageView::Show(std::move(done));
    IsAnimated = true;
    game.SetGameReady(true);
}

// On the app's canvas, which is above the game's and holds the menu itself.
void MainMenuView::OpenSettings() { CreateAppScreen("Trovara SettingsScreen"); }

void MainMenuView::Play() {
    GameStateContext& state = The<GameStateContext>();
    if (state.Has<Pause>()) {
        state.Set<Pause>(false);
    } else {
        state.Set<StartRound>(true);
    }
}
