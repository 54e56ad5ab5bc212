// A number or flag in content that is either a constant (3) or the name of a configuration field ("Shop_Amount"). In
// the second case it follows that field, including its remote overrides.
#pragma once

#include "app/config/config_catalog.h"
#include "base/text/text.h"

template <class T>
class BaseRcValueReference {
public:
    BaseRcValueReference() = default;
    BaseRcValueReference(T constant) : constant(std::move(constant)) {}

    const T& operator*() const { return followed ? *followed : constant; }
    operator const T&() const { return **this; }

    friend std::string ToText(const BaseRcValueReference& value) {
        return value.followed ? value.name : ::ToText(TypeOf<T>(), &value.constant);
    }
    friend bool FromText(std::string_view text, BaseRcValueReference& value) {
        // Keeping the pointer is safe: configurations never move in memory.
        const ConfigCatalog* configs = Maybe<ConfigCatalog>();
        value.followed = configs ? static_cast<const T*>(configs->FindValue(text, TypeOf<T>())) : nullptr;
        value.name = value.followed ? text : std::string_view();
        return value.followed || ::FromText(TypeOf<T>(), &value.constant, text);
    }

private:
    T constant{};
    std::string name;
    const T* followed = nullptr;
};

using BoolRcValueReference = BaseRcValueReference<bool>;
using IntRcValueReference = BaseRcValueReference<int>;
using StringRcValueReference = BaseRcValueReference<std::string>;
