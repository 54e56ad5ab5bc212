// A system that runs only when entities change:
//
//     HomeSystem::HomeSystem()
//         : Reactive(Added<HomeRequest>(), [this](GameEntity request) { GoHome(request.Get<HomeRequest>()); }) {}
//
// It collects changes from its construction on. When it executes it gets each changed entity once, in the order of
// first change; changes made meanwhile wait for the next run. Combine triggers with |: Added<Coins>() |
// Removed<Offer>()
#pragma once

#include <concepts>
#include <functional>
#include <span>
#include <utility>
#include <vector>

#include "ecs/contexts.h"
#include "ecs/subscriptions.h"

namespace ecs {

// Fires for entities that begin (added) or cease (removed) to match. Replacing a matched record counts as both.
struct Trigger {
    const TypeList& Matcher;
    bool Enters, Leaves;
};
template <int contexts>
struct Triggers {
    static constexpr int Contexts = contexts;  // a mask of the contexts that all the records belong to
    std::vector<Trigger> All;
};

template <Record... T>
Triggers<Types<T...>::Contexts> TriggersOf(Added<T...>) {
    return {{{TypeListOf<Types<T...>, Types<>, Types<>>, true, false}}};
}
template <Record... T>
Triggers<Types<T...>::Contexts> TriggersOf(Removed<T...>) {
    return {{{TypeListOf<Types<T...>, Types<>, Types<>>, false, true}}};
}
template <int contexts>
Triggers<contexts> TriggersOf(Triggers<contexts> triggers) {
    return triggers;
}
template <class T>
concept Triggering = requires(T trigger) { TriggersOf(trigger); };

// Deduces the context from the callback's parameter, among the contexts of the triggers' records.
template <int contexts, class Run, int bit = static_cast<int>(In::Input)>
constexpr In ContextFor() {
    using Entity = ecs::Entity<static_cast<In>(bit)>;
    static_assert(bit != 0, "the run takes an entity of the context its triggers belong to, or a span of them");
    if constexpr ((contexts & bit) && (std::invocable<Run&, Entity> || std::invocable<Run&, std::span<const Entity>>)) {
        return static_cast<In>(bit);
    } else {
        return ContextFor<contexts, Run, bit / 2>();
    }
}

}  // namespace ecs

template <ecs::Triggering A, ecs::Triggering B>
auto operator|(A a, B b) {
    const auto first = ecs::TriggersOf(a);
    const auto second = ecs::TriggersOf(b);
    ecs::Triggers<decltype(first)::Contexts& decltype(second)::Contexts> joined{first.All};
    for (const ecs::Trigger& trigger : second.All) joined.All.push_back(trigger);
    return joined;
}

class Reactive {
public:
    // `run` takes one entity, or a span of all of them. Without a filter, an entity is passed only if its trigger still
    // holds: it has the record that was added, or lacks the one that was removed.
    template <ecs::Triggering T, class Run>
    Reactive(T trigger, Run run)
        : Reactive(trigger, [this](ecs::Handle entity) { return collector.StillHolds(entity.Id()); }, std::move(run)) {}

    template <ecs::Triggering T, class Filter, class Run>
    Reactive(T trigger, Filter filter, Run run)
        : Reactive(The<ecs::ContextType<Context<T, Run>>>().Home(), ecs::TriggersOf(trigger).All) {
        using Entity = ecs::Entity<Context<T, Run>>;
        // The list is kept from run to run, so that a run allocates nothing.
        execute = [this, filter, run, kept = std::vector<Entity>()](std::span<const ecs::Entry> batch) mutable {
            std::vector<Entity> entities = std::exchange(kept, {});  // a run may execute this system again
            entities.clear();
            for (ecs::Entry entry : batch) {
                if (filter(Entity(world, entry))) entities.emplace_back(world, entry);
            }
            if constexpr (std::invocable<Run&, Entity>) {
                ForEach(entities.size(), [&](std::size_t i) { run(entities[i]); });
            } else {
                if (!entities.empty()) run(std::span<const Entity>(entities));
            }
            kept = std::move(entities);
        };
    }

    void Execute();
    void SleepAs(ecs::Wakeable& sleeper) { collector.SetWakeTarget(sleeper); }

private:
    template <class T, class Run>
    static constexpr In Context = ecs::ContextFor<decltype(ecs::TriggersOf(T()))::Contexts, Run>();

    Reactive(ecs::World& world, const std::vector<ecs::Trigger>& triggers);
    // Runs every index even if some throw, then rethrows the first exception.
    static void ForEach(std::size_t count, const std::function<void(std::size_t)>& run);

    ecs::World& world;
    ecs::Collector collector;
    std::function<void(std::span<const ecs::Entry>)> execute;
};
