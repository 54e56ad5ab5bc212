#include "ecs/reactive.h"

static std::vector<ecs::Watch> Watched(ecs::World& world, const std::vector<ecs::Trigger>& triggers) {
    std::vector<ecs::Watch> watched;
    for (const ecs::Trigger& trigger : triggers) {
        watched.push_back({&world.Group(trigger.Matcher), trigger.Enters, trigger.Leaves});
    }
    return watched;
}

Reactive::Reactive(ecs::World& world, const std::vector<ecs::Trigger>& triggers)
    : world(world), collector(Watched(world, triggers)) {}

void Reactive::Execute() {
    std::vector<ecs::Entry> batch = collector.Take();
    execute(batch);
    collector.GiveBack(std::move(batch));
}
