// Formats a price by the conventions of its currency: PriceText(1.99, "EUR") is "1,99 €".
#pragma once

#include <string>
#include <string_view>

// Returns an empty string for an unsupported currency.
std::string PriceText(double price, std::string_view currencyCode);
