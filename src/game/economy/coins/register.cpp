/*
 * Adds the coin views and two debug pages to the registry it is given.
 */
#include "game/economy/coins/register.h"

#include "app/debug/debug_page.h"
#include "app/startup/registry.h"
#include "game/economy/coins/coin_views.h"
#include "game/economy/coins/coins_service.h"
#include "game/economy/currencies/currencies_cheats.h"
#include "game/economy/currencies/currencies_service.h"

void RegisterCoins(Registry& registry) {
    registry.AddView<TrovaraCurrencyBalanceLabelView>();
    registry.AddView<TrovaraCurrencyIconView>();
    registry.AddView<ExistingUserInitialCurrencyClaimPopupView>();
    // The service is looked up when the page is asked for, not now; while there is none, the page
    // is empty.
    registry.AddDebugPage([] { return Maybe<CurrenciesService>() ? CurrencyCheatsPage(MainCurrency()) : DebugPage{}; });
    registry.AddDebugPage(DailyFreeCoinGiftPage);
}
