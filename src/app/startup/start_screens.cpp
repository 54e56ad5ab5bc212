/*
 * Shows the first screen, the splash screen and the retry popup on one canvas of their own. The
 * constructor shows the first screen and starts a task that removes both screens once the game is
 * ready. The splash screen watches the blockers in the app context and hides while there are any.
 * ShowFailure opens the popup, whose answer completes the task that the caller waits for.
 */
#include "app/startup/start_screens.h"

#include <algorithm>
#include <utility>

#include "app/hub/fendral_service.h"
#include "app/systems/game_state_service.h"
#include "app/systems/splash_screen_blocker.h"
#include "ecs/subscriptions.h"
#include "engine/canvas/interface.h"
#include "engine/draw/picture.h"

namespace {

class StartScene : public View {
public:
    void OnStart() override { CoverScreen(); }  // it is drawn once before its first OnFrame
    void OnFrame() override { CoverScreen(); }

private:
    void CoverScreen() {
        const Vec2 size = OwnCanvas().Size();
        // The larger ratio covers the whole canvas and lets the other side overhang. For 1080 by
        // 2400 the ratios are 1 and 1.25, so the scale is 1.25 and the picture is 1350 wide.
        Root().SetScale(std::max(size.X / 1080, size.Y / 1920));
    }
};

class SplashScreenView : public View {
public:
    void Describe(Names& names) override { names("Progress", Progress); }

    void OnCreated() override {
        subscriptions.On<Added<SplashScreenBlockers>>(The<AppContext>(), [this] { HideForQuestions(); });
        // The subscription reports only later changes, so blockers that exist already are looked
        // up here.
        HideForQuestions();
    }

    void OnFrame() override {
        // The hub's value can go beyond 1, but the bar cannot.
        if (const FendralService* hub = Maybe<FendralService>()) Progress = std::min(hub->LoadingProgress(), 1.0f);
    }

private:
    void HideForQuestions() {
        const SplashScreenBlockers* blockers = The<AppContext>().Find<SplashScreenBlockers>();
        SetShown(!blockers || blockers->Value.empty());
    }

    Value<float> Progress;
    Subscriptions subscriptions;
};

class StartFailedPopup : public View {
public:
    void Describe(Names& names) override { names("TryAgain", &StartFailedPopup::TryAgain); }
    Task<> Answered() const { return answer.Asked(); }

private:
    void TryAgain() {
        answer.Give();
        Close();
    }

    Answer<> answer{Life};
};

}  // namespace

// Above the game's canvases, and below those of the publisher.
StartScreens::StartScreens()
    : canvas(The<Interface>(), {.Name = "Start", .Order = 1000}), first(&canvas.Make("FirstScreen")) {
    HideSplashWhenGameIsReady(life).Forget();
}

void StartScreens::ShowSplash() {
    if (!splash) splash = &canvas.Make("SplashScreen");
}

void StartScreens::EndFirst() {
    // Sets the pointer to null as it ends the screen, so a second call does nothing. Both the
    // loader and the task below call this.
    if (first) canvas.End(*std::exchange(first, nullptr));
}

Task<> StartScreens::HideSplashWhenGameIsReady(Scope&) {
    co_await Until([] { return The<GameStateService>().IsGameReady(); });
    co_await Frames(3);
    EndFirst();  // removes the first screen in case its loader failed
    if (splash) canvas.End(*splash);
    The<Pictures>().ReleaseUnused();
}

Task<> StartScreens::ShowFailure() { return canvas.Open<StartFailedPopup>("StartFailedPopup").Answered(); }

void AddStartScreens(Interface& interface) {
    interface.AddClass<StartScene>();
    interface.AddClass<SplashScreenView>("SplashScreen");
    interface.AddClass<StartFailedPopup>();
}
