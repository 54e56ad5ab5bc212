#include "ui/system_popups/reachability_popup_view.h"

#include <optional>

#include "app/config/app_config.h"
#include "app/config/config.h"
#include "app/device/reachability_service.h"
#include "app/loading/loader.h"
#include "app/systems/game_state_service.h"
#include "app/systems/round_records.h"
#include "engine/canvas/interface.h"
#include "ui/loading/async_loading.h"
#include "ui/modals/modal_service.h"
#include "ui/screens/main_menu.h"
#include "ui/views/create_view.h"

namespace {

// Pauses play for its lifetime. A pause that was already set is left to its owner.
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

class ReachabilityPopupView : public ModalStageView {
public:
    void Describe(Names& names) override { names("Retry", &ReachabilityPopupView::Retry); }

private:
    // A main menu would treat the end of the pause as a request to play.
    void OnLinked() override {
        if (!The<ModalService>().HasScreen<MainMenuView>()) pause.emplace();
    }
    void OnUnlinked() override { pause.reset(); }

    // Only shows a loading overlay as feedback. The regular poll closes the popup once the device is online.
    void Retry() { ShowWork(WhileLinked).Forget(); }
    static Task<> ShowWork(Scope&) {
        const LoadingOverlay overlay;
        co_await Seconds(1);
    }

    std::optional<PausedPlay> pause;
};

void ShowOrClose() {
    // The screens of the start would cover it.
    if (!Config<AppConfig>().ReachabilityShowOfflinePopup || !The<GameStateService>().IsGameReady()) return;
    if (The<ReachabilityService>().Last() == Reachability::Offline) {
        CreateAppPopup("ReachabilityPopup");
    } else {
        The<ModalService>().CloseModal<ReachabilityPopupView>();
    }
}

}  // namespace

void AddReachabilityPopup(Interface& interface) { interface.AddClass<ReachabilityPopupView>("ReachabilityPopup"); }

void InitReachability(Loading& loading) {
    ReachabilityService& service = loading.Make<ReachabilityService>();
    service.Changed.Connect(loading.Life, [](Reachability) { ShowOrClose(); });
    The<GameStateService>().ReadyChanged.Connect(loading.Life, [](bool) { ShowOrClose(); });
    if (Config<AppConfig>().UseReachability) service.Poll(loading.Life).Forget();
}
