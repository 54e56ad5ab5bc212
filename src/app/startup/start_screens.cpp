#include "app/startup/start_screens.h"

#include <algorithm>

#include "app/hub/fendral_service.h"
#include "app/systems/game_state_service.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/interface.h"

void SplashScreen::Describe(Names& names) { names("Progress", Progress)("Scene", Scene); }

static Task<> EndWithTheFirstScreen(Scope&, SplashScreen* splash) {
    co_await Until([] { return The<GameStateService>().IsGameReady(); });
    co_await Frames(3);
    splash->Close();
}

void SplashScreen::OnStart() { EndWithTheFirstScreen(Life, this).Forget(); }

void SplashScreen::OnFrame() {
    if (const FendralService* hub = Maybe<FendralService>()) Progress = std::min(hub->LoadingProgress(), 1.0f);
    // The drawn scene covers the whole screen, whatever its shape.
    const Vec2 size = On().Size();
    Scene.SetScale(std::max(size.X / 1080, size.Y / 1920));
}

void StartFailedPopup::Describe(Names& names) { names("TryAgain", &StartFailedPopup::TryAgain); }

void StartFailedPopup::TryAgain() {
    answer.Give();
    Close();
}

void AddStartScreens(Interface& interface) {
    interface.AddClass<SplashScreen>();
    interface.AddClass<StartFailedPopup>();
}
