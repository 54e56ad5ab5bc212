/*
 * Collects the entities that match a system's triggers and hands them to `execute` in batches. The
 * batch is a local vector, so what `execute` itself causes to be collected is kept apart from it.
 */
#include "ecs/reactive.h"

#include <exception>

static std::vector<ecs::Watch> Watched(ecs::World& world, const std::vector<ecs::Trigger>& triggers) {
    std::vector<ecs::Watch> watched;
    for (const ecs::Trigger& trigger : triggers) {
        watched.push_back({&world.Group(trigger.Matcher), trigger.Enters, trigger.Leaves});
    }
    return watched;
}

Reactive::Reactive(ecs::World& world, const std::vector<ecs::Trigger>& triggers)
    : world(world), collector(Watched(world, triggers)) {}

// A failing item does not stop the later ones; the first exception is rethrown after the last
// item.
void Reactive::ForEach(std::size_t count, const std::function<void(std::size_t)>& run) {
    std::exception_ptr failure;
    for (std::size_t i = 0; i < count; ++i) {
        try {
            run(i);
        } catch (...) {
            if (!failure) failure = std::current_exception();
        }
    }
    if (failure) std::rethrow_exception(failure);
}

void Reactive::Execute() {
    std::vector<ecs::Entry> batch = collector.Take();
    execute(batch);
    collector.GiveBack(std::move(batch));
}
