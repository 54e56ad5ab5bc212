/*
 * Keeps balances in memory and in the store. The first read of a currency fills the cache, and
 * each write updates both, so the store's text is parsed at most once per currency.
 */
#include "game/economy/currencies/currencies_wallet.h"

#include <cmath>

#include "base/core/log.h"
#include "base/core/the.h"
#include "base/text/text.h"
#include "engine/store/store.h"
#include "game/model/products/currency_data.h"

namespace {

const Logger logger{"Currencies"};

// The id is part of the save key, so a changed id no longer finds the saved balance.
std::string KeyOf(const CurrencyData& currency) { return "Currencies.Balance." + currency.Id; }

double ReadBalance(const CurrencyData& currency) {
    const std::string key = KeyOf(currency);
    const std::string text = The<Store>().GetText(key, ToText(currency.InitialBalance));
    if (double balance = 0; FromText(text, balance) && std::isfinite(balance)) return balance;
    logger.Error("'{}' is no number; it is kept as '{}.Unreadable', and the initial balance holds", key, key);
    The<Store>().SetText(key + ".Unreadable", text);
    return currency.InitialBalance;
}

}  // namespace

double CurrenciesPersistentWallet::GetBalance(const CurrencyData& currency) {
    auto cached = currencyBalances.find(currency.Id);
    if (cached == currencyBalances.end()) cached = currencyBalances.emplace(currency.Id, ReadBalance(currency)).first;
    return currency.Round(cached->second);
}

double CurrenciesPersistentWallet::SetBalance(double amount, const CurrencyData& currency) {
    // Rounded before it is kept, so cache, store and return value agree.
    const double balance = currencyBalances[currency.Id] = currency.Round(amount);
    The<Store>().SetText(KeyOf(currency), ToText(balance));
    return balance;
}
