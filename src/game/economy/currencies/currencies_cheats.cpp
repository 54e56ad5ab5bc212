/*
 * Builds a debug page whose entries change the balance through CurrenciesService, so that labels
 * and listeners react as they do in play. The lambdas look the service up on each use and hold the
 * currency by reference, so it must outlive the page.
 */
#include "game/economy/currencies/currencies_cheats.h"

#include <algorithm>

#include "app/debug/debug_page.h"
#include "base/math/random.h"
#include "engine/canvas/interface.h"
#include "game/economy/currencies/currencies_service.h"
#include "game/model/products/currency_data.h"

DebugPage CurrencyCheatsPage(const CurrencyData& currency) {
    const auto request = CurrencyTransactionRequest::Tracked("Cheats");
    const auto balance = [&currency] { return The<CurrenciesService>().GetBalance(currency); };
    const auto setBalance = [&currency](double value) { The<CurrenciesService>().SetBalance(value, currency, true); };
    const auto collectAnywhere = [=, &currency] {
        RandomService& random = The<RandomServices>().Looks;
        const Canvas& canvas = *The<Interface>().Canvases().front();
        const Vec2 position = canvas.ToScreen(random.Point(Vec2{}, canvas.Size()));
        // A balance of 101 and a random 0.5 give 1 + 100 * 0.5 = 51.
        const double amount = 1 + (balance() - 1) * random.Float();
        The<CurrenciesService>().CollectCurrencyAtPosition(FlyingCurrencyOrigin{position}, amount, currency, request);
    };
    // Twice nothing is nothing, so an empty balance gets 1.
    const auto collectDouble = [=, &currency] {
        The<CurrenciesService>().CollectCurrency(balance() > 0 ? balance() : 1, currency, request);
    };
    // At least 1 is asked for, so an empty balance shows how labels treat a refused spend; a
    // balance of 1 is spent whole.
    const auto spendHalf = [=, &currency] {
        (void)The<CurrenciesService>().TrySpendCurrency(std::max(1.0, balance() / 2), currency, request);
    };
    return {"Currency." + currency.DisplayName,
            {{.Name = currency.Id + " balance", .Value = {balance, setBalance}},
             {.Name = "CollectCurrencyAtRandomPosition", .Run = collectAnywhere, .ClosesPanel = true},
             {.Name = "CollectDouble", .Run = collectDouble, .ClosesPanel = true},
             {.Name = "TrySpendHalf", .Run = spendHalf, .ClosesPanel = true}}};
}
