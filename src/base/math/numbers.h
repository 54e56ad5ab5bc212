// Ways to round, compare and share out numbers. Halves go to the even neighbour: 2.5 is 2, 3.5 is 4.
#pragma once

#include <algorithm>
#include <cstdint>

double Rounded(double value, int decimals);
double RoundedToStep(double value, double step);   // 12 in steps of 5 is 10
double RoundedToDigits(double value, int digits);  // 12345 with two that count is 12000

template <class T>
constexpr T Abs(T value) {  // unlike std::abs also while compiling
    return value < 0 ? -value : value;
}

// But for a millionth: so much is lost when the same is computed in two ways.
template <class T>
constexpr bool IsAbout(T a, T b) {
    return Abs(a - b) <= T(1e-6f) * std::max(Abs(a), Abs(b));
}

// Of nothing it is 0.
template <class T>
constexpr float Ratio(T part, T whole) {
    return whole == 0 ? 0 : static_cast<float>(part) / static_cast<float>(whole);
}

constexpr std::int64_t SumUpTo(int last) { return (std::int64_t{last} + 1) * last / 2; }  // 1 + 2 + 3 ...
