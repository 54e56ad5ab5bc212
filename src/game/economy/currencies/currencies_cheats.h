#pragma once

struct CurrencyData;
struct DebugPage;

// The debug panel's page for one currency.
DebugPage CurrencyCheatsPage(const CurrencyData& currency);
