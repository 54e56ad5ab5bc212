// The features of the game, floor by floor. Their systems are listed in game/trovara.cpp.
#include "editor/editor_app.h"
#include "game/boosters/feature/register.h"
#include "game/boosters/hidden_coins/register.h"
#include "game/boosters/marks/register.h"
#include "game/boosters/pickups/register.h"
#include "game/boosters/video_offers/register.h"
#include "game/cheats/register.h"
#include "game/economy/booster_offers/register.h"
#include "game/economy/chests/progress_chest.h"
#include "game/economy/coin_multiplier/register.h"
#include "game/economy/coins/register.h"
#include "game/economy/currencies/register.h"
#include "game/economy/flights/register.h"
#include "game/economy/inventory/register.h"
#include "game/economy/map_purchases/register.h"
#include "game/economy/no_ads/register.h"
#include "game/economy/offers/register.h"
#include "game/economy/products/register.h"
#include "game/economy/purchases/register.h"
#include "game/economy/rewards/register.h"
#include "game/economy/starting_inventory/default_inventory.h"
#include "game/economy/store/register.h"
#include "game/economy/wallet_coins/wallet_coins.h"
#include "game/economy/widgets/register.h"
#include "game/economy/world_cards/register.h"
#include "game/level/ad_boards/register.h"
#include "game/level/announcements/announcement_popups.h"
#include "game/level/booster_ui/register.h"
#include "game/level/flow/register.h"
#include "game/level/hud/register.h"
#include "game/level/performance/register.h"
#include "game/level/pickups/register.h"
#include "game/level/tutorial/register.h"
#include "game/level/wrong_taps/register.h"
#include "game/liveops/ad_breaks/register.h"
#include "game/liveops/calendar/calendar_page.h"
#include "game/liveops/collections/collections_views.h"
#include "game/liveops/daily_bonus/daily_bonus_popup.h"
#include "game/liveops/daily_collections/daily_collections.h"
#include "game/liveops/events/register.h"
#include "game/liveops/farm_pass/register.h"
#include "game/liveops/hunt_race/register.h"
#include "game/liveops/skelvar_fest/fest_feature.h"
#include "game/liveops/user_stuck/user_stuck.h"
#include "game/liveops/welcome_back/welcome_back.h"
#include "game/map/areas/register.h"
#include "game/map/camera/register.h"
#include "game/map/device_time/register.h"
#include "game/map/items/register.h"
#include "game/map/loading/register.h"
#include "game/map/music/register.h"
#include "game/map/scene/register.h"
#include "game/map/sessions/register.h"
#include "game/map/sponsored_scenery/register.h"
#include "game/map/taps/register.h"
#include "game/menu/challenges/challenges_tab.h"
#include "game/menu/home/register.h"
#include "game/menu/premium/register.h"
#include "game/menu/settings/register.h"
#include "game/menu/side_progressions/side_progressions.h"
#include "game/menu/store_tab/store_tab.h"
#include "game/menu/updates/register.h"
#include "game/menu/xpromo/xpromo.h"
#include "game/model/config/register.h"
#include "game/model/items/register.h"
#include "game/model/levels/register.h"
#include "game/model/modes/register.h"
#include "game/model/products/register.h"
#include "game/model/progression/register.h"
#include "game/model/worlds/register.h"
#include "game/modes/hunt_frenzy/register.h"
#include "game/modes/journey/register.h"
#include "game/modes/jumble/register.h"
#include "game/modes/profile/register.h"
#include "game/modes/pvp/register.h"
#include "game/modes/wanted/wanted.h"
#include "level_loop/register.h"
#include "program/lists.h"
#include "sampler/sampler.h"
#include "services/ads/loaders.h"
#include "services/analytics/tracking_pages.h"
#include "services/publisher/gate/register.h"
#include "services/publisher/player_services/register.h"
#include "services/social/register.h"

// Passes one registry through the Register function of each feature in turn, and the registry
// carries what they add to the lists of the caller. AllDebugPages, for example, points a registry
// at its list of pages alone before it calls this, so a Register function has to cope with a
// caller that wants just one kind of entry. Other lists can be gathered by further calls, so a
// Register function should do nothing that must happen only once. The calls run in the written
// order, and a feature without a call here is left out with no error.
void RegisterFeatures(Registry& registry) {
    // AllDebugPages inserts its own ten pages at the end after this function has returned, so they
    // cannot take the first place from a page that is added here.
    RegisterCheats(registry);  // first, because the debug panel opens on the first page

    // services
    RegisterPublisher(registry);
    // RegisterNoAds, RegisterAdBoards and RegisterAdBreaks further down are calls of their own in
    // other groups, so taking this one out does not take them out.
    RegisterAds(registry);
    RegisterTrackingPages(registry);
    RegisterPlayerServices(registry);
    RegisterSocial(registry);

    // below the floors
    RegisterLevelLoop(registry);
    // The call has no DEBUG_PANEL condition, although StartGame in loaders.cpp offers the Sampler
    // as a game only under that macro. The same condition here would remove its templates from
    // builds without the panel.
    RegisterSampler(registry);  // in every build, because its templates are content

    // model
    RegisterSharedConfigs(registry);
    // Easily confused with RegisterItems in the map group. The two belong to different floors, and
    // neither call stands in for the other.
    RegisterItemData(registry);
    RegisterLevelRules(registry);
    RegisterModeData(registry);
    // This is the model's side of products. RegisterProductGrants in the economy group is a
    // separate call, so a change to products may concern both.
    RegisterProducts(registry);
    RegisterProgression(registry);
    RegisterWorlds(registry);

    // map
    RegisterAreas(registry);
    RegisterCamera(registry);
    RegisterDeviceTime(registry);
    RegisterItems(registry);
    RegisterMapLoading(registry);
    RegisterMusic(registry);
    RegisterScene(registry);
    RegisterSessions(registry);
    RegisterSponsoredScenery(registry);
    RegisterTaps(registry);

    // economy
    RegisterFlights(registry);
    RegisterCoins(registry);
    // Coins are spread over several calls: RegisterCoins, this one and RegisterCoinMultiplier
    // here, and RegisterHiddenCoins among the boosters.
    RegisterWalletCoins(registry);
    RegisterCoinMultiplier(registry);
    RegisterCurrencies(registry);
    RegisterInventory(registry);
    RegisterDefaultInventory(registry);
    RegisterMapPurchases(registry);
    RegisterNoAds(registry);
    RegisterOffers(registry);
    RegisterProductGrants(registry);
    RegisterProgressChest(registry);
    RegisterPurchases(registry);
    RegisterRewards(registry);
    // Stands with the economy because its header lies under game/economy. The groups follow the
    // folders and not the words in the names, which is also why RegisterBoosterUi stands in the
    // level group.
    RegisterBoosterOffers(registry);
    RegisterStore(registry);
    RegisterWidgets(registry);
    RegisterWorldCards(registry);

    // boosters
    RegisterBoosters(registry);
    RegisterBoosterMarks(registry);
    RegisterHiddenCoins(registry);
    // The boosters' side of pickups. RegisterPickupViews in the level group is registered
    // separately.
    RegisterPickups(registry);
    RegisterVideoOffers(registry);

    // level
    RegisterBoosterUi(registry);
    RegisterAdBoards(registry);
    RegisterFlow(registry);
    RegisterAnnouncements(registry);
    RegisterHud(registry);
    RegisterPerformance(registry);
    RegisterPickupViews(registry);
    RegisterTutorial(registry);
    RegisterWrongTapMarks(registry);

    // menu
    RegisterChallengesTab(registry);
    RegisterHome(registry);
    RegisterSideProgressions(registry);
    RegisterPremiumMaps(registry);
    RegisterSettings(registry);
    // RegisterStore belongs to the economy and this tab to the menu, so the store needs both calls
    // to be complete.
    RegisterStoreTab(registry);
    RegisterUpdates(registry);
    RegisterXpromo(registry);

    // modes
    RegisterProfile(registry);
    RegisterJumble(registry);
    RegisterPvp(registry);
    RegisterHuntFrenzy(registry);
    RegisterWanted(registry);
    RegisterJourney(registry);

    // liveops
    RegisterAdBreaks(registry);
    RegisterFarmPass(registry);
    RegisterCalendar(registry);
    RegisterCollections(registry);
    RegisterDailyBonus(registry);
    RegisterDailyCollections(registry);
    RegisterDailySpin(registry);
    RegisterSkelvarFest(registry);
    RegisterHuntRace(registry);
    RegisterUserStuck(registry);
    RegisterWelcomeBack(registry);
    RegisterEvents(registry);

    // beside the game
    RegisterLevelEditor(registry);
}
