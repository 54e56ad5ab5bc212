#include "ui/system_popups/system_popups.h"

#include "app/systems/splash_screen_blocker.h"
#include "engine/canvas/interface.h"
#include "ui/modals/modal_service.h"
#include "ui/system_popups/force_update_popup.h"
#include "ui/system_popups/reachability_popup.h"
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

}  // namespace

Task<> ShowNoInternetPopup(Scope& scope) {
    const SplashScreenBlocker seen(SplashScreenBlockerReason::NoInternet);
    co_await The<ModalService>().AwaitUntilCloses(scope, CreateAppPopup("NoInternetPopup"));
}

void ShowGenericPopup(GenericPopupData texts) { CreateAppPopup("GenericPopup", std::move(texts)); }

void AddSystemPopups(Interface& interface) {
    interface.AddClass<GenericPopup>();
    interface.AddClass<GenericPopup>("IapSuccessPopup");
    interface.AddClass<GenericPopup>("IapFailPopup");
    AddReachabilityPopup(interface);
    interface.AddClass<ForceUpdatePopup>();
}
