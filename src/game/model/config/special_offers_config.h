// The starter, pro and almost-there offers. A section of content/config/Trovara.json.
#pragma once

#include <vector>

#include "base/records/asset_ref.h"

// Both are used only through references here, so their headers are not needed.
struct AlmostThereSpecialOfferConfiguration;
struct ExpirableSpecialOfferConfiguration;

// The numbers of finds at which an offer is shown, one after the other.
struct SpecialOfferItemsTriggers {
    // A record with one field, so in the JSON the list sits one level deeper: {"Triggers": [10,
    // 25]} and not [10, 25].
    std::vector<int> Triggers;
};

struct SpecialOffersConfig {
    bool SpecialOffersEnabled = false;
    // Spelled "Start", while the other fields of this offer say "Starter". The key in the JSON has
    // the same spelling, so both must change together.
    AssetRef<ExpirableSpecialOfferConfiguration> StartSpecialOfferConfiguration;
    AssetRef<ExpirableSpecialOfferConfiguration> ProSpecialOfferConfiguration;
    // The :: picks the global type, since the member takes over its name within the struct. This
    // offer has a type of its own, while the starter and pro offers share one.
    AssetRef<::AlmostThereSpecialOfferConfiguration> AlmostThereSpecialOfferConfiguration;
    int StarterSpecialOfferEnableAfterXItemsCollected = 0;
    int StarterSpecialOfferDurationSeconds = 0;
    SpecialOfferItemsTriggers StarterSpecialOfferItemsTriggers;
    int ProSpecialOfferEnableAfterXItemsCollected = 0;
    int ProSpecialOfferEnableAfterXMapsCompleted = 0;
    int ProSpecialOfferEnableAfterXMapAreaCompleted = 0;
    // The one fraction among these conditions; the others are whole numbers.
    float ProSpecialOfferEnableOverPayingThreshold = 0;
    // In seconds, like the starter offer's duration: one day is 86400.
    int ProSpecialOfferDurationSeconds = 0;
    SpecialOfferItemsTriggers ProSpecialOfferItemsTriggers;
    int AlmostThereSpecialOfferEnableAfterXItemsLeftToCompleteMap = 0;
    int AlmostThereSpecialOfferEnableAfterXIdleSeconds = 0;
    int AlmostThereSpecialOfferUserTarget = 0;
    bool StarterPacksInShopEnabled = false;
};

// Describes the nested record. The type of the second parameter decides between this overload and
// the one below, so SpecialOffersConfig can hold such triggers as ordinary fields.
template <class F>
void Fields(F& f, SpecialOfferItemsTriggers& t) {
    f("Triggers", t.Triggers);
}
template <class F>
void Fields(F& f, SpecialOffersConfig& c) {
    f("SpecialOffersEnabled", c.SpecialOffersEnabled).Under("Special Offers").Remote();
    // The three references to offers are the only fields here that are not marked Remote:
    // conditions, durations and switches can be tuned from outside, but not which offer record is
    // used.
    f("StartSpecialOfferConfiguration", c.StartSpecialOfferConfiguration);
    f("ProSpecialOfferConfiguration", c.ProSpecialOfferConfiguration);
    f("AlmostThereSpecialOfferConfiguration", c.AlmostThereSpecialOfferConfiguration);
    f("StarterSpecialOfferEnableAfterXItemsCollected", c.StarterSpecialOfferEnableAfterXItemsCollected).Remote();
    f("StarterSpecialOfferDurationSeconds", c.StarterSpecialOfferDurationSeconds).Remote();
    // The mark is on the record as a whole and not on its Triggers, so a remote value stands for
    // the complete list and not for a single number.
    f("StarterSpecialOfferItemsTriggers", c.StarterSpecialOfferItemsTriggers).Remote();
    f("ProSpecialOfferEnableAfterXItemsCollected", c.ProSpecialOfferEnableAfterXItemsCollected).Remote();
    f("ProSpecialOfferEnableAfterXMapsCompleted", c.ProSpecialOfferEnableAfterXMapsCompleted).Remote();
    f("ProSpecialOfferEnableAfterXMapAreaCompleted", c.ProSpecialOfferEnableAfterXMapAreaCompleted).Remote();
    f("ProSpecialOfferEnableOverPayingThreshold", c.ProSpecialOfferEnableOverPayingThreshold).Remote();
    f("ProSpecialOfferDurationSeconds", c.ProSpecialOfferDurationSeconds).Remote();
    f("ProSpecialOfferItemsTriggers", c.ProSpecialOfferItemsTriggers).Remote();
    f("AlmostThereSpecialOfferEnableAfterXItemsLeftToCompleteMap",
      c.AlmostThereSpecialOfferEnableAfterXItemsLeftToCompleteMap)
        .Remote();
    f("AlmostThereSpecialOfferEnableAfterXIdleSeconds", c.AlmostThereSpecialOfferEnableAfterXIdleSeconds).Remote();
    f("AlmostThereSpecialOfferUserTarget", c.AlmostThereSpecialOfferUserTarget).Remote();
    f("StarterPacksInShopEnabled", c.StarterPacksInShopEnabled).Remote();
}
