// The record of what the player has bought for money, by which features tell payers from other players.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "base/core/clock.h"
#include "base/core/predicate.h"
#include "ecs/feature.h"
#include "ecs/row.h"

struct PurchasedIapHistoryData {
    std::string StoreId;
    DateTime Date;
};

struct IapHistoryUserData {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "IapHistoryUserData", .Unique = true};
    std::vector<PurchasedIapHistoryData> Purchases;  // the oldest first
};

struct IapHistoryTotalPurchasedPaymentValueCache {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "IapHistoryTotalPurchasedPaymentValueCache", .Unique = true};
    float Value = 0;
    bool Dirty = false;
};

namespace IapHistoryService {

void Load();
void RegisterPurchase(std::string storeId);
bool HasPurchasedAny();  // a player whose ads are off counts as a payer

// The sum of today's prices of all purchases, in the store's currency. Nothing until the store is initialised.
std::optional<float> TryGetTotalPurchasedPaymentValue();

}  // namespace IapHistoryService

Predicate HasPurchasedAnyIapPredicate();
Predicate HasTotalPurchasedPaymentValueOverThresholdPredicate(float threshold);

// Loads the history, and then grants and records each paid transaction. It stands before the features that react to a
// grant, so that what they change is in the same save.
class IapHistoryFeature : public Feature {
public:
    IapHistoryFeature();
};
