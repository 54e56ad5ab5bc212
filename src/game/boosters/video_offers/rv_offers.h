// A card of the items list offers to find an item for a rewarded video: the last one of its group, or on an event map
// any one, once in a level. The systems here request an offer, and the card creates its entity and view.
#pragma once

#include <string>
#include <vector>

#include "base/core/clock.h"
#include "ecs/contexts.h"
#include "ecs/feature.h"
#include "engine/canvas/widget.h"

// On a found item, or on the entity of a card.
struct RequestRvOfferForCollectedItem {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "RequestRvOfferForCollectedItem", .Events = {{On::Added, 173}}};
};

// These four are on the entity of an offer.
struct RvOfferForCollectedItem {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "RvOfferForCollectedItem", .Events = {{On::SelfRemoved, 175}}};
    std::string ItemId, ItemName;
};
// Removing it withdraws the offer.
struct RvOfferButtonCountdown {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "RvOfferButtonCountdown", .Events = {{On::SelfRemoved, 174}}};
    float Value = 0;  // seconds left
};
// Stops the countdown for good.
struct RvOfferClicked {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "RvOfferClicked"};
};
struct ItemCollectedWithRv {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "ItemCollectedWithRv"};
};

// The offers that the level of an event has made, and when that level started, in UTC.
struct TotalRvCollectOfferCountInLevel {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "TotalRvCollectOfferCountInLevel", .Unique = true, .EndsWithMap = true};
    int Value = 0;
};
struct TimeLimitedEventStageStartedTime {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "TimeLimitedEventStageStartedTime", .Unique = true, .EndsWithMap = true};
    DateTime Value;
};

bool IsRvOfferButtonFeatureActive();
void ActivateRvOfferForAnItem(GameEntity item);
bool IsOnEventMap();
std::vector<std::string> OfferedItemIds();

// A video that is watched to its end finds the item, also if the offer has gone meanwhile. One that fails
// withdraws the offer; after one that is skipped the offer stays.
void WatchVideoForRvOffer(GameEntity offer, Widget button);

class RvOfferButtonFeature : public Feature {
public:
    RvOfferButtonFeature();
};
