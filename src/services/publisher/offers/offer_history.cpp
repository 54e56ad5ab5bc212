/*
 * Keeps the lists of offers in memory and writes a list back to its stored text as soon as it
 * changes. The constructor reads the stored lists, except that of the session, which starts empty.
 * AddOffer is the path for an offer that was received: it updates both queues and the count, while
 * first timestamps and purchases have calls of their own.
 */
#include "services/publisher/offers/offer_history.h"

#include <algorithm>

#include "base/records/json.h"
#include "services/publisher/counters.h"
#include "services/publisher/orrivant_log.h"

namespace Orrivant {
namespace {

constexpr std::size_t OffersKept = 10;

// A list that is stored as a JSON object with one member.
template <class T>
struct StoredList {
    Counter<std::string> Text;
    // The member's name is part of the saved format: under another name, lists that are already
    // stored would be read as empty.
    const char* Member = "list";

    std::vector<T> Read() const {
        const std::string json = Text.Get();
        OrderedMap<std::string, std::vector<T>> object;
        if (Problems problems; !json.empty() && !ReadJson(json, object, problems)) {
            OrrivantLog::Log("OFFER", "LoadOffers exception: " + problems.Text());
            return {};
        }
        // Without stored text or without the member, the index operator creates an empty list.
        return object[Member];
    }
    // Doubled braces are literal ones in fmt, so a list with one name becomes {"list":["chest"]}.
    void Write(const std::vector<T>& list) const { Text.Set(fmt::format(R"({{"{}":{}}})", Member, WriteJson(list))); }
};

constexpr StoredList<Offer> LastOffers{{"orrivant_last_X_offers"}, "queue"};
constexpr StoredList<Offer> SessionLastOffers{MetaDataUtils::SessionLastXOffers, "queue"};
constexpr StoredList<FirstOfferTimestamp> StoredFirstTimestamps{{"orrivant_first_offer_timestamps"}};
constexpr StoredList<OfferCounts> StoredCounts{{"orrivant_offer_counts"}};
constexpr StoredList<std::string> StoredPurchases{{"orrivant_purchased_offers"}};

}  // namespace

OfferHistory::OfferHistory()
    : offerQueue(LastOffers.Read()),
      firstOfferTimestamps(StoredFirstTimestamps.Read()),
      offerCounts(StoredCounts.Read()),
      purchasedOffers(StoredPurchases.Read()) {}

void OfferHistory::AddOffer(Offer newOffer) {
    // The screen is dropped before the offer is copied to the queues, which are both stored and
    // sent with requests.
    newOffer.Template.reset();
    newOffer.TemplateFields.reset();
    for (std::vector<Offer>* queue : {&offerQueue, &sessionOfferQueue}) {
        // With ten offers in the queue the oldest goes first, so the new one makes it ten again.
        if (queue->size() >= OffersKept) queue->erase(queue->begin());
        queue->push_back(newOffer);
    }
    LastOffers.Write(offerQueue);
    SessionLastOffers.Write(sessionOfferQueue);
    IncreaseOfferCount(newOffer.OfferName);
}

void OfferHistory::IncreaseOfferCount(const std::string& offerName) {
    const auto known = std::ranges::find(offerCounts, offerName, &OfferCounts::Key);
    if (known == offerCounts.end()) {
        offerCounts.push_back({.Key = offerName, .Count = 1});
    } else {
        ++known->Count;
    }
    StoredCounts.Write(offerCounts);
}

void OfferHistory::AddFirstOffer(const Offer& offer, const std::string& triggerPoint) {
    const std::string key = offer.OfferName + "_" + triggerPoint;
    // The first timestamp of a pair stays: "chest" at "level_failed" has the key
    // "chest_level_failed", and later calls with it change and write nothing.
    if (std::ranges::find(firstOfferTimestamps, key, &FirstOfferTimestamp::Key) != firstOfferTimestamps.end()) return;
    firstOfferTimestamps.push_back({.Key = key, .Timestamp = offer.Timestamp});
    StoredFirstTimestamps.Write(firstOfferTimestamps);
}

void OfferHistory::AddPurchasedOffer(const std::string& offerName) {
    // An offer that is bought twice is listed twice.
    purchasedOffers.push_back(offerName);
    StoredPurchases.Write(purchasedOffers);
}

}  // namespace Orrivant
