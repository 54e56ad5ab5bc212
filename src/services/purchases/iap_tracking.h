// Reports purchases to analytics, attribution and the publisher.
#pragma once

#include <string>

struct PurchaseStartTrackingData {
    std::string ProductId;
    double Value = 0;  // the price in the store's currency
    std::string Currency, FunnelId, Trigger;
};

struct PurchaseEndTrackingData : PurchaseStartTrackingData {
    bool IsRestorePurchase = false;
    std::string TransactionId, ResultMessage, ResultDetails;
};

struct IapTrackingService {
    float StoreCommission = 0;                       // the share of the price that the store keeps
    std::string PurchaseToken, PurchaseFailedToken;  // of the attribution service's events

    void TrackPurchaseStart(const PurchaseStartTrackingData& data) const;
    void TrackPurchaseComplete(const PurchaseEndTrackingData& data) const;
    void TrackPurchaseFailed(const PurchaseEndTrackingData& data) const;
};
