#include "game/modes/journey/orders.h"

#include "ecs/contexts.h"
#include "game/map/item_records.h"

GameEntity OrderFor(GameEntity item) {
    const ItemDataRecord* wanted = item.Find<ItemDataRecord>();
    GameEntity next;
    for (const GameEntity slot : The<GameContext>().Group(All<JourneyOrder>().None<Destroyed>())) {
        const JourneyOrder& order = slot.Get<JourneyOrder>();
        if (order.OrderStatus != JourneyOrderStatus::WaitingForOrder || !wanted) continue;
        if (order.OrderItemData != wanted->Value) continue;
        const float patience = order.CustomerPatiencePercentage;
        if (!next || patience < next.Get<JourneyOrder>().CustomerPatiencePercentage) next = slot;
    }
    return next;
}

bool ServeOrder(GameEntity item) {
    const GameEntity slot = OrderFor(item);
    if (!slot) return false;
    JourneyOrder order = slot.Get<JourneyOrder>();
    if (++order.CurrentOrderCount >= order.RequiredOrderCount) order.OrderStatus = JourneyOrderStatus::OrderFinished;
    slot.Replace(order);
    return true;
}
