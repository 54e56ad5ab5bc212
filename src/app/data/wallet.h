// The player's money: the balance of each currency, and how much of it was ever spent.
// Older saves kept their coins here as "GC"; the game moves them to its main currency.
#pragma once

#include "base/tasks/signal.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

class UserData;

class Wallet {
public:
    Wallet(UserData& data, std::vector<std::string> currencies) : data(data), currencies(std::move(currencies)) {}

    // Reads all balances and raises Changed for each.
    void Load();

    const std::vector<std::string>& Currencies() const { return currencies; }

    // These fail for an unknown currency.
    int GetBalance(std::string_view currency) const;
    [[nodiscard]] bool TryTakeCurrency(std::string_view currency,
                                       int amount);  // takes nothing if the balance is too low
    void AddCurrency(std::string_view currency, int amount);

    Signal<std::string_view, int> Changed;  // the currency, its new balance

private:
    void Set(std::string_view currency, int balance);

    UserData& data;
    std::vector<std::string> currencies;
    std::map<std::string, int, std::less<>> balances;
};
