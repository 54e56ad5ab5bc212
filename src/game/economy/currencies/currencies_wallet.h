// The stored balances of the currencies. Only CurrenciesService uses it.
#pragma once

#include <map>
#include <string>

struct CurrencyData;

class CurrenciesPersistentWallet {
public:
    double GetBalance(const CurrencyData& currency);                 // the initial balance until the first change
    double SetBalance(double amount, const CurrencyData& currency);  // returns the rounded amount that was stored

private:
    std::map<std::string, double> currencyBalances;  // a cache of the store, by currency id
};
