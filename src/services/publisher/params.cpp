/*
 * Keeps event parameters in one short list per type. The Set overloads go through SetValue, which
 * replaces or appends, and MergeParams goes through Set, so the limit holds for merged keys too. A
 * key is unique only within its type: the same one can hold a text and an int.
 */
#include "services/publisher/params.h"

#include <algorithm>

#include "base/core/log.h"

static const Logger logger{"Publisher"};

namespace {

template <class T>
auto FindKey(Params::Values<T>& values, std::string_view key) {
    return std::ranges::find(values, key, &std::pair<std::string, T>::first);
}

template <class T>
void SetValue(Params::Values<T>& values, std::string_view typeName, std::string_view key, T value) {
    // Looked for before the limit is checked, so a full list still accepts new values for the keys
    // it has.
    if (const auto found = FindKey(values, key); found != values.end()) {
        found->second = std::move(value);
    } else if (values.size() < Params::MaxParameterCount) {
        values.emplace_back(key, std::move(value));
    } else {
        logger.Error("You cannot set more than {} {} values for event parameters.", Params::MaxParameterCount,
                     typeName);
    }
}

}  // namespace

Params& Params::Set(std::string_view key, std::string_view text) {
    SetValue(stringVals, "string", key, std::string(text));
    return *this;
}

Params& Params::Set(std::string_view key, int number) {
    SetValue(intVals, "int", key, number);
    return *this;
}

Params& Params::Set(std::string_view key, double number) {
    SetValue(doubleVals, "double", key, number);
    return *this;
}

Params& Params::CustomString(std::string text) {
    customData = std::move(text);
    return *this;
}

Params& Params::MergeParams(const Params& user) {
    const auto merge = [this](auto& own, const auto& others) {
        for (const auto& [key, value] : others) {
            // Only missing keys reach Set, so the event's own values win over the user's. The type
            // of the value picks the overload.
            if (FindKey(own, key) == own.end()) Set(key, value);
        }
    };
    merge(stringVals, user.stringVals);
    merge(intVals, user.intVals);
    merge(doubleVals, user.doubleVals);
    if (customData.empty()) customData = user.customData;
    return *this;
}

std::string Params::ToString() const {
    std::string text;
    // Groups by type, not by the order of the calls: Set("price", 1.99).Set("source", "shop")
    // still gives "source: shop, price: 1.99". The custom data is left out.
    const auto append = [&](const auto& values) {
        for (const auto& [key, value] : values) text += fmt::format("{}{}: {}", text.empty() ? "" : ", ", key, value);
    };
    append(stringVals);
    append(intVals);
    append(doubleVals);
    return text;
}
