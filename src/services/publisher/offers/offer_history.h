// Which offers the player has seen and bought. It is saved, and sent with every request for an offer.
#pragma once

#include "services/publisher/offers/offer_records.h"

namespace Orrivant {

struct FirstOfferTimestamp {
    std::string Key;  // the offer's name, "_" and the trigger point
    std::int64_t Timestamp = 0;
};
template <class F>
void Fields(F& f, FirstOfferTimestamp& r) {
    f("key", r.Key);
    f("timestamp", r.Timestamp);
}

struct OfferCounts {
    std::string Key;  // the offer's name
    int Count = 0;
};
template <class F>
void Fields(F& f, OfferCounts& r) {
    f("key", r.Key);
    f("count", r.Count);
}

class OfferHistory {
public:
    OfferHistory();  // reads the store; a damaged list starts empty

    void AddOffer(Offer newOffer);  // keeps the last ten, without their screens
    void AddFirstOffer(const Offer& offer, const std::string& triggerPoint);
    void AddPurchasedOffer(const std::string& offerName);
    void StartRealSession() { sessionOfferQueue.clear(); }

    // The oldest first.
    const std::vector<Offer>& GetOfferList() const { return offerQueue; }
    const std::vector<Offer>& GetSessionOfferList() const { return sessionOfferQueue; }
    const std::vector<FirstOfferTimestamp>& GetFirstOfferTimestamps() const { return firstOfferTimestamps; }
    const std::vector<OfferCounts>& GetOfferCounts() const { return offerCounts; }
    const std::vector<std::string>& GetPurchasedOffers() const { return purchasedOffers; }

private:
    void IncreaseOfferCount(const std::string& offerName);

    std::vector<Offer> offerQueue, sessionOfferQueue;
    std::vector<FirstOfferTimestamp> firstOfferTimestamps;
    std::vector<OfferCounts> offerCounts;
    std::vector<std::string> purchasedOffers;
};

}  // namespace Orrivant
