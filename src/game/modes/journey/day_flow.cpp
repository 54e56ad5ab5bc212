/*
 * Leads a journey day from the choice of the map to the step after its result. Loading stores the
 * day in JourneyModeBeingPlayed and JourneyTracking and requests the map. Once that is loaded,
 * popups are shown one after another behind closed curtains, and the clock starts when the
 * curtains have opened. Completion marks the day as finished, saves and pays it and shows the
 * result; closing that leads to the next day, to the offer of a new restaurant or home.
 */
#include "game/modes/journey/day_flow.h"

#include "app/config/config.h"
#include "app/data/persistent.h"
#include "base/core/log.h"
#include "game/economy/coins/coins_service.h"
#include "game/economy/currencies/currencies_service.h"
#include "game/level/hud/flying_elements.h"
#include "game/level/navigation/going_home.h"
#include "game/level/tracking/level_events.h"
#include "game/map/device_time/device_time.h"
#include "game/map/level_timer_records.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/map/tracking/level_tracking_info.h"
#include "game/map/tracking/mode_tracking_records.h"
#include "game/model/worlds/world_data.h"
#include "game/modes/journey/day_views.h"
#include "game/modes/journey/journey_config.h"
#include "game/modes/journey/journey_service.h"
#include "services/ads/ad_service.h"
#include "ui/modals/modal_service.h"
#include "ui/views/create_view.h"

using namespace JourneyModeKeyedAssetsCatalog;

void JourneyModeTrackingExtension::TrackJourneyKitchenUnlock(const std::string& kitchenName, int kitchenIndex) {
    The<Tracking>().TrackEvent(fmt::format("Tracking KitchenUnlockEvent: {}, {}", kitchenName, kitchenIndex),
                               "kitchen_unlock", {{"name", kitchenName}, {"id", kitchenIndex}}, 0);
}

// The readable text names only the item and its two levels; the cost and the highest level are
// found in the parameters alone.
void JourneyModeTrackingExtension::TrackJourneyItemUpgrade(const std::string& name, int previousLevel, int currentLevel,
                                                           int cost, int maxLevel) {
    The<Tracking>().TrackEvent(fmt::format("Tracking ItemUpgradeEvent: {}, {}, {}", name, previousLevel, currentLevel),
                               "journey_update",
                               {{"name", name},
                                {"previous_level", previousLevel},
                                {"current_level", currentLevel},
                                {"max_level", maxLevel},
                                {"cost", cost}},
                               0);
}

namespace JourneyModeService {

namespace {

const Logger logger{"Journey"};
const Persistent<bool> AnnouncementPopupShown{"Game.Trovara.AnnouncementPopupShown"};
const Persistent<bool> WelcomePopupShown{"Game.Trovara.WelcomePopupShown"};
constexpr const char* AdLocation = "journey_mode";

// The map starts the clock when it is populated. The mode keeps it paused until the curtains are open.
void LoadJourneyMap(JourneyPosition day, bool isReplay) {
    // Ignores requests while a level is loading, so the records of the day under way aren't
    // overwritten. The day is passed by value because RestartCurrentMap takes it from the very
    // record that is replaced below.
    if (Game().Has<LevelLoading>()) return;
    const MapJourneyData& restaurant = Config<JourneyModeConfig>().AllJourneyMapViews.at(day.MapIndex).MapData;
    const JourneyModeLevelConfig& config = *GetStepConfig(day.MapIndex, day.StepIndex);
    // The records are written before the map is requested, so they already describe the new day
    // when the map loads.
    Game().Replace(JourneyModeBeingPlayed{.MapData = &restaurant, .Day = day, .IsBeingPlayedFromNode = isReplay});

    JourneyTracking tracking{.MapIndex = day.MapIndex,
                             .MapStepIndex = day.StepIndex,
                             .MapStepTotalIndex = TotalIndexOf(day),
                             .Duration = config.Duration,
                             .Goal = config.ItemCollectionGoal,
                             .TracksExit = true};
    // Stars are filled in only in the upgradable version; otherwise the field keeps its default.
    if (IsJourneyUpgradableVersionEnabled()) tracking.Stars = GetStarDataForLevel(day.MapIndex, day.StepIndex);
    Game().Replace(tracking);

    // The first day of a restaurant, with step index 0, is what counts as its unlocking.
    if (day.StepIndex == 0) {
        JourneyModeTrackingExtension::TrackJourneyKitchenUnlock(restaurant.Map->MapNameOverride, day.MapIndex);
    }
    RequestMap(*restaurant.Map, "journey_menu", "progression");
}

GameEntity SetupDoorsForMapBounds() {
    return CreateView(Config<JourneyModeConfig>().DoorTemplate.Key, OnCanvas{CanvasType::Game});
}

// Tolerates an empty entity. OnJourneyMapLoaded calls it after the opening and again when the
// map's scope ends, so curtains also go if the map is left early.
void CleanupMapBoundsDoors(GameEntity curtains) {
    if (curtains) curtains.Set<Destroyed>(true);
}

GameEntity ShowGoalPopup() { return CreateGamePopup(JourneyModeGoalPopupRef); }
GameEntity ShowFoodUnlockedPopup() { return CreateGamePopup(JourneyModeNewFoodUnlockedPopupRef); }

// Hands over a pointer to the customer's data, which must therefore outlive the popup.
GameEntity ShowCustomerUnlockedPopup(const JourneyCustomerData& customerData) {
    return CreateGamePopup(JourneyModeNewCustomerUnlockedPopupRef,
                           JourneyNewCustomerUnlockedPopup{&customerData, CurrentDay().MapIndex});
}

}  // namespace

// Clears the played day first, so none is left behind when the way leads home. That happens if
// there is no further step, no further map or the map hasn't been purchased.
void LoadNextJourneyMap() {
    OnExitJourneyMap();
    if (!HasNextMapStep() || !HasNextMap() || !HasPurchasedMap()) return GoBackHomeToJourneyMode();
    LoadJourneyMap(NextDay(), false);
}

// Any allowed day other than the next one counts as a replay: if the next is step 3 of map 1,
// choosing step 1 there is a replay. A day that can't be played is ignored.
void PlayFromNode(JourneyPosition day) {
    if (CanPlayFromNode(day)) LoadJourneyMap(day, day != NextDay());
}

// Keeps the replay flag, so restarting a replayed day doesn't turn it into regular progress.
void RestartCurrentMap() {
    if (const auto* played = Game().Find<JourneyModeBeingPlayed>()) {
        return LoadJourneyMap(played->Day, played->IsBeingPlayedFromNode);
    }
    logger.Error("There is no journey mode map being played at the moment! See: JourneyModeBeingPlayedComponent");
}

// Each popup is awaited before the next one opens, so their order here is the order the player
// sees.
Task<> OnJourneyMapLoaded(Scope& map) {
    const GameEntity curtains = SetupDoorsForMapBounds();
    // Registered before the first wait, so curtains and item flights are cleared up even if the
    // map ends while a popup is open.
    map.Defer([curtains] {
        CleanupMapBoundsDoors(curtains);
        EndItemFlights();
    });

    ModalService& modals = The<ModalService>();
    if (!IsWelcomePopupShown()) co_await modals.AwaitUntilCloses(map, ShowWelcomePopup());
    co_await modals.AwaitUntilCloses(map, ShowGoalPopup());
    const JourneyModeLevelConfig* day = GetCurrentStepConfig();
    // At most one unlock is announced per day: a new customer takes precedence over a new food
    // item.
    if (const JourneyCustomerData* customer = GetCurrentCustomerUnlockData()) {
        co_await modals.AwaitUntilCloses(map, ShowCustomerUnlockedPopup(*customer));
    } else if (day && day->NewItemUnlock) {
        co_await modals.AwaitUntilCloses(map, ShowFoodUnlockedPopup());
    }

    // Initialize starts the opening and returns how long to wait for it. The wait runs in real
    // time, so it doesn't depend on the pace of the game's clock.
    if (auto* door = ViewOf<JourneyModeMapBoundsDoor>(curtains)) co_await Seconds(door->Initialize(), Time::Real);
    CleanupMapBoundsDoors(curtains);
    // Comes last, so the popups and curtains cost the player none of the day's time.
    Game().Set<LevelTimerPaused>(false);
}

void OnJourneyMapCompleted() {
    auto* played = Game().Find<JourneyModeBeingPlayed>();
    // Only the first call for a day gets through, so it can't be saved or paid twice.
    if (!played || played->IsFinished) return;
    played->IsFinished = true;
    // A copy, so the steps below don't depend on the record staying in place.
    const JourneyModeBeingPlayed finished = *played;

    Game().Set<LevelTimerStopped>(true);
    // The exchange clears HasStarted while reading it, so the end of a level is reported once, and
    // only if its start was.
    if (auto* level = Game().Find<LevelTrackingInfo>(); level && std::exchange(level->HasStarted, false)) {
        TrackTrovaraLevelEnd("complete");
    }

    // The coins are saved together with the day, so a game that is killed keeps both or neither.
    const int coins = SaveFinishedDay(finished);
    if (coins > 0) {
        The<CurrenciesService>().CollectCurrencySilently(coins, MainCurrency(),
                                                         CoinTransaction("journey_map_complete_popup"));
    }
    // Looked up only after the day has been saved.
    const int stars = GetStarDataForLevel(finished.Day.MapIndex, finished.Day.StepIndex);
    CreateGamePopup(JourneyModeMapCompletePopupRef, JourneyDayResult{finished.Day, stars, coins});
}

// A saved position of map 2, step 0 means that a new restaurant has been reached, and if it isn't
// purchased the player gets the offer instead of a map. Map 2, step 1 goes on loading, and so does
// map 0, the first restaurant, which is never offered here.
void OnMapCompletePopupClosed() {
    const JourneyModeUserData saved = GetUserData().value_or(JourneyModeUserData{});
    const bool isAtNewRestaurant = saved.CurrentMapIndex != 0 && saved.CurrentStepIndex == 0 && HasNextMap();
    if (isAtNewRestaurant && !saved.HasPurchasedCurrentMap) return ShowNewRestaurantPopup();
    LoadNextJourneyMap();
}

// Turns off exit tracking for this day once the timeout popup has been closed; the next load turns
// it on again.
void OnTimeoutPopupClosed() {
    if (auto* tracking = Game().Find<JourneyTracking>()) tracking->TracksExit = false;
}

void GoBackHomeToJourneyMode() { Game().Create(HomeRequest{UiTab::Journey}); }

// May also be called when no day is being played.
void OnExitJourneyMap() { Game().RemoveIfPresent<JourneyModeBeingPlayed>(); }

bool IsWelcomePopupShown() { return WelcomePopupShown.Get(); }
bool IsAnnouncementPopupShown() { return AnnouncementPopupShown.Get(); }

// The flag is saved before the popup opens, so it counts as shown even if the game ends while it
// is open. The popup is returned so that the caller can wait for it to close.
GameEntity ShowWelcomePopup() {
    WelcomePopupShown.Set(true);
    return CreateGamePopup(JourneyWelcomePopupRef);
}

void ShowAnnouncementPopup() {
    AnnouncementPopupShown.Set(true);
    CreateGamePopup(JourneyAnnouncementPopupRef);
}

void ShowNewRestaurantPopup() { CreateGamePopup(JourneyNewRestaurantUnlockedPopupRef); }

// Gives false without an ad if no map is loaded or the last interstitial is too recent. With 120
// ad-free seconds, one shown 90 seconds ago blocks the next, while one shown exactly 120 seconds
// ago doesn't.
Task<bool> ShowInterIfRequirementMet(Scope& scope) {
    AdService& ads = The<AdService>();
    const std::chrono::seconds adFree(Config<JourneyModeConfig>().AdFreeSecondsForJourneyMode);
    const MapData* map = CurrentMap();
    if (!map || DeviceTimeUtc() - ads.LastInterstitialTime() < adFree) co_return false;
    // The ad's details name the current map but the position of the following day.
    const JourneyPosition day = FollowingDay();
    const std::string details = fmt::format("{},{},{}", map->MapNameOverride, day.MapIndex, day.StepIndex);
    co_return co_await ads.ShowInterstitial(scope, GetAdCallParameters(AdLocation, AdLocation, details));
}

}  // namespace JourneyModeService
