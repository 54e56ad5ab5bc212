/*
 * Creates the hub and the services around it and ties the list of systems to it, one function for
 * each start-up step. InitFendral has to run first, because InitAppInstall, InitFirstSession and
 * InitAppSystems all fetch the hub that it makes. The last two functions fill the loading bar and
 * remove the first screen.
 */
#include "app/startup/loaders.h"

#include "app/config/app_config.h"
#include "app/config/config.h"
#include "app/data/user_data.h"
#include "app/hub/app_paused_service.h"
#include "app/hub/fendral_service.h"
#include "app/hub/sessions_service.h"
#include "app/loading/loading_progress.h"
#include "app/startup/start_screens.h"
#include "app/systems/app_systems.h"
#include "engine/store/store.h"
#include "engine/store/values.h"

void InitFendral(Loading& loading) {
    loading.Make<AppPausedService>();
    loading.Make<FendralService>();
}

void LoadKeyedAssets(Loading&) { The<StartScreens>().ShowSplash(); }

void InitAppInstall(Loading&) {
    constexpr std::string_view AppInstallKey = "Fendral.App.Install";
    Store& store = The<Store>();
    // Written only while the key reads 0, so that later starts keep the time of the first one.
    if (GetLong(store, AppInstallKey) == 0) SetLong(store, AppInstallKey, Ticks(The<Clock>().UtcNow()));
    The<FendralService>().AppInstall = FromTicks(GetLong(store, AppInstallKey));
}

void InitFirstSession(Loading&) {
    constexpr std::string_view Key = "Fendral.Session.FirstSession";
    // Asked before SetInt creates the key. Only the key's presence counts, not its value.
    The<FendralService>().IsFirstSession = !The<Store>().Has(Key);
    The<Store>().SetInt(Key, 0);
}

void InitSessionService(Loading& loading) { loading.Make<SessionsService>(The<Store>(), The<UserData>()); }

void InitAppSystems(Loading& loading) {
    The<Clock>().TargetFrameRate = Config<AppConfig>().TargetFrameRate;
    AppSystems& systems = The<AppSystems>();
    // Comes before the connection below, so that no update can execute systems that are not
    // initialised.
    systems.Initialise();
    FendralService& hub = The<FendralService>();
    hub.Updated.Connect(loading.Life, [&systems] {
        systems.Execute();
        systems.Cleanup();
    });
    hub.Deinited.Connect(loading.Life, [&systems] { systems.TearDown(); });
}

void DisableSplashScreen(Loading&) { The<LoadingProgress>().LastStep(); }
void DestroyTempSplashScreen(Loading&) { The<StartScreens>().EndFirst(); }
