// Customers who order things that are hidden on the map. Only what somebody waits for can be found.
#pragma once

#include "ecs/entity.h"
#include "engine/scene/object.h"

struct ItemData;
struct JourneyCustomerData;

enum class JourneyOrderStatus { Idle, NewOrder, WaitingForOrder, OrderCanceled, OrderFinished };

struct JourneyOrder {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "JourneyOrder", .Events = {{On::SelfAdded, 100}}};
    JourneyOrderStatus OrderStatus = JourneyOrderStatus::Idle;
    const JourneyCustomerData* CustomerData = nullptr;
    int RequiredOrderCount = 0, CurrentOrderCount = 0;
    const ItemData* OrderItemData = nullptr;
    ObjectRef FlyingTarget;
    float CustomerPatiencePercentage = 1;  // from 1, full, to 0
};

// Of the customer with the least patience left; null where nobody waits for it.
GameEntity OrderFor(GameEntity item);

// Finds the item for that customer; false where nobody waits.
bool ServeOrder(GameEntity item);
