/*
 * Builds debug pages that show and change the state of running services. Each page is a list of
 * options, where Value reads or edits something and Run holds an action. The list is fixed when
 * the page is built, but most lambdas ask their service again on each call, so what they show
 * stays current.
 */
#include "app/debug/app_pages.h"

#include "app/assets/assets.h"
#include "app/config/build_info.h"
#include "app/data/wallet.h"
#include "app/debug/debug_page.h"
#include "app/device/notification_service.h"
#include "app/downloads/cdn_service.h"
#include "app/systems/game_records.h"
#include "app/systems/game_switcher_service.h"
#include "base/text/byte_size.h"
#include "ecs/contexts.h"
#include "engine/store/store.h"

namespace {

// Reaches the balance through the wallet's own add and take, so Changed is raised and a decrease
// counts as spent. From 30 to 100 it adds 70, and from 100 to 30 it takes 70. From 30 to -5 it
// would have to take 35, which the wallet refuses, so it fails.
void SetBalance(const std::string& currency, int balance) {
    Wallet& wallet = The<Wallet>();
    const int missing = balance - wallet.GetBalance(currency);
    if (missing > 0) wallet.AddCurrency(currency, missing);
    if (missing < 0 && !wallet.TryTakeCurrency(currency, -missing)) Fail<ArgumentError>("a balance is never below 0");
}

void ScheduleNotification() {
    The<Notifications>().Schedule(NotificationService::CreateNotification(
        "test_notification", {.Title = "Title",
                              .Subtitle = "Subtitle",
                              .Body = "Body",
                              .DeliveryTime = The<Clock>().UtcNow() + std::chrono::seconds(5)}));
}

// Gives a text such as "2 of 5 files, 12 MB missing". A bundled package is answered first, without
// a look at the cache.
std::string StateOf(const PreWarmDownloadGroup& package, const CdnService& downloads) {
    if (downloads.IsBundled(package)) return "with the game";
    const auto isCached = [&](const PackageFile& file) { return downloads.IsAssetCached(package, file); };
    return fmt::format("{} of {} files, {} MB missing", std::ranges::count_if(package.Files, isCached),
                       package.Files.size(), ToByteSize(SizeUnits::MB, downloads.RemainingDownloadSize(package)));
}

}  // namespace

DebugPage BuildPage() {
    DebugPage page{"Build"};
    for (const BuildInfoRow& row : Describe(ReadBuildInfo())) {
        // Copies the text, because the row is gone after the loop while the option lives on.
        page.Options.push_back({.Name = row.Title, .Value = [value = row.Value] { return value; }});
    }
    return page;
}

DebugPage CurrencyPage() {
    DebugPage page{"Currency"};
    for (const std::string& id : The<Wallet>().Currencies()) {
        // Captures the id by value for the same reason, and looks the wallet up on each call.
        const auto balance = [id] { return The<Wallet>().GetBalance(id); };
        page.Options.push_back({.Name = id, .Value = {balance, [id](int value) { SetBalance(id, value); }}});
        page.Options.push_back({.Name = "Add 100 " + id, .Run = [id] { The<Wallet>().AddCurrency(id, 100); }});
        page.Options.push_back({.Name = "Add 1000 " + id, .Run = [id] { The<Wallet>().AddCurrency(id, 1000); }});
    }
    return page;
}

DebugPage DownloadsPage() {
    CdnService& downloads = The<CdnService>();
    DebugPage page{"Downloads"};
    for (const auto& [name, package] : Assets<PreWarmDownloadGroup>()) {
        // Holds a reference to the asset itself, so the asset must live as long as the page.
        page.Options.push_back({.Name = name, .Value = [&package, &downloads] { return StateOf(package, downloads); }});
        // Bundled packages show only their state and get no options to download or delete.
        if (downloads.IsBundled(package)) continue;
        page.Options.push_back({.Name = "Download " + name, .Run = [&package, &downloads] {
                                    // Nothing waits for the download here. The state option above
                                    // shows how far it is.
                                    downloads.DownloadInBackground(package, "debug_panel").Forget();
                                }});
        page.Options.push_back(
            {.Name = "Delete " + name, .Run = [&package, &downloads] { downloads.Delete(package); }});
    }
    // Of a map that loads now. Then the loading screen offers to try again.
    page.Options.push_back({.Name = "Cancel", .Run = [&downloads] { downloads.CancelCurrentDownload(); }});
    return page;
}

DebugPage GameSwitcherCheats() {
    DebugPage page{"Game Switcher", {}};
    for (const AppEntity game : The<AppContext>().Group(All<GameRecord>())) {
        // The options keep a copy of the name, so they don't depend on the entity later.
        const std::string name = game.Get<GameRecord>().GameName;
        page.Options.push_back({.Name = name, .Run = [name] { The<GameSwitcherService>().SwitchGame(name); }});
    }
    page.Options.push_back({.Name = "Unload", .Run = [] { The<GameSwitcherService>().SwitchGame(""); }});
    return page;
}

DebugPage NotificationsCheats() {
    return {"Notifications", {{.Name = "Schedule notification", .Run = ScheduleNotification}}};
}

DebugPage UserDataCheats() {
    // Empties the whole store, including the mark of ImportLegacySave. The wallet's balances in
    // memory are not touched by this.
    return {"User data", {{.Name = "Delete user data", .Run = [] { The<Store>().DeleteAll(); }}}};
}
