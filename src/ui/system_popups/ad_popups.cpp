/*
 * Reports an ad to AppPausedService for as long as a LoadingAd lives, and takes the length of its
 * fade from the theme configuration.
 */
#include "ui/system_popups/ad_popups.h"

#include "app/config/config.h"
#include "app/hub/app_paused_service.h"
#include "ui/themes/theme_config.h"
#include "ui/views/create_view.h"

LoadingAd::LoadingAd() { The<AppPausedService>().SetShowingAd(true); }
LoadingAd::~LoadingAd() { The<AppPausedService>().SetShowingAd(false); }

task::Wait LoadingAd::Transition() const { return Seconds(Config<ThemeConfig>().AsyncLoadingFadeInDuration); }

void ShowNoAdsAvailablePopup() { CreateGamePopup("NoAdsPopup"); }
