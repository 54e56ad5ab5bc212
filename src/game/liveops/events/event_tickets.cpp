/*
 * Handles the free tickets that a running seasonal event places on maps. A collected pickup is
 * counted for the day and in total, then announced by a SeasonalEventFreeTicketCollected record.
 * That record makes one system check whether another ticket may still appear today and another
 * offer a second ticket for a video. The queries after the namespace supply the season's ticket
 * and the daily numbers to these systems and to the views.
 */
#include "app/assets/assets.h"
#include "app/config/config.h"
#include "ecs/reactive.h"
#include "engine/tween/tween.h"
#include "game/boosters/pickups/spawn_records.h"
#include "game/economy/flights/flying_records.h"
#include "game/level/announcements/announcement_popups.h"
#include "game/level/hud/get_extra_item_with_rv_option_view.h"
#include "game/level/hud/hud_records.h"
#include "game/liveops/events/event_service.h"
#include "game/liveops/events/events_feature.h"
#include "game/liveops/events/ticket_spawner.h"
#include "game/map/device_time/day_rule.h"
#include "game/map/item_records.h"
#include "game/map/loading/custom_level_provider.h"
#include "game/map/map_service.h"
#include "game/map/pickup_records.h"
#include "game/map/tracking/level_tracking_info.h"
#include "game/model/menus/ui_slots.h"
#include "game/model/worlds/premium_map_data.h"
#include "ui/views/create_view.h"

namespace {

// {0} is replaced by the id of the event.
const Persistent<int> TicketsToday{"Game.Trovara.TimeLimitedEvents.{0}.FreeTicketsToday"};
// The day to which TicketsToday belongs. The count needs no reset at the change of day: 3 tickets
// saved for day 100 read as 0 on day 101, and the next pickup saves 1 and 101.
const Persistent<int> TicketsDay{"Game.Trovara.TimeLimitedEvents.{0}.FreeTicketsDay"};

// The ticket that may appear on maps now. The pickups ask for it every second.
struct FreeTicketOnOffer {
    // The row is unique, so Update replaces the one record and the pickup conditions read it with
    // Get.
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "FreeTicketOnOffer", .Unique = true};
    ConsumableType Type = ConsumableType::None;
};

void AfterOnThisMap(double seconds, std::function<void()> action) {
    The<Tweens>().After(MapLife(), seconds, std::move(action)).On(Time::Real);
}

void ShowFoundUi() { Game().Create(SeasonalEventShowFreeTicketFoundUi{}); }

struct SeasonalEventOnTicketCollectedSystem : Reactive {
    SeasonalEventOnTicketCollectedSystem() : Reactive(Added<Collected>(), IsTicketOfSeason, Count) {}

    // Tickets of another season do not count. Count relies on this filter when it reads the active
    // seasonal event without a null check.
    static bool IsTicketOfSeason(GameEntity thing) {
        const auto* pickup = thing.Find<CollectableConsumable>();
        return pickup && !thing.Has<Initializing>() && pickup->Data == GetSeasonTicket();
    }

    static void Count(GameEntity) {
        const std::string& id = GetActiveSeasonalEvent()->Id;
        // The count must be saved before the day. With the day first, yesterday's 3 would pass for
        // today's and become 4 instead of 1.
        TicketsToday[id].Set(GetCollectedTicketsToday(id) + 1);
        TicketsDay[id].Set(CurrentDayNumber());
        const int before = saved::EventTickets[id].Get();
        saved::EventTickets[id].Set(before + 1);

        // Created after the counters are saved, because the offer is worked out from them.
        Game().Create(SeasonalEventFreeTicketCollected{});
        // The ticket is captured now, since the season may end before the two seconds are over.
        const auto explain = [ticket = GetSeasonTicket()] {
            CreateGamePopup("CurrencyUnlockedPopupView", ConsumableDataRecord{ticket});
        };
        // The first ticket gets the explaining popup, later ones the panel.
        // ResetTimeLimitedEventProgress can bring the total back to 0, and the popup then appears
        // again. The cast gives both branches one type.
        AfterOnThisMap(2, before == 0 ? std::function<void()>(explain) : ShowFoundUi);
    }
};

struct UpdateFreeTicketOnOfferSystem : Reactive {
    UpdateFreeTicketOnOfferSystem()
        : Reactive(Added<RunningEvents>() | Added<CurrentDay>() | Added<SeasonalEventFreeTicketCollected>(), Update) {}

    void Initialise(GameContext& game) {
        // The record must exist before a pickup condition calls Get on it. It starts with None, so
        // no ticket is on offer until Update runs.
        game.Replace(FreeTicketOnOffer{});
        for (const auto& [key, event] : Assets<TimeLimitedEventData>()) {
            const ConsumableCurrencyData* ticket = event.EntryCost.CurrencyData.Get();
            if (!ticket) continue;
            SetPickupStartCondition(ticket->Type,
                                    [&game, ticket] { return game.Get<FreeTicketOnOffer>().Type == ticket->Type; });
        }
        AddToSlot({.Slot = UiSlot::HomeBalances, .Template = "SeasonTicketsPanel", .IsShown = GetSeasonTicket});
    }

    // Runs when the events change, the day changes or a ticket is collected, as each can change
    // the number left today.
    static void Update(std::span<const GameEntity>) {
        GameContext& game = Game();
        const ConsumableCurrencyData* ticket = GetSeasonTicket();
        for (const GameEntity pickup : GetCollectableEventTickets()) {
            // Without a season the ticket is null, so each ticket with data counts as ended. Those
            // already collected are left alone.
            const bool hasEnded = pickup.Get<CollectableConsumable>().Data != ticket;
            if (hasEnded && !pickup.Has<Collected>()) pickup.Set<Destroyed>(true);
        }
        const bool isOffered = ticket && FreeTicketsLeftToday(*GetActiveSeasonalEvent()) > 0;
        const ConsumableType type = isOffered ? ticket->Type : ConsumableType::None;
        // An unchanged offer must not restart the spawn timer. With 3 tickets a day, the first two
        // pickups end here and the third switches the offer to None.
        if (game.Get<FreeTicketOnOffer>().Type == type) return;
        game.Replace(FreeTicketOnOffer{type});
        game.Create(ConsumableCollectableStartSpawnTimerRequest{});  // the timer may still be the last season's
    }
};

struct OfferDoubleTicketSystem : Reactive {
    OfferDoubleTicketSystem() : Reactive(Added<SeasonalEventFreeTicketCollected>(), Offer) {}

    static void Offer(GameEntity) {
        const UiView* hud = ViewOf<UiView>(Game().Holder<MainGameUi>());
        auto* panel = hud ? hud->FindPart<GetExtraItemWithRVOptionView>() : nullptr;
        if (!panel || !Config<EventsConfig>().SeasonalDoubleTicketRV) return;
        // The id stands for the event's name, which differs from language to language.
        const std::string name = UnderscoreCase(ReplaceFirst(GetActiveSeasonalEvent()->Id, "TLE_", ""));
        // The video's name is built from the id without its "TLE_" prefix, so "TLE_Spring"
        // contributes only its "Spring" part.
        panel->Offer({.Item = GetSeasonTicket(),
                      .Multiplier = 2,
                      .Seconds = static_cast<float>(
                          Config<TrovaraPremiumMapsConfig>().PremiumMapsMultiplyPremiumItemWithRvTimerSeconds),
                      .Video = GetAdCallParameters("Ticket", name + "_ticket_item_extra"),
                      .GrantLocation = "extra_ticket",
                      .TargetId = "UI_Ticket_Target",
                      .OnGranted = [] {
                          // This is a different record from the one for a found ticket, so the
                          // extra ticket neither uses up the daily number nor triggers another
                          // offer.
                          Game().Create(SeasonalEventExtraTicketCollected{});
                          AfterOnThisMap(1, ShowFoundUi);
                      }});
    }
};

// It listens to the event, because the request comes from timers and popups at any point of the frame.
class ShowFreeTicketFoundPanelSystem {
public:
    void Initialise(GameContext& game) {
        listeners.On<Added<SeasonalEventShowFreeTicketFoundUi>>(game, [] {
            // Checked when the request arrives, because the map or the season may have ended
            // during the delay.
            if (IsPlayingMap() && GetSeasonTicket()) SlideInBanner("SeasonalEventFreeTicketFoundPanel");
        });
    }

private:
    Subscriptions listeners;
};

}  // namespace

const ConsumableCurrencyData* GetSeasonTicket() {
    const TimeLimitedEventData* season = GetActiveSeasonalEvent();
    return season && !season->IsFreeEntry() ? season->EntryCost.CurrencyData.Get() : nullptr;
}

int GetCollectedTicketsToday(std::string_view eventId) {
    return TicketsDay[eventId].Get() == CurrentDayNumber() ? TicketsToday[eventId].Get() : 0;
}

int FreeTicketsLeftToday(const TimeLimitedEventData& event) {
    // Clamped to 0, for when the config's limit falls below what was already collected: a limit of
    // 3 with 5 collected leaves 0, not -2.
    return std::max(Config<EventsConfig>().SeasonalEventFreeTicketsPerDay - GetCollectedTicketsToday(event.Id), 0);
}

SeasonalEventTicketsFeature::SeasonalEventTicketsFeature() : Feature("SeasonalEventTicketsFeature") {
    Add<SeasonalEventOnTicketCollectedSystem>();
    Add<UpdateFreeTicketOnOfferSystem>();
    Add<OfferDoubleTicketSystem>();
    Add<ShowFreeTicketFoundPanelSystem>();
}
