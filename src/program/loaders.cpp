// All loaders of the start-up. Who waits for whom decides when each starts; their order here breaks ties.
#include "app/config/loaders.h"
#include "app/assets/asset_files.h"
#include "app/config/config_catalog.h"
#include "app/data/loaders.h"
#include "app/device/loaders.h"
#include "app/downloads/cdn_service.h"
#include "app/startup/loaders.h"
#include "app/systems/app_systems.h"
#include "app/systems/game_switcher_service.h"
#include "app/systems/safe_area.h"
#include "base/core/log.h"
#include "engine/frame/folders.h"
#include "engine/scene/templates.h"
#include "game/economy/no_ads/no_ads_features.h"
#include "game/map/loading/essential_content.h"
#include "game/map/sponsored_scenery/sponsored_scenery.h"
#include "game/model/worlds/design_files.h"
#include "game/trovara.h"
#include "program/lists.h"
#include "sampler/sampler.h"
#include "services/ads/ad_service.h"
#include "services/ads/loaders.h"
#include "services/analytics/loaders.h"
#include "services/attribution/attribution_service.h"
#include "services/lifetime_value/lifetime_value.h"
#include "services/platform/platform_services.h"
#include "services/publisher/gate/register.h"
#include "services/purchases/fendral_iap_service.h"
#include "ui/downloads/prewarm.h"
#include "ui/rating/app_rating.h"
#include "ui/screens/settings_sections.h"
#include "ui/sound/sounds.h"
#include "ui/system_popups/reachability_popup_view.h"
#include "ui/system_popups/save_warning.h"
#include "ui/texts/localization.h"
#include "ui/timers/timers.h"
#include "ui/views/views.h"

// Describes the start-up as a table of loaders, in which each row names the loaders that it waits
// for and the function that does its work. The functions defined here are those that tie several
// modules together: they read the content, create the systems and the services behind the screens,
// and at last hand the games to the switcher. They share state through the objects that they make
// with Loading and that other code fetches with The. A function may therefore use only what the
// rows before it in the chain of dependencies have made.
static Logger logger{"Content"};

namespace {

// For a loader that others wait for, although what it stands for exists from the first frame on.
void LoadNothing(Loading&) {}

// Reads all content in one go: first the classes are made known, then the files are read, then the
// results are checked. Ordinary mistakes are collected and logged and the start goes on, while
// missing essential content ends in Fail.
void LoadConfigs(Loading& loading) {
    // Make hands back a reference to the new object, which is filled below. Both catalogs are
    // empty until the AddAll functions have run.
    AssetFiles& assets = loading.Make<AssetFiles>();
    ConfigCatalog& configs = loading.Make<ConfigCatalog>();
    // The classes have to be known before ReadContent runs, because it reads the files into these
    // two catalogs.
    AddAllAssets(assets);
    AddAllConfigs(configs);
    // One collection is passed through all the reading steps, so a single log entry shows every
    // mistake that they found instead of only the first.
    Problems problems;
    // Templates is not made here and has to exist before this loader starts. The component classes
    // go in before ReadThings, which reads the things that are made of them.
    AddAllThings(The<Templates>());
    ReadThings(The<const Folders>(), problems);
    ReadContent(The<const Folders>(), assets, configs, problems);
    // Works on the assets that ReadContent has just filled, so it cannot move above that line. It
    // runs before the report, so what it adds to the problems is logged too.
    DesignFiles(assets, The<const Folders>().LevelDesigns(), problems).ReplaceUnplayableVariants();
    // Only logs. A mistake in one file does not stop the start unless the check below also finds
    // essential content missing.
    if (problems.Any()) logger.Error("content has mistakes:\n{}", problems.Text());
    // Uses a separate collection, so the message of Fail names just what prevents the start. The
    // full list has already been logged by then, which helps to find the cause.
    if (Problems fatal; !CheckEssentialContent(fatal)) Fail("the game cannot start:\n{}", fatal.Text());
    // Made in this loader, so rows that wait for configs_keyedassets can count on it.
    loading.Make<CdnService>();
}

// The row of this loader waits for init_fendral alone, so the configurations may not have been
// read yet. Whatever is created here must not need them. Work that does belongs to
// init_app_systems, which waits for both this loader and configs_keyedassets.
void CreateAppSystems(Loading& loading) {
    CreateViews(loading);
    // The systems are added as soon as the object exists, so the list is filled before
    // init_app_systems starts.
    AddAllSystems(loading.Make<AppSystems>());
    loading.Make<TimerService>();
}

// The services that the game's screens call. What carries out their requests, such as the ad network, is loaded later,
// and the game also runs without it.
void CreateUiServices(Loading& loading) {
    // CreateAds waits for ui_async, so this service is there before the loader that brings the
    // ads.
    loading.Make<AdService>();
    // Made here so that screens can call it early. The rows create_iap_service and, after it,
    // init_iap_service_async come later, since the first of them waits for ui_async.
    loading.Make<FendralIapService>();
    // The service already exists when the row app_rating starts, which is why that row uses
    // LoadNothing.
    loading.Make<AppRatingService>();
    loading.Make<SettingsSections>();
    // Keep this below the line that makes SettingsSections. The call takes no arguments, so its
    // signature does not show that it depends on the order.
    AddPublisherSettingsSection();
    InitSaveWarning(loading);
}

// Runs after disable_splash_screen, which itself waits for the configurations and the user data
// through other rows. The games can therefore rely on both when they are constructed.
void StartGame(Loading& loading) {
    std::vector<std::unique_ptr<IGame>> games;
    games.push_back(std::make_unique<Trovara>());
#ifdef DEBUG_PANEL
    // Without DEBUG_PANEL the list holds Trovara alone, so the switcher has nothing to switch to.
    games.push_back(std::make_unique<Sampler>());
#endif
    // The switcher takes over the games, and the local list must not be used after the move. The
    // name passed here stays the same whether or not the Sampler was added.
    loading.Make<GameSwitcherService>(std::move(games), "Trovara");
}

}  // namespace

// A row can be tied to others from both sides: After lists what it waits for, and Before makes
// another loader wait without a change to that loader's row. For example, disable_splash_screen
// names three ids in After, and six more rows name it in Before, so it waits directly for nine
// loaders. The ids are plain strings that have to match exactly. After a change to ids,
// dependencies or the order of rows, compare the result with the lists in lists_play_test.cpp.
std::vector<Loader> AllLoaders() {
    // A row may leave out fields, but those it sets must keep the order Id, Name, After, Before,
    // IsEssential, Load, because C++ requires designated initializers to follow the declaration.
    return {
        {.Id = "disable_splash_screen",
         .Name = "DisableSplashScreenLoader",
         .After = {"ltv_service", "create_iap_service", "ShowAppOpenAds"},
         .Before = {"check_notifications_permissions_ui"},
         .Load = DisableSplashScreen},
        {.Id = "remote_config_async",
         .Name = "RemoteConfigLoader",
         .After = {"init_fendral", "configs_keyedassets"},
         .Load = LoadRemoteValues},
        {.Id = "init_fendral", .Name = "InitFendralLoader", .IsEssential = true, .Load = InitFendral},
        {.Id = "analytics_async", .Name = "AnalyticsLoader", .Load = ConnectAnalytics},
        {.Id = "keyedassets_async", .Name = "KeyedAssetsLoader", .IsEssential = true, .Load = LoadKeyedAssets},
        {.Id = "configs_keyedassets",
         .Name = "ConfigLoader",
         .After = {"keyedassets_async"},
         .IsEssential = true,
         .Load = LoadConfigs},
        {.Id = "locale_service_async",
         .Name = "LocaleServiceLoader",
         .After = {"init_fendral"},
         .Load = CreateLocaleService},
        {.Id = "create_ads_async",
         .Name = "CreateAdsLoader",
         .After = {"keyedassets_async", "init_first_session", "configs_keyedassets", "init_app_install", "init_fendral",
                   "create_tracking", "ui_async", "local_backend_user_data_async", "remote_config_async"},
         .Load = CreateAds},
        {.Id = "ShowAppOpenAds",
         .Name = "ShowAppOpenAdsLoader",
         .After = {"create_ads_async", "remote_config_async"},
         .Load = ShowAppOpenAds},
        {.Id = "initialize_analytics",
         .Name = "InitializeAnalyticsLoader",
         .After = {"analytics_async", "init_first_session", "create_tracking", "init_fendral"},
         .Load = OpenTracking},
        {.Id = "initialize_ads",
         .Name = "InitAdsLoader",
         .After = {"create_ads_async", "remote_config_async", "create_tracking", "ShowAppOpenAds"},
         .Load = InitAds},
        {.Id = "stage_services_async", .Name = "StageServicesLoader", .Load = StartOnlineServices},
        {.Id = "stage_crash_reporter", .Name = "StageCrashReporterLoader", .Load = StartCrashReports},
        {.Id = "ltv_service",
         .Name = "LtvServiceLoader",
         .After = {"create_tracking", "local_backend_user_data_async"},
         .Load = CreateLtvService},
        {.Id = "init_app_install", .Name = "InitAppInstallLoader", .After = {"init_fendral"}, .Load = InitAppInstall},
        {.Id = "create_tracking",
         .Name = "CreateTrackingLoader",
         .After = {"configs_keyedassets"},
         .Load = CreateTracking},
        {.Id = "init_first_session",
         .Name = "InitFirstSessionLoader",
         .After = {"init_fendral"},
         .Load = InitFirstSession},
        {.Id = "init_notifications",
         .Name = "InitNotificationsLoader",
         .After = {"init_fendral"},
         .Load = InitNotifications},
        {.Id = "create_iap_service",
         .Name = "CreateIapServiceLoader",
         .After = {"configs_keyedassets", "create_tracking", "init_fendral", "remote_config_async", "ui_async",
                   "reachability", "keyedassets_async"},
         .Load = CreateIapService},
        {.Id = "set_default_ads_disabled_strategy",
         .Name = "SetDefaultAdsDisabledStrategyLoader",
         .After = {"create_ads_async", "local_backend_user_data_async"},
         .Before = {"initialize_ads", "disable_splash_screen"},
         .Load = DisableAdsDuringPeriods},
        {.Id = "init_session_service",
         .Name = "InitSessionServiceLoader",
         .After = {"configs_keyedassets", "create_tracking", "init_fendral", "init_notifications",
                   "local_backend_user_data_async"},
         .Load = InitSessionService},
        {.Id = "check_notifications_permissions_ui",
         .Name = "CheckNotificationsPermissionsLoader",
         .After = {"init_session_service", "init_notifications", "create_tracking", "init_fendral"},
         .Load = CheckNotificationsPermissions},
        {.Id = "reachability",
         .Name = "ReachabilityLoader",
         .After = {"ui_async", "create_tracking", "init_fendral"},
         .Before = {"disable_splash_screen"},
         .Load = InitReachability},
        {.Id = "app_rating",
         .Name = "AppRatingLoader",
         .After = {"ui_async", "create_tracking", "init_fendral"},
         .Load = LoadNothing},
        {.Id = "taptic_feedback", .Name = "TapticFeedbackLoader", .Load = LoadNothing},
        {.Id = "attribution_service",
         .Name = "AttributionServiceLoader",
         .After = {"init_fendral", "create_tracking", "create_ads_async"},
         .Load = CreateAttribution},
        {.Id = "destroy_temp_splash_screen_loader",
         .Name = "DestroyTempSplashScreenLoader",
         .After = {"ui_async"},
         .Load = DestroyTempSplashScreen},
        {.Id = "create_local_backend",
         .Name = "CreateLocalBackendLoader",
         .After = {"init_fendral"},
         .IsEssential = true,
         .Load = CreateUserData},
        {.Id = "local_backend_user_data_async",
         .Name = "TrovaraBackendUserDataLoader",
         .After = {"init_fendral", "create_local_backend", "configs_keyedassets"},
         .IsEssential = true,
         .Load = LoadUserData},
        {.Id = "init_iap_service_async",
         .Name = "InitIapServiceLoader",
         .After = {"create_iap_service", "create_ads_async", "stage_services_async"},
         .Load = InitIapService},
        {.Id = "environment_impression_tracker",
         .Name = "EnvironmentImpressionTrackerLoader",
         .After = {"remote_config_async", "initialize_ads"},
         .Load = StartEnvironmentImpressionTracker},
        {.Id = "ui_async",
         .Name = "UiLoader",
         .After = {"init_fendral", "init_app_systems"},
         .IsEssential = true,
         .Load = CreateUiServices},
        {.Id = "game_switcher",
         .Name = "GameSwitcherLoader",
         .After = {"disable_splash_screen", "init_app_systems"},
         .IsEssential = true,
         .Load = StartGame},
        {.Id = "init_audio_keyedassets",
         .Name = "InitAudioLoader",
         .After = {"keyedassets_async", "init_fendral"},
         .Load = InitAudio},
        {.Id = "prewarm_keyedassets",
         .Name = "PreWarmLoader",
         .After = {"keyedassets_async", "configs_keyedassets", "ui_async"},
         .Before = {"disable_splash_screen"},
         .Load = Prewarm},
        {.Id = "safe_area", .Name = "SafeAreaLoader", .Load = MeasureSafeArea},
        {.Id = "init_localization",
         .Name = "InitLocalizationLoader",
         .After = {"init_fendral"},
         .Before = {"disable_splash_screen"},
         .Load = InitLocalization},
        {.Id = "init_themes_keyedassets",
         .Name = "InitThemesLoader",
         .After = {"init_fendral", "keyedassets_async"},
         .Before = {"init_app_systems"},
         .Load = LoadNothing},
        {.Id = "set_banner_background",
         .Name = "SetBannerBackgroundLoader",
         .After = {"create_ads_async", "init_themes_keyedassets"},
         .Before = {"disable_splash_screen"},
         .Load = SetBannerBackground},
        {.Id = "keyed_assets_catalog",
         .Name = "KeyedAssetsCatalogLoader",
         .After = {"keyedassets_async"},
         .Load = LoadNothing},
        {.Id = "create_app_systems",
         .Name = "CreateAppSystemsLoader",
         .After = {"init_fendral"},
         .IsEssential = true,
         .Load = CreateAppSystems},
        {.Id = "init_app_systems",
         .Name = "InitAppSystemsLoader",
         .After = {"keyedassets_async", "configs_keyedassets", "create_app_systems", "init_fendral"},
         .Before = {"disable_splash_screen"},
         .IsEssential = true,
         .Load = InitAppSystems},
    };
}
