// What lies about on a map besides its items: whoever taps it has it.
#pragma once

#include "ecs/row.h"

struct ConsumableData;

struct CollectableConsumable {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "TrovaraCollectableConsumable", .Events = {{On::Added, 192}}};
    const ConsumableData* Data = nullptr;
    int Amount = 0;
};

struct HiddenCoin {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "HiddenCoin"};
};
