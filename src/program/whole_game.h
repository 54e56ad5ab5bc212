// The game as main and tests run it: all lists put to work on an engine.
#pragma once

#include "app/startup/app_controller.h"
#include "services/ads/ad_network_on_desk.h"
#include "services/analytics/tracking_consent.h"
#include "services/kits/kits_on_desk.h"
#include "services/publisher/adapters/adapters.h"
#include "services/publisher/gate/orrivant_ui.h"
#include "services/publisher/orrivant_core.h"
#include "services/publisher/player_services/player_services.h"
#include "services/social/social_layer.h"
#include "ui/sound/sounds.h"
#include "ui/texts/localization.h"

class WholeGame {
public:
    explicit WholeGame(Engine& engine);

private:
    Provided<PerformanceService> profiler;
    std::vector<Loader> loaders;  // until `app` takes them over

    // From the first picture on it speaks the player's language and is only as loud as the player wants.
    Provided<LocalizationService> texts;
    Provided<AudioService> sounds;
    KitsOnDesk kits;
    Provided<AdNetworkOnDesk> adNetwork;
    Provided<TrackingConsent> trackingConsent;
    Provided<OrrivantCore> publisher;
    OrrivantAdapters adapters{publisher};
    Provided<OrrivantUI> gate;
    OrrivantPlayerServices playerServices;
    SocialLayer socialLayer;
    AppController app;
};
