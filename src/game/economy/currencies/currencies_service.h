// Every change of a currency's balance goes through this service:
//
//   The<CurrenciesService>().CollectCurrency(25, MainCurrency(), CoinTransaction("daily_gift"));
//
// A change is stored, reported to analytics, shown by the labels and announced to the listeners, in that order. The
// "Silently" forms leave out the last two. `onComplete` runs once: when the first label has finished its animation, or
// at once if no label shows the currency. An amount that is not finite is logged and changes nothing.
#pragma once

#include <map>
#include <vector>

#include "base/tasks/signal.h"
#include "game/economy/currencies/currencies_wallet.h"
#include "game/economy/currencies/currency_label.h"
#include "game/economy/currencies/currency_transaction.h"

class CurrenciesService {
public:
    using Request = CurrencyTransactionRequest;
    using Action = std::function<void()>;
    using BalanceSignal = Signal<const CurrencyData&, double>;

    double GetBalance(const CurrencyData& currency) { return wallet.GetBalance(currency); }

    // These return the new balance.
    double CollectCurrencySilently(double amount, const CurrencyData& currency, const Request& request);
    double CollectCurrency(double amount, const CurrencyData& currency, const Request& request, bool instantly = false,
                           Action onComplete = {});
    double CollectCurrencyAtPosition(std::optional<FlyingCurrencyOrigin> from, double amount,
                                     const CurrencyData& currency, const Request& request, Action onComplete = {});
    double SetBalanceSilently(double balance, const CurrencyData& currency);  // analytics is not told of a set
    double SetBalance(double balance, const CurrencyData& currency, bool instantly = false, Action onComplete = {});

    // Plays only the animation, for an amount that is already part of the balance.
    double SimulateCollectCurrency(double amount, const CurrencyData& currency,
                                   std::optional<FlyingCurrencyOrigin> from = {}, Action onComplete = {});

    // These take nothing if the balance is too low.
    [[nodiscard]] bool TrySpendCurrencySilently(double amount, const CurrencyData& currency, const Request& request);
    [[nodiscard]] bool TrySpendCurrency(double amount, const CurrencyData& currency, const Request& request,
                                        bool instantly = false, Action onComplete = {});

    bool TryUpdateAnalyticsUserProperty(const CurrencyData& currency);  // false if the currency names none

    BalanceSignal& BalanceChanged(const CurrencyData& currency);
    BalanceSignal AnyBalanceChanged;  // raised after the currency's own signal

    void RegisterCurrencyLabel(CurrencyBalanceLabel& label);
    bool UnregisterCurrencyLabel(CurrencyBalanceLabel& label);

private:
    void Announce(const CurrencyData& currency, const CurrencyChange& change, Action onComplete);
    void TellLabels(const CurrencyData& currency, const CurrencyChange& change, Action onComplete);
    CurrencyBalanceLabel* TopLabel(const CurrencyData& currency);
    void ShowOnlyTopLabel(const CurrencyBalanceLabel& changed);
    int ForEachLabel(const CurrencyData& currency, const std::function<void(CurrencyBalanceLabel&)>& visit);

    CurrenciesPersistentWallet wallet;
    std::map<std::string, BalanceSignal> balanceSignals;  // by currency id
    std::vector<CurrencyBalanceLabel*> labels;
};
