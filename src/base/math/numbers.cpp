/*
 * Rounds by scaling the wanted digit to the units place, rounding there and scaling back;
 * std::nearbyint follows the current rounding mode, which by default sends halves to even.
 */
#include "base/math/numbers.h"

#include <cmath>

#include "base/core/error.h"

double Rounded(double value, int decimals) {
    if (std::abs(value) >= 1e16) return value;  // it has no decimals, and scaling could overflow
    const double unit = std::pow(10, decimals);
    return std::nearbyint(value * unit) / unit;
}

double RoundedToStep(double value, double step) { return std::nearbyint(value / step) * step; }

double RoundedToDigits(double value, int digits) {
    if (value == 0) return 0;
    if (digits < 1) Fail<ArgumentError>("a number has no {} digits", digits);
    // For 12345 and two digits, scale is 10000 and unit 10: 1.2345 becomes 12.345, then 12, then
    // 12000.
    const double scale = std::pow(10, std::floor(std::log10(std::abs(value)))), unit = std::pow(10, digits - 1);
    return scale * std::nearbyint(value / scale * unit) / unit;
}
