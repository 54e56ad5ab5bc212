#include "game/liveops/events/register.h"

#include "app/startup/registry.h"
#include "game/liveops/events/event_ads_config.h"
#include "game/liveops/events/event_data.h"
#include "game/liveops/events/ticket_spawner.h"

void RegisterEvents(Registry& registry) {
    registry.AddAsset<TimeLimitedEventData>("events");
    registry.AddAsset<TimeLimitedEventVariantsData>("event-variants");
    registry.AddAssetKind<ConsumableCollectableSeasonalEventSpawnerData, ConsumableCollectableSpawnerData>(
        "pickup-spawners/tickets");
    registry.AddConfig<EventsConfig>("TrovaraEvents");
    registry.AddConfig<EventAdsConfig>("Trovara");
}
