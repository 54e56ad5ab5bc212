/*
 * Builds the player services and connects them to the rest: collectibles open a popup, web store
 * revenue goes to attribution, and the sample game listens to the offers.
 */
#include "services/publisher/player_services/player_services.h"

#include "services/publisher/adapters/attribution_adapter.h"
#include "services/publisher/orrivant_core.h"
#include "services/publisher/popups/popups.h"

OrrivantPlayerServices::OrrivantPlayerServices(Engine& engine, OrrivantCore& core)
    : storage(core), liveOps(engine, core), payments(core), ageRange(The<OrrivantAndroid>()) {
    storage.OnCollectibleToShow.Connect(storage.Life, [](const Collectible& collectible) {
        ShowCollectiblesPopup(collectible.Message, collectible.ButtonName);
    });
    payments.OnRevenue.Connect(payments.Life, [](double price) {
        // Looks the attribution manager up when revenue arrives, not while the services are being
        // built.
        The<OrrivantAttributionManager>().TrackPurchaseRevenue(std::string(AttributionTokens::DsPayment), price, "USD");
    });
    liveOps.SetOfferListener(&sample);
}
