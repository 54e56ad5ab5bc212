/*
 * Puts the whole game together as an ordered list of systems and features. AddSystems seeds the
 * random numbers, then adds camera and input, then TrovaraFeature with nearly all the rules, and
 * after it the level provider, lighting and music. Within TrovaraFeature the order of the Add
 * calls carries the data: saves are converted, a map is loaded and populated, a find is collected,
 * and its effects on areas, map and totals follow. A new feature therefore has to be placed after
 * whatever it reads and before whatever reads it.
 */
#include "game/trovara.h"

#include "app/systems/app_systems.h"
#include "base/math/random.h"
#include "game/boosters/feature/boosters_feature.h"
#include "game/boosters/hidden_coins/hidden_coins.h"
#include "game/boosters/pickups/pickups_feature.h"
#include "game/boosters/rewarded_video/rv_booster_button_service.h"
#include "game/boosters/video_offers/rv_offers.h"
#include "game/economy/all_maps_access/all_maps_access.h"
#include "game/economy/automatic_popups/automatic_popups.h"
#include "game/economy/booster_offers/booster_offer.h"
#include "game/economy/chests/progress_chest.h"
#include "game/economy/coin_multiplier/coin_multiplier.h"
#include "game/economy/coins/currencies_feature.h"
#include "game/economy/map_purchases/map_purchases.h"
#include "game/economy/no_ads/no_ads_features.h"
#include "game/economy/offers/helper_currency_offers.h"
#include "game/economy/offers/special_offers.h"
#include "game/economy/offers/starter_pack.h"
#include "game/economy/offers/time_limited_offers.h"
#include "game/economy/purchases/iap_history.h"
#include "game/economy/rewards/rewards.h"
#include "game/economy/starting_inventory/default_inventory.h"
#include "game/economy/store/store_service.h"
#include "game/economy/wallet_coins/wallet_coins.h"
#include "game/level/ad_boards/ambro_ads.h"
#include "game/level/flow/celebration.h"
#include "game/level/flow/initial_main_menu_view.h"
#include "game/level/flow/map_result_popup.h"
#include "game/level/flow/new_area_system.h"
#include "game/level/hud/flying_elements.h"
#include "game/level/hud/game_ui_feature.h"
#include "game/level/performance/performance_monitoring.h"
#include "game/level/tracking/level_tracking.h"
#include "game/level/tutorial/tutorial_feature.h"
#include "game/level/wrong_taps/wrong_tap_view.h"
#include "game/liveops/ad_breaks/ad_break_service.h"
#include "game/liveops/calendar/calendar.h"
#include "game/liveops/collections/collections.h"
#include "game/liveops/daily_bonus/daily_bonus.h"
#include "game/liveops/daily_collections/daily_collections.h"
#include "game/liveops/events/events_feature.h"
#include "game/liveops/farm_pass/farm_pass_feature.h"
#include "game/liveops/hunt_race/hunt_race_feature.h"
#include "game/liveops/skelvar_fest/fest_feature.h"
#include "game/liveops/user_stuck/user_stuck.h"
#include "game/liveops/welcome_back/welcome_back.h"
#include "game/map/areas/area_completion.h"
#include "game/map/areas/area_unlocking.h"
#include "game/map/areas/static_areas.h"
#include "game/map/camera/camera_feature.h"
#include "game/map/device_time/day_rule.h"
#include "game/map/device_time/device_time.h"
#include "game/map/loading/custom_level_provider.h"
#include "game/map/loading/map_systems.h"
#include "game/map/music/music_features.h"
#include "game/map/progress/completion.h"
#include "game/map/progress/lifetime_counters.h"
#include "game/map/progress/one_time_actions.h"
#include "game/map/progress/play_statistics.h"
#include "game/map/progress/run_counters.h"
#include "game/map/progress/saved_progress.h"
#include "game/map/scene/lighting.h"
#include "game/map/sessions/game_sessions.h"
#include "game/map/taps/collect_system.h"
#include "game/map/taps/find_sound.h"
#include "game/map/taps/input_system.h"
#include "game/map/taps/wrong_taps.h"
#include "game/map/timer/level_timer.h"
#include "game/menu/challenges/challenges_tab.h"
#include "game/menu/home/main_menu_feature.h"
#include "game/menu/premium/premium_features.h"
#include "game/menu/side_progressions/side_progressions.h"
#include "game/menu/store_tab/store_tab.h"
#include "game/menu/updates/update_popup.h"
#include "game/model/worlds/save_conversion.h"
#include "game/modes/hunt_frenzy/hunt_frenzy_feature.h"
#include "game/modes/journey/journey_feature.h"
#include "game/modes/jumble/jumble_feature.h"
#include "game/modes/profile/player_profile.h"
#include "game/modes/pvp/pvp_feature.h"
#include "game/modes/wanted/wanted.h"
#include "ui/queue/popup_queue.h"
#include "ui/views/asset_replacement.h"

namespace {

// Seeds the game's random numbers anew each time the game starts.
struct InitializeGameSystem {
    // The app's generator supplies the seed, so the game then draws from a sequence of its own.
    // AddSystems puts this system first, before others can draw from it.
    void Initialise(RandomServices& random) { random.Game = RandomService(random.App.Int()); }
};

// The total of clicks goes through the same steps as MapTotalDuration and MapTotalHints, starting,
// saving and resetting, but has no update system between the first two.
class MapTotalClicksUserDataFeature : public Feature {
public:
    MapTotalClicksUserDataFeature() {
        Add<InitMapTotalSystem<MapTotalClicks>>();
        Add<SaveMapTotalSystem<MapTotalClicks>>();
        Add<ResetMapTotalSystem<MapTotalClicks>>();
    }
};

// The order is part of the design: what a find changes is counted, saved and shown in its frame.
class TrovaraFeature : public Feature {
public:
    TrovaraFeature() : Feature("TrovaraFeature") {
        Add<GameSessionFeature>();
        Add<SaveConverterSystem>();  // before anybody reads what was saved
        Add<PlayerProfileFeature>();
        Add<ProgressionFeature>();
        Add<DeviceTimeSystem>();
        Add<DayRuleSystem>();
        Add<IapHistoryFeature>();
        Add<ShopFeature>();
        Add<ShowUpsellPopupSystem>();
        Add<DailySpinFeature>();
        // Loading stands well ahead of MapRespawnSystem, MapPopulateSystem and MapPopulatedSystem,
        // which need a map to work on.
        Add<LoadMapSystem>();
        Add<SetupLevelTrackingSystem>();
        Add<DeactivateAnimationsInAreasSystem>();
        Add<InventoryFeature>();
        Add<SwitchGameUiSystem>();
        Add<WrongTapSystem>();
        Add<WrongTapViewSpawner>();
        Add<UpdateCurrentSessionDurationSystem>();
        Add<ResetCurrentSessionDurationSystem>();
        Add<WelcomeBackFeature>();
        Add<AreaCollectedItemsUserDataSystem>();
        Add<SaveMapVariationUserDataSystem>();  // the loader chooses it
        Add<MapEarlyUnlockNextWorldSystem>();
        Add<MapStartedUserDataSystem>();
        Add<TutorialFeature>();
        Add<InitializeFlyingElementsSystem>();
        // These three keep their order: respawning, populating, then what follows once the map is
        // populated. The start of the level is tracked after them, so it finds the map filled, and
        // CollectSystem comes later still.
        Add<MapRespawnSystem>();
        Add<MapPopulateSystem>();
        Add<MapPopulatedSystem>();
        Add<TrackLevelStartSystem>();
        // A find starts here. The systems for areas, their tracking, the sound and then the
        // completion of the map stand below in the order in which one result leads to the next.
        // One that is moved above this line would run before the find and could answer it a frame
        // late at the earliest.
        Add<CollectSystem>();
        Add<AreaUnlockCollectedItemsSystem>();
        Add<AreaCompleteSystem>();
        Add<AnnounceNewAreaSystem>();
        Add<TrackUnlockedAreaSystem>();
        Add<TrackCollectSystem>();
        Add<RvOfferButtonFeature>();
        Add<PlaySoundOnCollectedElementSystem>();
        Add<UserStuckFeature>();
        Add<MapCompleteSystem>();  // also keeps the completed count
        // Reward, challenge coins, celebration and the tracking of the level's end all follow
        // MapCompleteSystem, so they can answer a completed map in the frame in which it was
        // completed.
        Add<ClaimMapRewardSystem>();
        Add<ChallengeCoinsSystem>();
        Add<CelebrateMapSystem>();
        Add<TrackLevelEndSystem>();
        Add<AdBreakFeature>();
        Add<TimeSinceLastCollectedItemSystem>();
        Add<TimeSinceLastUnlockedAreaSystem>();
        // The update comes before the reset, so in a frame that has both, the reset has the last
        // word and the time of that frame is not added on top of it.
        Add<UpdateTimeSinceLastCollectedItemSystem>();
        Add<ResetTimeSinceLastCollectedItemSystem>();
        Add<UpdateTimeSinceLastUnlockedAreaSystem>();
        // The timer's feature is added here, but UpdateLevelTimerSystem stands apart, near the end
        // of the list. A find in the last moment of a level is thus handled before the time runs
        // out.
        Add<LevelTimerFeature>();
        // Each total of a map is started, updated, saved and reset in this order. Saving after the
        // update takes in the current frame, and resetting after the save keeps the total from
        // being cleared before it is written. With the last two swapped, a total of 90 would be
        // cleared first and then saved as cleared.
        Add<InitMapTotalSystem<MapTotalDuration>>();
        Add<UpdateMapTotalDurationSystem>();
        Add<SaveMapTotalSystem<MapTotalDuration>>();
        Add<ResetMapTotalSystem<MapTotalDuration>>();
        Add<TotalCollectedItemsInAllMapsUserDataSystem>();
        Add<WorldAdditionalModesAccessibleUserDataSystem>();
        // The hints follow the same order as the duration, for the same reasons.
        Add<InitMapTotalSystem<MapTotalHints>>();
        Add<UpdateMapTotalHintsSystem>();
        Add<SaveMapTotalSystem<MapTotalHints>>();
        Add<ResetMapTotalSystem<MapTotalHints>>();
        Add<MapTotalClicksUserDataFeature>();
        Add<BoostersFeature>();
        Add<ProgressChestFeature>();
        Add<TotalClicksCounterSystem>();
        Add<ChallengesSeenUserDataSystem>();
        Add<TimeLimitedEventsFeature>();
        Add<DailyEventsFeature>();
        Add<ConsumablesCollectableFeature>();
        Add<PremiumMapsFeature>();
        Add<NightModeFeature>();
        Add<HuntFrenzyFeature>();
        Add<CollectionsFeature>();
        Add<DailyBonusFeature>();
        Add<BlackAndWhiteFeature>();
        // Wanted counts finds towards its next poster, so it belongs below CollectSystem.
        Add<WantedFeature>();
        Add<JumbleFeature>();
        Add<PvpFeature>();
        Add<DailyCollectionsFeature>();
        Add<HuntRaceLeaderboardFeature>();
        Add<InitializeStoreTabSystem>();
        Add<InitializeChallengesSystem>();
        Add<MainMenuFeature>();
        Add<StarterPackFeature>();
        Add<SpecialOffersFeature>();
        Add<TimeLimitedOfferFeature>();
        Add<CurrencyFeature>();  // renames the oldest saves' coins, which the next feature takes over
        Add<CurrenciesFeature>();
        Add<InitializeShopConfigSystem>();
        Add<PerformanceMonitoringFeature>();
        Add<HelperCurrencyOffersFeature>();
        Add<InitializeGameUiSystem>();
        Add<SavePersistentActionUserDataSystem>();
        Add<NoAdsPopupFeature>();
        Add<RvBoosterButtonFeature>();
        Add<AllMapsAccessFeature>();
        Add<RemoveAdsForXDaysFeature>();
        Add<InteractiveCoinMultiplierFeature>();
        Add<InitializeTrackingUserDataSystem>();
        Add<InitializeTrackingCustomAdImpressionSystem>();
        Add<ShareMaxLevelSystem>();
        Add<AmbroAdsFeature>();
        Add<PopupQueueFeature>();
        Add<EndOfContentFeature>();
        Add<JourneyModeFeature>();
        Add<UpdateLevelTimerSystem>();  // a find comes before the clock
        Add<SkelvarFestFeature>();
        Add<HiddenCoinsFeature>();
        Add<ShowForceUpdatePopupSystem>();
        Add<TrovaraBattlePassFeature>();
        Add<AutomaticPopupsFeature>();  // after all that makes a popup due
        Add<AssetReplacementSystem>();
    }
};

// Stands in place of the level loop: the map's own systems start and end the maps.
class TrovaraLevelFeature : public Feature {
public:
    TrovaraLevelFeature() : Feature("TrovaraLevelFeature") {}
    void Initialise() {
        // There may be no provider to set, and then nothing is initialised here.
        if (ILevelProvider* active = SetLevelProviderFromActiveGame()) active->Initialize();
    }
    // The provider holds the textures of a map, so it has to be told when the game's systems end.
    void TearDown() { provider.TearDown(); }

private:
    // The provider is declared before the member that offers it, since members are built in order
    // and destroyed in reverse. It exists before it can be looked up, and the offer ends before
    // the provider does.
    CustomLevelProvider provider;
    Provide<CustomLevelProvider> here{provider};
};

}  // namespace

// The object belongs to TrovaraLevelFeature, so it can be asked for only after AddSystems has
// added that feature and while the feature lives.
ILevelProvider& Trovara::LevelProvider() { return The<CustomLevelProvider>(); }

void Trovara::AddSystems(ViewBarrier& systems, AfterEventsBarrier&) {
    systems.Add<InitializeGameSystem>();
    systems.Add<CameraFeature>();
    // Input is read before TrovaraFeature runs, so a tap can reach CollectSystem and everything
    // behind it in the same frame.
    systems.Add<InputSystem>();
    systems.Add<TrovaraFeature>();
    systems.Add<TrovaraLevelFeature>();  // it may load a map at once
    systems.Add<OpenTapToPlaySystem>();  // over what tells of the loading
    systems.Add<ApplyLightingConfigSystem>();
    systems.Add<MusicFeatures>();
}
