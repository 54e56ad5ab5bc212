// The parameters of one publisher event: Params().Set("source", "shop").Set("price", 1.99)
#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

class Params {
public:
    static constexpr std::size_t MaxParameterCount = 8;  // of each type; a further one is logged and dropped

    template <class T>
    using Values = std::vector<std::pair<std::string, T>>;  // in the order in which the keys were first set

    Params& Set(std::string_view key, std::string_view text);
    Params& Set(std::string_view key, int number);
    Params& Set(std::string_view key, double number);
    Params& CustomString(std::string text);

    // Adds the keys of `user` that are not set yet, and its custom data if there is none.
    Params& MergeParams(const Params& user);

    const Values<std::string>& StringVals() const { return stringVals; }
    const Values<int>& IntVals() const { return intVals; }
    const Values<double>& DoubleVals() const { return doubleVals; }
    const std::string& CustomData() const { return customData; }

    std::string ToString() const;  // "source: shop, price: 1.99"

private:
    Values<std::string> stringVals;
    Values<int> intVals;
    Values<double> doubleVals;
    std::string customData;
};
