/*
 * Runs the single offer period of the starter pack as a small state machine that lives both in
 * saves and in records of the game context. Initialise turns the saved values into records; after
 * that the end of the compass tutorial, a change of the ads setting and the ticking device time
 * move the state. The menu button follows the state record, while popups and reminders ask
 * StarterPackTimeLeft, which combines the state with the time left. SetState and SetNextOfferTime
 * write the save and the record together, so that a restart finds what the running game saw.
 */
#include "game/economy/offers/starter_pack.h"

#include "app/config/config.h"
#include "app/data/persistent.h"
#include "app/debug/debug_page.h"
#include "ecs/reactive.h"
#include "game/economy/automatic_popups/automatic_popups.h"
#include "game/economy/no_ads/no_ads_service.h"
#include "game/economy/offers/offer_views.h"
#include "game/economy/products/products.h"
#include "game/economy/rewards/rewards.h"
#include "game/map/device_time/device_time.h"
#include "game/map/device_time/period_timer.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/map/sessions/interruption_records.h"
#include "game/map/tracking/level_tracking_info.h"
#include "game/model/config/starter_pack_config.h"
#include "game/model/modes/game_mode_data.h"
#include "services/ads/ad_service.h"

namespace {

using enum StarterPackState;

// Without a save the state reads as Available, so a player who has already finished the tutorial
// gets the period straight from Initialise.
const Persistent<StarterPackState> SavedState{"Game.Trovara.StarterPack.State", Available};
const Persistent<std::int64_t> SavedEndTicks{"Game.Trovara.StarterPack.EndTime"};
const Persistent<std::int64_t> SavedNextOfferTicks{"Game.Trovara.StarterPack.NextOfferTime"};
const PeriodTimer Timer{"Game.Trovara.StarterPack.BeforeStart"};

DateTime Now() { return The<Clock>().UtcNow(); }
const StarterPackData* Data() { return Config<StarterPackConfig>().StarterPackData.Get(); }
bool IsAvailable() { return Data() && Data()->IsAvailable(); }
StarterPackState State() { return Game().Get<StarterPackStateRecord>().Value; }
DateTime EndTime() { return Game().Get<StarterPackEndDateTime>().Value; }
bool HasStarted() { return Ticks(EndTime()) != 0; }
// The start is not saved but counted back from the end, so a changed OfferDuration moves the start
// and leaves the end in place. Data must not be null here.
Period OfferPeriod() { return {EndTime() - Data()->OfferDuration, EndTime()}; }
TimeSpan TimeUntilEnd() { return Timer.TimeLeft(OfferPeriod(), Now()); }

void SetState(StarterPackState state) {
    SavedState.Set(state);
    Game().Replace(StarterPackStateRecord{state});
}

void SetNextOfferTime(DateTime time) {
    SavedNextOfferTicks.Set(Ticks(time));
    Game().Replace(StarterPackNextOfferTime{time});
}

// Starts the period, unless it has started before.
void MakeAvailable() {
    // An offer that comes back keeps its first end: with a duration of three days and a return
    // after two, one day is left.
    if (!HasStarted()) {
        const DateTime end = Now() + Data()->OfferDuration;
        SavedEndTicks.Set(Ticks(end));
        Game().Replace(StarterPackEndDateTime{end});
        SetNextOfferTime(Now());
    }
    SetState(TimeUntilEnd() > TimeSpan{} ? Available : Expired);
}

bool IsOfferedOnThisMap() {
    const GameModeData* mode = GetCurrentMode();
    // StarterPackTimeLeft also tests the state, so an expired or unavailable pack is not offered
    // on any map.
    return mode && mode->HasStarterPackOffer && StarterPackTimeLeft();
}

void ShowAndRemindLater() {
    // With a reminder frequency of 24 hours, a popup shown on Monday at 10:00 can come back with
    // the first map populated after Tuesday 10:00.
    SetNextOfferTime(Now() + Data()->OfferReminderFrequenncy);
    ShowStarterPackPopup();
}

// Dereferences Data and its Product without a test. It relies on the state being Available, which
// is set only after IsAvailable has found both.
OfferPresentation Presentation() {
    const std::string level = GetTrovaraMapDetails();
    return {.Product = Data()->Product.Get(),
            .HeaderImage = Data()->HeaderImage.Key,
            .PackName = Data()->Product->ItemName,
            .Description = "@" + Data()->Product->Description,
            .EntryPoint = level.empty() ? "starter_pack_screen" : level + "_starter_pack_screen",
            .TimeLeft = StarterPackTimeLeft,
            .PopupCountdown = DurationFormat::StarterPackPopup,
            .ButtonCountdown = DurationFormat::StarterPackButton,
            .ClosesWhenOver = true};
}

class InitializeStarterPackSystem : public Reactive {
public:
    InitializeStarterPackSystem() : Reactive(Added<CompassTutorialComplete>(), [](GameEntity) { StartOnce(); }) {}

    void Initialise(GameContext& game) {
        // The end time must be in its record before MakeAvailable runs, because HasStarted reads
        // it there.
        game.Replace(StarterPackEndDateTime{FromTicks(SavedEndTicks.GetAndStore())});
        game.Replace(StarterPackNextOfferTime{FromTicks(SavedNextOfferTicks.GetAndStore())});
        // IsAvailable needs CompassTutorialComplete, so before the tutorial is done this stores
        // Unavailable, the state from which StartOnce sets out.
        SetState(IsAvailable() ? SavedState.GetAndStore() : Unavailable);
        // A saved Available may be out of date: if the time ran out while the game was closed,
        // MakeAvailable turns it into Expired.
        if (State() == Available) MakeAvailable();
        adsChanges = The<AdService>().AdsDisabledChanged.Connect(FollowAds);
    }
    void TearDown() { adsChanges.Stop(); }

private:
    static void StartOnce() {
        if (State() != Unavailable || !IsAvailable() || HasStarted()) return;
        MakeAvailable();
        OpenWhenUndisturbed(StarterPackPopup, IsOfferedOnThisMap, ShowAndRemindLater);
    }

    static void FollowAds(bool areDisabled) {
        if (!Config<StarterPackConfig>().StarterPackEnabled) return;
        // Only a pack on offer is withdrawn; an Expired one stays Expired.
        if (areDisabled && State() == Available) SetState(Unavailable);
        if (!areDisabled && State() == Unavailable && IsAvailable()) MakeAvailable();
    }

    Connection adsChanges;
};

// An expired pack is on offer again once a clock that was ahead has been put right.
struct ExpireStarterPackSystem : Reactive {
    ExpireStarterPackSystem()
        : Reactive(Added<DeviceTimeSeconds>(), [](GameEntity) {
              // OfferPeriod below dereferences the config entry.
              if (!Data()) return;
              Timer.Observe(OfferPeriod(), Now());
              // StarterPackTimeLeft cannot be asked here, since it returns nothing in the Expired
              // state; the time is read directly instead.
              const bool goesOn = State() == Expired && HasStarted() && IsAvailable() && TimeUntilEnd() > TimeSpan{};
              if (goesOn) return SetState(Available);
              if (State() == Available && !StarterPackTimeLeft()) SetState(Expired);
          }) {}
};

struct RemindOfStarterPackSystem : Reactive {
    RemindOfStarterPackSystem()
        : Reactive(Added<MapPopulated>(), [](GameEntity) {
              if (!IsOfferedOnThisMap() || Now() <= Game().Get<StarterPackNextOfferTime>().Value) return;
              OpenWhenUndisturbed(StarterPackPopup, IsOfferedOnThisMap, ShowAndRemindLater);
          }) {}
};

class StarterPackButtonSystem : public Reactive {
public:
    StarterPackButtonSystem() : Reactive(Added<StarterPackStateRecord>(), [this](GameEntity) { Refresh(); }) {}

private:
    // The state record is also replaced by an equal value, so Available can arrive while the
    // button exists; the test of the field prevents a second one.
    void Refresh() {
        if (State() != Available) {
            // Emptying the field lets a later return to Available spawn a new button.
            DespawnOfferButton(std::exchange(button, {}));
        } else if (!button) {
            button = SpawnOfferButton(Presentation(), ShowStarterPackPopup, IsOfferedOnThisMap);
        }
    }

    GameEntity button;
};

}  // namespace

bool StarterPackData::IsUnlocked() const { return Game().Has<CompassTutorialComplete>(); }

bool StarterPackData::IsAvailable() const {
    return !AreAdsDisabled() && Config<StarterPackConfig>().StarterPackEnabled && Product && IsUnlocked();
}

// No state is set here. FollowAds makes the pack Unavailable when the ads go.
void StarterPackProductData::Grant() const {
    NoAdsService::RemoveAdsPermanently();
    GrantRewards(Rewards, "starter_pack");
    ShowSuccessPopup(*this);
}

const ProductData* StarterPackProduct() { return Data() ? Data()->Product.Get() : nullptr; }

std::optional<TimeSpan> StarterPackTimeLeft() {
    // Can be asked before Initialise has created the record, and then answers that nothing is on
    // offer.
    if (!Game().Has<StarterPackStateRecord>() || State() != Available) return std::nullopt;
    const TimeSpan left = TimeUntilEnd();
    return left > TimeSpan{} ? std::optional(left) : std::nullopt;
}

void ShowStarterPackPopup() {
    if (StarterPackTimeLeft()) ShowOfferPopup(StarterPackPopup, Presentation());
}

DebugPage StarterPackPage() {
    if (!Game().Has<StarterPackStateRecord>()) return {};
    // A time one day back passes the reminder's test, so the next populated map may open the
    // popup.
    return {"Starter Pack", {{"StarterPackSkipCooldown", [] { SetNextOfferTime(Now() - std::chrono::days(1)); }}}};
}

StarterPackFeature::StarterPackFeature() : Feature("StarterPackFeature") {
    Add<InitializeStarterPackSystem>();
    Add<ExpireStarterPackSystem>();
    Add<RemindOfStarterPackSystem>();
    Add<StarterPackButtonSystem>();
}
