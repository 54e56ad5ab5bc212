// The extra items that a hunt frenzy adds to a map.
#pragma once

#include "ecs/row.h"

struct HuntFrenzyEventData;
struct HuntFrenzyQuestData;

// Create it together with the map's FallbackHintTarget, so that hints can point at the thing.
struct HuntFrenzyCollectableItem {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "HuntFrenzyCollectableItem"};
    const HuntFrenzyQuestData* QuestData = nullptr;
    const HuntFrenzyEventData* EventData = nullptr;
};
