/*
 * Keeps balances in memory and in the saved data. Load fills the map, which also decides what
 * counts as a known currency, and later changes go through Set, which updates the map and the
 * saved value before it raises Changed.
 */
#include "app/data/wallet.h"

#include "app/data/user_data.h"
#include "base/core/error.h"
#include "base/core/log.h"

#include <algorithm>
#include <limits>

namespace {

const Logger logger{"Wallet"};

std::string BalanceKey(std::string_view currency) { return fmt::format("Game.Currency.{}", currency); }
std::string SpentKey(std::string_view currency) { return fmt::format("Game.CurrencySpent.{}", currency); }

// Adds in 64 bits and stops at the limits of int: 2147483647 + 1000 stays 2147483647.
int Sum(std::int64_t a, std::int64_t b) {
    constexpr std::int64_t least = std::numeric_limits<int>::min(), most = std::numeric_limits<int>::max();
    return static_cast<int>(std::clamp(a + b, least, most));
}

}  // namespace

void Wallet::Load() {
    for (const std::string& currency : currencies) {
        const int balance = balances[currency] = data.GetInt(BalanceKey(currency));
        // Only for its effect: the read stores 0 if the key is missing.
        data.GetInt(SpentKey(currency));
        Changed.Raise(currency, balance);
    }
}

int Wallet::GetBalance(std::string_view currency) const {
    const auto found = balances.find(currency);
    if (found == balances.end()) Fail<KeyNotFound>("Currency {} not found in wallet", currency);
    return found->second;
}

bool Wallet::TryTakeCurrency(std::string_view currency, int amount) {
    const int balance = GetBalance(currency);
    if (balance < amount) {
        logger.Error("Not enough funds to retrieve from {}", currency);
        return false;
    }
    // Saved before Set raises Changed, so listeners already find the new amount spent.
    data.SetInt(SpentKey(currency), Sum(data.GetInt(SpentKey(currency)), amount));
    Set(currency, Sum(balance, -std::int64_t{amount}));
    return true;
}

void Wallet::AddCurrency(std::string_view currency, int amount) { Set(currency, Sum(GetBalance(currency), amount)); }

void Wallet::Set(std::string_view currency, int balance) {
    // The currency must be in the map. Both callers ensure it by calling GetBalance first, which
    // throws otherwise.
    balances.find(currency)->second = balance;
    data.SetInt(BalanceKey(currency), balance);
    Changed.Raise(currency, balance);
}
