// Whole numbers that are written as "40,60,90". Use it as the type of a configuration's field: a remote value that does
// not parse is then refused with one warning, and the authored value holds.
#pragma once

#include <string>
#include <string_view>
#include <vector>

struct CommaList {
    static constexpr int Largest = 1'000'000;  // leaves room to add and multiply the numbers

    std::vector<int> Values;

    friend bool operator==(const CommaList&, const CommaList&) = default;
};

std::string ToText(const CommaList& list);
// Fails and leaves the list unchanged unless every entry is a number from 0 to Largest. Spaces are ignored.
bool FromText(std::string_view text, CommaList& list);
