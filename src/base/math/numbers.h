// Rounding and comparing numbers. Halves round to even: 2.5 gives 2, 3.5 gives 4.
#pragma once

#include <algorithm>
#include <cstdint>

double Rounded(double value, int decimals);
double RoundedToStep(double value, double step);   // 12 in steps of 5 is 10
double RoundedToDigits(double value, int digits);  // 12345 to two significant digits is 12000

template <class T>
constexpr T Abs(T value) {  // unlike std::abs, this is constexpr
    return value < 0 ? -value : value;
}

// Equality with a relative tolerance of one millionth, to allow for rounding errors.
template <class T>
constexpr bool IsAbout(T a, T b) {
    return Abs(a - b) <= T(1e-6f) * std::max(Abs(a), Abs(b));
}

// Returns 0 if `whole` is 0.
template <class T>
constexpr float Ratio(T part, T whole) {
    return whole == 0 ? 0 : static_cast<float>(part) / static_cast<float>(whole);
}

constexpr std::int64_t SumUpTo(int last) { return (std::int64_t{last} + 1) * last / 2; }  // 1 + 2 + 3 ...
