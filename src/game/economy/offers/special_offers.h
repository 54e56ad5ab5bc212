// The special offers: Starter and Pro (expirable_offers.h), and the almost-there offer. That one opens at most once in
// each world, for a player who is stuck on the last items of a map and has no booster to find them with.
#pragma once

#include <vector>

#include "base/core/predicate.h"
#include "base/records/asset_ref.h"
#include "ecs/feature.h"
#include "ecs/row.h"

struct AudioClip;
struct DebugPage;
struct Picture;
struct ProductData;

enum class AlmostThereSpecialOfferUserTarget { Payers = 0, NonPayers = 1, All = 2 };

struct AlmostThereSpecialOfferConfiguration {
    AssetRef<Picture> HeaderImage;
    std::string PackName = "Amazing Pack";  // the key of a text
    AssetRef<AudioClip> StartSound;
    std::vector<AssetRef<ProductData>> Products, ExperimentProducts;  // each popup offers the next one
};

struct AlmostThereSpecialOfferUserData {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "AlmostThereSpecialOfferUserData", .Unique = true};
    int CurrentRotatingProductIndex = 0;
    std::vector<int> MapsAlreadySeenOn;  // indexes into TrovaraConfig::Worlds
};

struct AlmostThereSpecialOfferStartPredicates {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "TrovaraAlmostThereSpecialOfferStartPredicates",
                                  .Record = "Trovara.AlmostThereSpecialOfferStartPredicatesComponent"};
    std::vector<Predicate> Predicates;
};

const ProductData* NextAlmostThereProduct();  // null if the list is empty

DebugPage SpecialOffersCheats();

class SpecialOffersFeature : public Feature {
public:
    SpecialOffersFeature();
};

template <class F>
void Fields(F& f, AlmostThereSpecialOfferConfiguration& c) {
    f("HeaderImage", c.HeaderImage);
    f("PackName", c.PackName);
    f("StartSound", c.StartSound);
    f("Products", c.Products);
    f("ExperimentProducts", c.ExperimentProducts);
}
