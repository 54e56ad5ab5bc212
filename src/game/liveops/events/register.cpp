#include "game/liveops/events/register.h"

#include "app/startup/registry.h"
#include "game/liveops/events/event_ads_config.h"
#include "game/liveops/events/event_data.h"

void RegisterEvents(Registry& registry) {
    registry.AddConfig<EventsConfig>("TrovaraEvents");
    registry.AddConfig<EventAdsConfig>("Trovara");
}
