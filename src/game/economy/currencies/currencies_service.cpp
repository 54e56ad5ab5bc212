/*
 * Changes balances and spreads the news. The methods that show a change first call their silent
 * twin, which checks the number and writes it to the wallet; then Announce passes the stored
 * balance to the labels and signals. Labels are borrowed pointers kept in order of registration,
 * and the last one for a currency is its top label: it plays the full animation and carries the
 * completion action. A label must therefore be unregistered before it is destroyed.
 */
#include "game/economy/currencies/currencies_service.h"

#include <algorithm>
#include <cmath>
#include <memory>

#include "base/core/the.h"
#include "base/text/text.h"
#include "game/economy/tracking/trovara_tracking.h"
#include "game/model/products/currency_data.h"

namespace {

using Change = CurrencyChange::Kind;

const Logger logger{"Currencies"};

bool CheckFinite(double amount, const CurrencyData& currency) {
    if (!std::isfinite(amount)) logger.Error("currency '{}': the amount {} is refused", currency.Id, amount);
    return std::isfinite(amount);
}

CurrencyTransaction Describe(double amount, const CurrencyData& currency, double balance,
                             const CurrencyTransactionRequest& request) {
    return {currency.TrackingName, amount, balance, request.TriggerLocation, request.Details, request.OtherParameters};
}

}  // namespace

double CurrenciesService::CollectCurrencySilently(double amount, const CurrencyData& currency, const Request& request) {
    // The sum is checked, not the amount, so two finite numbers that overflow are refused as well.
    const double sum = GetBalance(currency) + amount;
    if (!CheckFinite(sum, currency)) return GetBalance(currency);
    // The wallet rounds, so analytics and the caller get this stored value, not the sum.
    const double balance = wallet.SetBalance(sum, currency);
    if (request.IsTrackedTransaction) TrackCurrenciesReceived(Describe(amount, currency, balance, request));
    TryUpdateAnalyticsUserProperty(currency);
    return balance;
}

double CurrenciesService::CollectCurrency(double amount, const CurrencyData& currency, const Request& request,
                                          bool instantly, Action onComplete) {
    const double balance = CollectCurrencySilently(amount, currency, request);
    Announce(currency, {instantly ? Change::SetInstantly : Change::Collect, balance, amount}, std::move(onComplete));
    return balance;
}

double CurrenciesService::CollectCurrencyAtPosition(std::optional<FlyingCurrencyOrigin> from, double amount,
                                                    const CurrencyData& currency, const Request& request,
                                                    Action onComplete) {
    const double balance = CollectCurrencySilently(amount, currency, request);
    Announce(currency, {Change::Collect, balance, amount, from}, std::move(onComplete));
    return balance;
}

double CurrenciesService::SetBalanceSilently(double balance, const CurrencyData& currency) {
    return CheckFinite(balance, currency) ? wallet.SetBalance(balance, currency) : GetBalance(currency);
}

double CurrenciesService::SetBalance(double balance, const CurrencyData& currency, bool instantly, Action onComplete) {
    const double stored = SetBalanceSilently(balance, currency);
    Announce(currency, {instantly ? Change::SetInstantly : Change::Count, stored}, std::move(onComplete));
    return stored;
}

double CurrenciesService::SimulateCollectCurrency(double amount, const CurrencyData& currency,
                                                  std::optional<FlyingCurrencyOrigin> from, Action onComplete) {
    if (!CheckFinite(amount, currency)) amount = 0;
    // Old animations end first, so that they do not count on through this replay. With a balance
    // of 125 and an amount of 25, labels jump to 100 and then collect up to 125. No signal is
    // raised, as the balance itself stays the same.
    ForEachLabel(currency, [](CurrencyBalanceLabel& label) { label.KillActiveAnimations(); });
    const double balance = GetBalance(currency);
    TellLabels(currency, {Change::SetInstantly, balance - amount}, {});
    TellLabels(currency, {Change::Collect, balance, amount, from}, std::move(onComplete));
    return balance;
}

bool CurrenciesService::TrySpendCurrencySilently(double amount, const CurrencyData& currency, const Request& request) {
    // The finite check has to stand first: a comparison with NaN is false, so the balance test
    // alone would let it through.
    if (!CheckFinite(amount, currency) || GetBalance(currency) < amount) return false;
    const double balance = wallet.SetBalance(GetBalance(currency) - amount, currency);
    if (request.IsTrackedTransaction) TrackCurrenciesSpend(Describe(amount, currency, balance, request));
    TryUpdateAnalyticsUserProperty(currency);
    return true;
}

bool CurrenciesService::TrySpendCurrency(double amount, const CurrencyData& currency, const Request& request,
                                         bool instantly, Action onComplete) {
    if (!TrySpendCurrencySilently(amount, currency, request)) {
        // The completion action runs after a refusal too, so only the return value tells success.
        // Listeners hear nothing, because nothing changed.
        TellLabels(currency, {Change::Insufficient, GetBalance(currency)}, std::move(onComplete));
        return false;
    }
    Announce(currency, {instantly ? Change::SetInstantly : Change::Spend, GetBalance(currency), amount},
             std::move(onComplete));
    return true;
}

bool CurrenciesService::TryUpdateAnalyticsUserProperty(const CurrencyData& currency) {
    if (Trimmed(currency.TrackingUserProperty).empty()) return false;
    The<Tracking>().SetAnalyticsUserProperty(currency.TrackingUserProperty, ToText(GetBalance(currency)));
    return true;
}

// Creates the signal on first use. A map keeps its elements in place, so the returned reference
// stays valid as other currencies are added.
CurrenciesService::BalanceSignal& CurrenciesService::BalanceChanged(const CurrencyData& currency) {
    return balanceSignals[currency.Id];
}

void CurrenciesService::RegisterCurrencyLabel(CurrencyBalanceLabel& label) {
    // A label registered twice keeps its old place and does not move to the top.
    if (std::ranges::find(labels, &label) == labels.end()) labels.push_back(&label);
    ShowOnlyTopLabel(label);
}

// The label must still be alive and know its currency, since that decides which labels are looked
// at for a new top.
bool CurrenciesService::UnregisterCurrencyLabel(CurrencyBalanceLabel& label) {
    if (std::erase(labels, &label) == 0) return false;
    ShowOnlyTopLabel(label);
    return true;
}

// The label that came last is on top. The others lie under a popup.
CurrencyBalanceLabel* CurrenciesService::TopLabel(const CurrencyData& currency) {
    CurrencyBalanceLabel* top = nullptr;
    ForEachLabel(currency, [&](CurrencyBalanceLabel& label) { top = &label; });
    return top;
}

void CurrenciesService::ShowOnlyTopLabel(const CurrencyBalanceLabel& changed) {
    const CurrencyData* currency = changed.GetTargetCurrency();
    if (!currency) return;
    const CurrencyBalanceLabel* top = TopLabel(*currency);
    ForEachLabel(*currency, [top](CurrencyBalanceLabel& label) { label.SetCovered(&label != top); });
}

// If no label shows the currency, onComplete runs before the listeners are told.
void CurrenciesService::Announce(const CurrencyData& currency, const CurrencyChange& change, Action onComplete) {
    TellLabels(currency, change, std::move(onComplete));
    BalanceChanged(currency).Raise(currency, change.NewBalance);
    AnyBalanceChanged.Raise(currency, change.NewBalance);
}

void CurrenciesService::TellLabels(const CurrencyData& currency, const CurrencyChange& change, Action onComplete) {
    // Copies of this function share one pending action, and it is taken out before it runs, so
    // neither a second call nor one from inside the action repeats it.
    const auto once = [pending = std::make_shared<Action>(std::move(onComplete))] {
        if (const Action action = std::exchange(*pending, nullptr)) action();
    };
    const CurrencyBalanceLabel* top = TopLabel(currency);
    if (!top) return once();
    // Labels underneath count along, so they hold the right balance when they are uncovered.
    CurrencyChange covered = change;
    covered.IsCovered = true;
    ForEachLabel(currency, [&](CurrencyBalanceLabel& label) {
        &label == top ? label.ShowChange(change, once) : label.ShowChange(covered, [] {});
    });
}

// Walks a copy of the list, because a completion action may switch labels on and off.
int CurrenciesService::ForEachLabel(const CurrencyData& currency,
                                    const std::function<void(CurrencyBalanceLabel&)>& visit) {
    int visited = 0;
    for (CurrencyBalanceLabel* label : std::vector(labels)) {
        // Checked before the pointer is used: a label that was unregistered during the walk may be
        // gone.
        if (std::ranges::find(labels, label) == labels.end()) continue;
        const CurrencyData* shown = label->GetTargetCurrency();
        if (!shown || shown->Id != currency.Id) continue;
        visit(*label);
        ++visited;
    }
    return visited;
}
