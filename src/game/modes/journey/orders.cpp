/*
 * Hands out the customers' orders and serves them with the dishes that the player finds. TakeOrder
 * gives an idle slot a customer and a dish, after counting what the other slots' claims leave on
 * the map. A find goes through OrderFor to the least patient customer; CollectItem counts it at
 * once by writing into the order, and half a second later AnnouncePortion replaces the order so
 * that listeners hear of it. The magnifying glass asks the same OrderFor, so it points at what can
 * be served.
 */
#include "game/modes/journey/orders.h"

#include <algorithm>

#include "app/config/config.h"
#include "base/math/random.h"
#include "engine/scene/camera.h"
#include "engine/tween/tween.h"
#include "game/level/hud/flying_elements.h"
#include "game/map/camera/camera_service.h"
#include "game/map/loading/custom_level_provider.h"
#include "game/map/nearest_items.h"
#include "game/model/items/item_data.h"
#include "game/modes/journey/journey_config.h"
#include "game/modes/journey/journey_service.h"

using enum JourneyOrderStatus;

namespace {

constexpr double ServingSeconds = 0.5;

struct Supply {
    const ItemData* Dish;
    int Free;
};

// The dishes on the map that no order has claimed yet.
std::vector<Supply> FreeSupply() {
    std::vector<Supply> supply;
    const auto add = [&](const ItemData* dish, int count) {
        const auto known = std::ranges::find(supply, dish, &Supply::Dish);
        (known == supply.end() ? supply.emplace_back(dish, 0) : *known).Free += count;
    };
    for (const GameEntity item : ItemsToFindOnUnlockedAreas()) add(item.Get<ItemDataRecord>().Value, 1);
    for (const GameEntity slot : Game().Group(JourneyOrdersMatcher)) {
        const JourneyOrder& order = slot.Get<JourneyOrder>();
        if (order.OrderStatus != NewOrder && order.OrderStatus != WaitingForOrder) continue;
        // The unserved rest of an order stays claimed, so it is added as a negative number. With 5
        // soups still on the map and an order for 3 of which 1 is served, 5 + (1 - 3) leaves 3
        // free.
        add(order.OrderItemData, order.CurrentOrderCount - order.RequiredOrderCount);
    }
    // A dish can come out at zero or below here, and TakeOrder needs at least 1 free for its
    // random range.
    std::erase_if(supply, [](const Supply& dish) { return dish.Free <= 0; });
    return supply;
}

bool IsIdle(GameEntity slot) {
    const JourneyOrder* order = slot.Find<JourneyOrder>();
    return order && order->OrderStatus == Idle && !slot.Has<Destroyed>();
}

// Those who are not at the counter already, or else all of them.
std::vector<const JourneyCustomerData*> NextCustomers() {
    const auto all = Config<JourneyModeConfig>().JourneyCustomerDataList.GetUnlockedJourneyCustomerDatas(
        JourneyModeService::TotalIndexOf(JourneyModeService::CurrentDay()));
    std::vector<const JourneyCustomerData*> absent = all;
    for (const GameEntity slot : Game().Group(JourneyOrdersMatcher)) {
        const JourneyOrder& order = slot.Get<JourneyOrder>();
        // A finished or cancelled order still keeps its customer at the counter.
        if (order.OrderStatus != Idle) std::erase(absent, order.CustomerData);
    }
    return absent.empty() ? all : absent;
}

// The supply is counted anew for this slot, so slots that turn idle together do not claim the same
// portions. With nothing to order, the slot stays idle.
void TakeOrder(GameEntity slot) {
    const std::vector<Supply> supply = FreeSupply();
    const std::vector<const JourneyCustomerData*> customers = NextCustomers();
    if (supply.empty() || customers.empty()) return;
    RandomService& random = The<RandomServices>().Game;
    const Supply& chosen = random.Element(supply);
    const int count = random.Int(1, chosen.Free);  // never all of them, unless there is only one
    // The fresh record starts with nothing served and full patience. The flying target is carried
    // over, because it belongs to the slot and not to the order.
    slot.Replace(JourneyOrder{.OrderStatus = NewOrder,
                              .CustomerData = random.Element(customers),
                              .RequiredOrderCount = count,
                              .OrderItemData = chosen.Dish,
                              .FlyingTarget = slot.Get<JourneyOrder>().FlyingTarget});
}

void FlyToCustomer(GameEntity item, const JourneyOrder& order) {
    FlyingElementInfo info = FlyingItem(*order.OrderItemData);
    info.StartInWorld = item.Get<Position3>().Value.XY();
    info.Target = order.FlyingTarget;
    info.ShowTrail = true;
    info.PlayScaleDownAnim = true;
    info.ScaleDownDelay = info.ScaleDownAnimDuration = 0.2f;
    SpawnFlyingItem(order.OrderItemData->Id, std::move(info));
}

// Runs after the flight, when the slot may be gone. Replacing the whole order raises the event
// that the in-place writes of CollectItem do not, and it refills the patience.
void AnnouncePortion(GameEntity slot) {
    if (!slot || slot.Has<Destroyed>()) return;
    JourneyOrder order = slot.Get<JourneyOrder>();
    --order.PortionsInTheAir;
    order.CustomerPatiencePercentage = 1;
    slot.Replace(order);
}

}  // namespace

GameEntity OrderFor(GameEntity item) {
    const ItemDataRecord* wanted = item.Find<ItemDataRecord>();
    if (!wanted) return {};
    GameEntity next;
    for (const GameEntity slot : Game().Group(JourneyOrdersMatcher)) {
        const JourneyOrder& order = slot.Get<JourneyOrder>();
        if (order.OrderStatus != WaitingForOrder || order.OrderItemData != wanted->Value) continue;
        const float patience = order.CustomerPatiencePercentage;
        // The comparison is strict, so of two equally impatient customers the one met first is
        // served.
        if (!next || patience < next.Get<JourneyOrder>().CustomerPatiencePercentage) next = slot;
    }
    return next;
}

bool JourneyModeService::CollectItem(GameEntity item) {
    const GameEntity slot = OrderFor(item);
    if (!slot) return false;
    JourneyOrder& order = slot.Get<JourneyOrder>();
    // The order is finished when its last portion is taken, not when it lands, so OrderFor sends
    // no further dish here during the flight. With 2 wanted, the first find leaves it waiting and
    // the second finishes it.
    if (++order.CurrentOrderCount >= order.RequiredOrderCount) order.OrderStatus = OrderFinished;
    ++order.PortionsInTheAir;
    OnJourneyItemCollected(*order.OrderItemData);
    FlyToCustomer(item, order);
    The<Tweens>().After(MapLife(), ServingSeconds, [slot] { AnnouncePortion(slot); }).On(Time::Real);
    return true;
}

JourneyHandleOrderSystem::JourneyHandleOrderSystem() : Reactive(Added<JourneyOrder>(), IsIdle, TakeOrder) {}

bool JourneyMagnifyingGlassBehavior::CanBeUsed() const {
    for (const GameEntity slot : Game().Group(JourneyOrdersMatcher)) {
        if (slot.Get<JourneyOrder>().OrderStatus == WaitingForOrder) return true;
    }
    return false;
}

GameEntity JourneyMagnifyingGlassBehavior::FindHintTargetEntity() const {
    const auto isOrdered = [](GameEntity item) { return bool(OrderFor(item)); };
    const std::vector<GameEntity> nearest =
        GetNearestCollectables(MapCamera().Owner().WorldPosition(), {.Filter = isOrdered});
    return nearest.empty() ? GameEntity() : nearest.front();
}
