// A number or flag of a record that the designers fix, or that follows a field of a configuration, and with it the
// publisher. In content: 3, or "Shop_Amount".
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
        // A configuration stays where it is, and so do its fields.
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
