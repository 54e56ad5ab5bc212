// Customers order dishes that are hidden on the map. Only an ordered dish can be found.
#pragma once

#include "ecs/entity.h"
#include "ecs/reactive.h"
#include "engine/canvas/widget.h"
#include "game/boosters/magnifying_glass/magnifying_glass.h"

struct ItemData;
struct JourneyCustomerData;

enum class JourneyOrderStatus { Idle, NewOrder, WaitingForOrder, OrderCanceled, OrderFinished };

// The order of one customer slot. Patience and served portions are written in place, without an event.
struct JourneyOrder {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "JourneyOrder", .Events = {{On::SelfAdded, 100}}};
    JourneyOrderStatus OrderStatus = JourneyOrderStatus::Idle;
    const JourneyCustomerData* CustomerData = nullptr;
    int RequiredOrderCount = 0, CurrentOrderCount = 0;
    const ItemData* OrderItemData = nullptr;
    Widget FlyingTarget;
    float CustomerPatiencePercentage = 1;  // from 1, full, to 0
    int PortionsInTheAir = 0;              // served, but not yet announced; patience stands still meanwhile
};
inline constexpr auto JourneyOrdersMatcher = All<JourneyOrder>().None<Destroyed>();

// The waiting order for this item whose customer has the least patience left, or null if there is none.
GameEntity OrderFor(GameEntity item);

namespace JourneyModeService {
// Serves the item to that customer. Returns false if nobody waits for it.
bool CollectItem(GameEntity item);
}  // namespace JourneyModeService

// Gives each idle slot a customer, who orders a dish that nobody else has claimed.
class JourneyHandleOrderSystem : public Reactive {
public:
    JourneyHandleOrderSystem();
};

// Shows the nearest dish that a customer waits for.
class JourneyMagnifyingGlassBehavior : public BaseMagnifyingGlassBehavior {
public:
    bool CanBeUsed() const override;

private:
    GameEntity FindHintTargetEntity() const override;
};
template <class F>
void Fields(F&, JourneyMagnifyingGlassBehavior&) {}
