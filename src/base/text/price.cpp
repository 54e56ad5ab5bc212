/*
 * Writes an amount the way its currency's entry in a table says: text before or after, decimal
 * mark, thousands mark and number of decimals. PriceText looks the entry up, lets fmt round to its
 * decimals, then swaps the point and puts in the thousands marks from right to left.
 */
#include "base/text/price.h"

#include <fmt/core.h>

#include <algorithm>

namespace {

struct Money {
    std::string_view Code, Before, After;  // the amount goes between Before and After
    char Point = '.';
    // A string, since a non-breaking space takes two bytes in UTF-8.
    std::string_view Thousands = ",";
    int Decimals = 2;
};

constexpr std::string_view Space = "\u00A0";  // a non-breaking space

// Fields left out take the defaults of Money: a point, a comma and two decimals.
constexpr Money Monies[] = {
    {"AED", "AED\u00A0", ""},
    {"AUD", "$", ""},
    {"BRL", "R$\u00A0", "", ',', "."},
    {"CAD", "$", ""},
    {"CHF", "CHF\u00A0", "", '.', "’"},
    {"CLP", "$", "", ',', ".", 0},
    {"CNY", "¥", ""},
    {"COP", "$\u00A0", "", ',', "."},
    {"CZK", "", "\u00A0Kč", ',', Space},
    {"DKK", "", "\u00A0kr.", ',', "."},
    {"EGP", "EGP\u00A0", ""},
    {"EUR", "", "\u00A0€", ',', "."},
    {"GBP", "£", ""},
    {"HKD", "HK$", ""},
    {"HUF", "", "\u00A0Ft", ',', Space},
    {"IDR", "Rp\u00A0", "", ',', ".", 0},
    {"ILS", "", "\u00A0₪"},
    {"INR", "₹", ""},
    {"JPY", "¥", "", '.', ",", 0},
    {"KRW", "₩", "", '.', ",", 0},
    {"MXN", "$", ""},
    {"MYR", "RM\u00A0", ""},
    {"NOK", "", "\u00A0kr", ',', Space},
    {"NZD", "$", ""},
    {"PEN", "S/\u00A0", ""},
    {"PHP", "₱", ""},
    {"PLN", "", "\u00A0zł", ',', Space},
    {"RON", "", "\u00A0RON", ',', "."},
    {"RUB", "", "\u00A0₽", ',', Space},
    {"SAR", "SAR\u00A0", ""},
    {"SEK", "", "\u00A0kr", ',', Space},
    {"SGD", "$", ""},
    {"THB", "฿", ""},
    {"TRY", "₺", "", ',', "."},
    {"TWD", "$", ""},
    {"UAH", "", "\u00A0₴", ',', Space},
    {"USD", "$", ""},
    {"VND", "", "\u00A0₫", ',', ".", 0},
    {"ZAR", "R\u00A0", "", ',', Space},
};

}  // namespace

std::string PriceText(double price, std::string_view currencyCode) {
    const Money* money = std::ranges::find(Monies, currencyCode, &Money::Code);
    if (money == std::end(Monies)) return {};

    std::string number = fmt::format("{:.{}f}", price, money->Decimals);
    std::size_t point = number.find('.');
    // Must come before the grouping, whose mark may itself be a point.
    if (point != number.npos) number[point] = money->Point;
    // Without decimals there is no point, and the groups count from the end.
    if (point == number.npos) point = number.size();
    // at only moves left, so an insert doesn't shift the places still to come: 1234567.50 gets its
    // marks at 4, then at 1.
    for (std::size_t at = point; at > 3; at -= 3) number.insert(at - 3, money->Thousands);
    return fmt::format("{}{}{}", money->Before, number, money->After);
}
