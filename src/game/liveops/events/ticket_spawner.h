// The free tickets of a seasonal event, as pickups on other maps. The condition that is set for the ticket with
// SetPickupStartCondition says whether its event runs and has free tickets left today.
#pragma once

#include <algorithm>

#include "app/config/config.h"
#include "game/boosters/pickups/spawners.h"
#include "game/liveops/events/event_service.h"
#include "game/map/pickup_records.h"
#include "game/model/events/event_data.h"

struct ConsumableCollectableSeasonalEventSpawnerData : ConsumableCollectableSpawnerData {
    AssetRef<TimeLimitedEventVariantsData> EventVariantsData;

    const TimeLimitedEventData* Event() const {
        return EventVariantsData ? EventVariantsData->GetCurrentVariant() : nullptr;
    }

    const ::ConsumableData* ConsumableData() const override {
        return Event() ? Event()->EntryCost.CurrencyData.Get() : nullptr;
    }
    std::string CollectableTemplate() const override {
        return Event() ? Event()->TicketItemTemplate.Key : std::string();
    }

    int SpawnTimerOnQueueDuration() const override {
        return Event() ? Config<EventsConfig>().SeasonalEventFreeTicketSpawnTimer : 90;
    }
    int SpawnTimerDurationIfUniqueOnQueue() const override { return SpawnTimerOnQueueDuration(); }
    int RetrySpawnDuration() const override {
        return Event() ? Config<EventsConfig>().SeasonalEventFreeTicketRetrySpawnTimer : 15;
    }

    bool CanStartConsumableSpawningTimer() const override {
        return IsAllowedByFeature() && !Event()->IsFreeEntry() && !IsUnannouncedTicketOnMap();
    }
    bool CanUpdateConsumableSpawningTimer() const override {
        return ConsumableCollectableSpawnerData::CanUpdateConsumableSpawningTimer() &&
               CanStartConsumableSpawningTimer();
    }
    // Another run pays nothing then. Who likes to play one may find a ticket, but nobody is urged to.
    bool IsAnnounced() const override { return !AreAllStarsWon(*Event()); }

private:
    static bool IsUnannouncedTicketOnMap() {
        return std::ranges::any_of(GetCollectableEventTickets(), [](GameEntity ticket) {
            return ticket.Has<CollectableConsumableIgnoredInUi>() && !ticket.Has<Collected>();
        });
    }
};

template <class F>
void Fields(F& f, ConsumableCollectableSeasonalEventSpawnerData& s) {
    f("EventVariantsData", s.EventVariantsData);
}
