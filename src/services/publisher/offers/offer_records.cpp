/*
 * Gives meaning to the two texts of a purchase option. The type decides how the value may be read,
 * so each reader asks TypeEnum first and returns nothing for a type it does not serve.
 */
#include "services/publisher/offers/offer_records.h"

#include "base/text/text.h"

namespace Orrivant {

// No value is kept apart from 0, so a text that is no number does not make an offer free.
static std::optional<int> IntegerOf(std::string_view text) {
    int number = 0;
    return FromText(Trimmed(text), number) ? std::optional(number) : std::nullopt;
}

PurchaseType PurchaseOption::TypeEnum() const {
    constexpr std::pair<std::string_view, PurchaseType> Names[] = {{"soft_currency", PurchaseType::SoftCurrency},
                                                                   {"hard_currency", PurchaseType::HardCurrency},
                                                                   {"rewarded", PurchaseType::Rewarded},
                                                                   {"iap", PurchaseType::Iap}};
    for (const auto& [name, type] : Names) {
        // Case is ignored, so "IAP" and "iap" are the same type.
        if (EqualAnyCase(Type, name)) return type;
    }
    return PurchaseType::Unknown;
}

std::optional<int> PurchaseOption::CurrencyCost() const {
    const bool isCurrency = TypeEnum() == PurchaseType::SoftCurrency || TypeEnum() == PurchaseType::HardCurrency;
    return isCurrency ? IntegerOf(Value) : std::nullopt;
}

std::optional<int> PurchaseOption::RewardedAdCount() const {
    return TypeEnum() == PurchaseType::Rewarded ? IntegerOf(Value) : std::nullopt;
}

// Empty can mean another type or a store option without an id, so callers check the type as well.
std::string PurchaseOption::StoreProductId() const { return TypeEnum() == PurchaseType::Iap ? Value : ""; }

}  // namespace Orrivant
