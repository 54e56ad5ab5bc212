/*
 * Reads from the app's config whether the button is enabled, and tracks a click before opening the
 * link, which comes from the localized texts.
 */
#include "ui/screens/instagram.h"

#include "app/config/app_config.h"
#include "app/config/config.h"
#include "app/tracking/tracking.h"
#include "engine/device/device.h"
#include "ui/texts/localization.h"

bool HasInstagramButton() { return Config<AppConfig>().EnableInstagramButton; }

void OpenInstagram() {
    The<Tracking>().TrackButtonClicked("instagram");
    The<Device>().OpenLink(Localized("Links.Instagram"));
}
