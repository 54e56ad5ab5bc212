#include "ui/system_popups/ad_popups.h"

#include "app/hub/app_paused_service.h"
#include "engine/canvas/interface.h"
#include "engine/canvas/theme.h"
#include "ui/views/create_view.h"

LoadingAd::LoadingAd() { The<AppPausedService>().SetShowingAd(true); }
LoadingAd::~LoadingAd() { The<AppPausedService>().SetShowingAd(false); }

task::Wait LoadingAd::Transition() const {
    return Seconds(The<Interface>().CurrentTheme().MotionOf("loadingIn").Seconds);
}

void ShowNoAdsAvailablePopup() { CreateGamePopup("NoAdsPopup"); }
