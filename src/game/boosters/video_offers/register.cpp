/*
 * Registers the settings of the video offers under the name "Trovara".
 */
#include "game/boosters/video_offers/register.h"

#include "app/startup/registry.h"
#include "game/boosters/video_offers/rv_offer_config.h"

void RegisterVideoOffers(Registry& registry) { registry.AddConfig<RvOfferConfig>("Trovara"); }
