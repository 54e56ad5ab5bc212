#include "ui/system_popups/system_popups.h"

#include <optional>

#include "app/systems/game_state_service.h"
#include "app/systems/round_records.h"
#include "app/systems/splash_screen_blocker.h"
#include "engine/canvas/interface.h"
#include "ui/loading/async_loading.h"
#include "ui/modals/modal_service.h"
#include "ui/modals/modal_view.h"
#include "ui/screens/main_menu.h"
#include "ui/system_popups/force_update_popup.h"
#include "ui/views/create_view.h"

namespace {

class GenericPopup : public ModalView {
public:
    void Describe(Names& names) override {
        names("Title", Title)("Description", Description)("ButtonText", ButtonText);
    }
    void OnLinked() override {
        const GenericPopupData* texts = LinkedEntity().Find<GenericPopupData>();
        if (!texts) return;
        Title = texts->Title, Description = texts->Description, ButtonText = texts->ButtonText;
    }

private:
    Value<std::string> Title, Description, ButtonText;
};

class PausedPlay {
public:
    PausedPlay() : isMine(!The<GameStateContext>().Has<Pause>()) { The<GameStateContext>().Set<Pause>(true); }
    ~PausedPlay() {
        if (isMine) The<GameStateContext>().Set<Pause>(false);
    }
    PausedPlay(const PausedPlay&) = delete;
    PausedPlay& operator=(const PausedPlay&) = delete;

private:
    const bool isMine;
};

class ReachabilityPopup : public ModalView {
public:
    void Describe(Names& names) override { names("Retry", &ReachabilityPopup::Retry); }

    // A main menu takes the end of a pause for the player's wish to play.
    void OnLinked() override {
        if (The<GameStateService>().IsGameReady() && !The<ModalService>().HasScreen<MainMenuView>()) pause.emplace();
    }
    void OnUnlinked() override { pause.reset(); }

private:
    // Only being online again closes it. Whoever taps shall see that something happens.
    void Retry() { Look(WhileLinked).Forget(); }
    Task<> Look(Scope&) {
        const LoadingOverlay overlay;
        co_await Seconds(1);
    }

    std::optional<PausedPlay> pause;
};

}  // namespace

Task<> ShowNoInternetPopup(Scope& scope) {
    const SplashScreenBlocker seen(SplashScreenBlockerReason::NoInternet);
    co_await The<ModalService>().AwaitUntilCloses(scope, CreateAppPopup("NoInternetPopup"));
}

void ShowReachabilityPopup() { CreateAppPopup("ReachabilityPopup"); }
void HideReachabilityPopup() { The<ModalService>().CloseModal<ReachabilityPopup>(); }

void ShowGenericPopup(GenericPopupData texts) { CreateAppPopup("GenericPopup", std::move(texts)); }

void AddSystemPopups(Interface& interface) {
    interface.AddClass<GenericPopup>();
    interface.AddClass<GenericPopup>("IapSuccessPopup");
    interface.AddClass<GenericPopup>("IapFailPopup");
    interface.AddClass<ReachabilityPopup>();
    interface.AddClass<ForceUpdatePopup>();
}
