/*
 * Makes the offers known to the rest of the program and prints their state as JSON. RegisterOffers
 * enters the asset folders, the remote configuration, the shared popup and button, the debug pages
 * and the print function. PrintOffers gathers its values from the services and records of the
 * separate offers when it is called, and changes none of them itself.
 */
#include "game/economy/offers/register.h"

#include <nlohmann/json.hpp>

#include "app/config/config.h"
#include "app/startup/registry.h"
#include "base/core/enums.h"
#include "ecs/contexts.h"
#include "game/economy/offers/expirable_offers.h"
#include "game/economy/offers/helper_currency_offers.h"
#include "game/economy/offers/special_offers.h"
#include "game/economy/offers/starter_pack.h"
#include "game/economy/offers/time_limited_offers.h"
#include "ui/texts/durations.h"

namespace {

using Json = nlohmann::json;

// No time left and a negative time both give 0. A started second counts as a whole one, so a
// running offer does not show 0 before its time is up.
int SecondsOf(std::optional<TimeSpan> left) {
    return SecondsRoundedUp(std::max(left.value_or(TimeSpan{}), TimeSpan{}));
}

std::string PrintOffers() {
    const GameContext& game = Game();
    // Without a loaded game there is no record to read, so the answer is an empty object.
    if (!game.Has<StarterPackStateRecord>()) return "{}";

    Json expirable = Json::object(), timeLimited = Json::object();
    for (const ExpirableSpecialOfferType type : ExpirableOfferTypes) {
        const std::optional<TimeSpan> left = ExpirableSpecialOffersLogicService::TryGetActiveOfferTimeLeft(type);
        // An offer without a further trigger prints null, which differs from a trigger of 0.
        const std::optional<int> trigger =
            ExpirableSpecialOffersTriggersLogicService::TryGetItemsCollectedTrigger(type);
        const ExpirableSpecialOfferUserData saved =
            ExpirableSpecialOffersUserDataService::GetExpirableOfferUserData(type);
        // "running" means that a time left exists, so it and "secondsLeft" come from the same
        // reading and cannot contradict each other.
        expirable[std::string(NameOf(type))] = {{"running", left.has_value()},
                                                {"secondsLeft", SecondsOf(left)},
                                                {"trigger", trigger ? Json(*trigger) : Json()},
                                                {"counted", saved.ItemsCollectedTowardsTrigger},
                                                {"bought", saved.Bought}};
    }
    for (const AssetRef<TimeLimitedOfferData>& offer : Config<TrovaraTimeLimitedOfferConfig>().TimeLimitedOffers) {
        const std::optional<TimeSpan> left = TimeLimitedOfferService::TimeLeft(*offer);
        timeLimited[offer->Id] = {
            {"running", left.has_value()}, {"secondsLeft", SecondsOf(left)}, {"bought", offer->IsBought()}};
    }
    // Null if the rotation has no products; the id is then printed as an empty text.
    const ProductData* next = NextAlmostThereProduct();
    return Json{{"starterPack",
                 {{"state", NameOf(game.Get<StarterPackStateRecord>().Value)},
                  {"secondsLeft", SecondsOf(StarterPackTimeLeft())}}},
                {"expirable", expirable},
                {"timeLimited", timeLimited},
                {"almostThere",
                 {{"nextProduct", next ? next->Id : ""},
                  {"seenOn", game.Get<AlmostThereSpecialOfferUserData>().MapsAlreadySeenOn}}},
                {"buttons", ShownOfferButtonsCount()}}
        .dump();
}

}  // namespace

// The concrete types of products and of time-limited offers are added as kinds of their base type,
// since other code holds them through references to ProductData and TimeLimitedOfferData.
void RegisterOffers(Registry& registry) {
    registry.AddAsset<StarterPackData>("offers/starter-packs");
    registry.AddAssetKind<StarterPackProductData, ProductData>("offers/starter-pack-products");
    registry.AddAsset<ExpirableSpecialOfferConfiguration>("offers/expirable");
    registry.AddAsset<AlmostThereSpecialOfferConfiguration>("offers/almost-there");
    registry.AddAsset<TimeLimitedOfferConfigData>("offers/time-limited-packs");
    registry.AddAssetKind<TimeLimitedOfferBlackFridayData, TimeLimitedOfferData>("offers/black-friday");
    registry.AddConfig<TrovaraTimeLimitedOfferConfig>("TrovaraTimeLimitedOffer");
    RegisterHelperCurrencyOffers(registry);
    RegisterOfferViews(registry);
    // The play tests read this print through paths such as offers.starterPack.state, so the name
    // and the JSON keys have to change together with them.
    registry.AddPrint("offers", PrintOffers);
    registry.AddDebugPage(StarterPackPage);
    registry.AddDebugPage(SpecialOffersCheats);
}
