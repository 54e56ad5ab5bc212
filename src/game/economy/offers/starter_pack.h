// The starter pack: one period after the compass tutorial, in which a pack that also removes the ads is on offer. Its
// times are in UTC.
#pragma once

#include <optional>

#include "base/core/clock.h"
#include "ecs/feature.h"
#include "ecs/row.h"
#include "game/economy/no_ads/no_ads_products.h"

struct DebugPage;

// The numbers are saved. Nothing enters Purchased: a purchase removes the ads, which makes the pack Unavailable.
enum class StarterPackState { Unavailable = 0, Available = 1, Purchased = 2, Expired = 3 };

struct StarterPackStateRecord {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "StarterPackState",
                                  .Unique = true,
                                  .Events = {{On::Added, 236}, {On::Removed, 237}}};
    StarterPackState Value = StarterPackState::Unavailable;
};
struct StarterPackEndDateTime {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "StarterPackEndDateTime", .Unique = true};
    DateTime Value;  // tick 0 until the offer starts
};
// The popup opens by itself only after this time.
struct StarterPackNextOfferTime {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "StarterPackNextOfferTime", .Unique = true};
    DateTime Value;
};

struct StarterPackData {
    TimeSpan OfferDuration{}, OfferReminderFrequenncy{};
    AssetRef<ProductData> Product;
    AssetRef<Picture> HeaderImage;

    bool IsUnlocked() const;
    bool IsAvailable() const;
};

struct StarterPackProductData : NoAdsProductData {
    void Grant() const override;
};

const ProductData* StarterPackProduct();
std::optional<TimeSpan> StarterPackTimeLeft();  // nothing unless the pack is on offer
void ShowStarterPackPopup();

DebugPage StarterPackPage();

// It must stand after the feature that loads CompassTutorialComplete.
class StarterPackFeature : public Feature {
public:
    StarterPackFeature();
};

template <class F>
void Fields(F& f, StarterPackData& d) {
    f("OfferDuration", d.OfferDuration);
    f("OfferReminderFrequenncy", d.OfferReminderFrequenncy);
    f("Product", d.Product);
    f("HeaderImage", d.HeaderImage);
}
template <class F>
void Fields(F& f, StarterPackProductData& p) {
    Fields(f, static_cast<ProductData&>(p));
}
