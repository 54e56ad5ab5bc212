// Prices as people write them where the money is used: PriceText(1.99, "EUR") is "1,99 €".
#pragma once

#include <string>
#include <string_view>

// Empty for money that no store of ours takes.
std::string PriceText(double price, std::string_view currencyCode);
