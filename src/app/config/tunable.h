// A number or flag in content that is either a constant (3) or the name of a configuration field ("Shop_Amount"). In
// the second case it follows that field, including its remote overrides.
#pragma once

#include "app/config/configs.h"
#include "base/text/text.h"

template <class T>
class Tunable {
public:
    Tunable() = default;
    Tunable(T constant) : constant(std::move(constant)) {}

    const T& operator*() const { return followed ? *followed : constant; }
    operator const T&() const { return **this; }

    friend std::string ToText(const Tunable& value) {
        return value.followed ? value.name : ::ToText(TypeOf<T>(), &value.constant);
    }
    friend bool FromText(std::string_view text, Tunable& value) {
        // Keeping the pointer is safe: configurations never move in memory.
        const Configs* configs = Maybe<Configs>();
        value.followed = configs ? static_cast<const T*>(configs->FindValue(text, TypeOf<T>())) : nullptr;
        value.name = value.followed ? text : std::string_view();
        return value.followed || ::FromText(TypeOf<T>(), &value.constant, text);
    }

private:
    T constant{};
    std::string name;
    const T* followed = nullptr;
};
