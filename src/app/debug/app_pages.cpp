#include "app/debug/app_pages.h"

#include "app/config/build_info.h"
#include "app/data/wallet.h"
#include "app/debug/debug_page.h"
#include "app/device/notification_service.h"
#include "app/systems/game_records.h"
#include "app/systems/game_switcher_service.h"
#include "ecs/contexts.h"
#include "engine/store/store.h"

namespace {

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

}  // namespace

DebugPage BuildPage() {
    DebugPage page{"Build"};
    for (const BuildInfoRow& row : Describe(ReadBuildInfo())) {
        page.Options.push_back({.Name = row.Title, .Value = [value = row.Value] { return value; }});
    }
    return page;
}

DebugPage CurrencyPage() {
    DebugPage page{"Currency"};
    for (const std::string& id : The<Wallet>().Currencies()) {
        const auto balance = [id] { return The<Wallet>().GetBalance(id); };
        page.Options.push_back({.Name = id, .Value = {balance, [id](int value) { SetBalance(id, value); }}});
        page.Options.push_back({.Name = "Add 100 " + id, .Run = [id] { The<Wallet>().AddCurrency(id, 100); }});
        page.Options.push_back({.Name = "Add 1000 " + id, .Run = [id] { The<Wallet>().AddCurrency(id, 1000); }});
    }
    return page;
}

DebugPage GameSwitcherCheats() {
    DebugPage page{"Game Switcher", {}};
    for (const AppEntity game : The<AppContext>().Group(All<GameRecord>())) {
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
    return {"User data", {{.Name = "Delete user data", .Run = [] { The<Store>().DeleteAll(); }}}};
}
