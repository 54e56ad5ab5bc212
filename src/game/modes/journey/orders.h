// Customers order items that are hidden on the map. Only an ordered item can be found.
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

// The order for this item whose customer has the least patience left, or null if there is none.
GameEntity OrderFor(GameEntity item);

// Counts the item towards that customer's order. Returns false where nobody waits for it.
bool ServeOrder(GameEntity item);
