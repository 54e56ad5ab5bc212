/*
 * Registers the app's popup classes by name and opens the generic and no-internet ones. A
 * GenericPopupData record travels with the popup's entity, and GenericPopupView copies it into its
 * bound values when it is linked. The same class serves the purchase popups, whose separate names
 * let each be found open by itself.
 */
#include "ui/system_popups/system_popups.h"

#include "app/systems/splash_screen_blocker.h"
#include "engine/canvas/interface.h"
#include "ui/modals/modal_service.h"
#include "ui/system_popups/force_update_popup_view.h"
#include "ui/system_popups/reachability_popup_view.h"
#include "ui/views/create_view.h"

namespace {

class GenericPopupView : public ModalStageView {
public:
    void Describe(Names& names) override {
        names("Title", Title)("Description", Description)("ButtonText", ButtonText);
        names("Close", &GenericPopupView::Confirm);
    }
    void OnLinked() override {
        const GenericPopupData* data = LinkedEntity().Find<GenericPopupData>();
        // A popup opened without the record keeps its texts and action empty.
        if (!data) return;
        Title = data->Title;
        Description = data->Description;
        ButtonText = data->ButtonText;
        act = data->ButtonAction;
    }

private:
    void Confirm() {
        // Closing first means that the action already runs without this popup in the way.
        Close();
        if (act) act();
    }

    Value<std::string> Title, Description, ButtonText;
    std::function<void()> act;
};

}  // namespace

Task<> ShowNoInternetPopup(Scope& scope) {
    // Lives in the coroutine, so the splash screen stays blocked until the wait below ends.
    const SplashScreenBlocker seen(SplashScreenBlockerReason::NoInternet);
    co_await The<ModalService>().AwaitUntilCloses(scope, CreateAppPopup("NoInternetPopup"));
}

void ShowGenericPopup(GenericPopupData data) { CreateAppPopup("GenericPopup", std::move(data)); }

void AddSystemPopups(Interface& interface) {
    interface.AddClass<GenericPopupView>("GenericPopup");
    interface.AddClass<GenericPopupView>("IapSuccessPopup");
    interface.AddClass<GenericPopupView>("IapFailPopup");
    AddReachabilityPopup(interface);
    interface.AddClass<ForceUpdatePopupView>("ForceUpdatePopup");
}
