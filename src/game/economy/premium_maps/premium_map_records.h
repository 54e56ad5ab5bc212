// The records of premium maps: worlds that are earned with items or bought.
#pragma once

#include "base/core/clock.h"
#include "ecs/row.h"

enum class MapPurchaseMethod;
struct ConsumableCurrencyData;
struct PremiumMapData;

// Set once the player has found enough; it is never cleared.
struct PremiumMapFeatureActive {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "PremiumMapFeatureActive", .Unique = true, .Events = {{On::Added, 158}}};
};

enum class PremiumItemReceivedReason { Collected, RewardedVideo };

struct PremiumItemReceived {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "PremiumItemReceived",
                                  .Events = {{On::Added, 156}},
                                  .Cleanup = {Ends::Entity, 37}};
    const ConsumableCurrencyData* PremiumItemData = nullptr;
    PremiumItemReceivedReason Reason = {};
};

// The span of the configured sale in UTC. It is absent if there is no sale or its dates cannot be read.
struct PremiumMapSaleSpan {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "PremiumMapSaleSpan", .Unique = true};
    DateTime Start, End;
};

// Makes all premium cards show their discount.
struct PremiumMapSale {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "PremiumMapSale", .Events = {{On::Added, 159}}, .Cleanup = {Ends::Entity, 89}};
};

// --- on the entities of popups and banners

struct PremiumMap {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "PremiumMap", .Events = {{On::Added, 157}}};
    const PremiumMapData* Data = nullptr;
};
// The popup sells the map.
struct PremiumMapIAPPop {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "PremiumMapIAPPop"};
};
// The sale opened the popup, not the player.
struct PremiumMapSaleTriggeredPopUp {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "PremiumMapSaleTriggeredPopUp"};
};
struct PremiumMapUnlockMethod {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "PremiumMapUnlockMethod"};
    MapPurchaseMethod Method = {};
};
