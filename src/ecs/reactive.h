// A system that sleeps until something changes:
//
//     HomeSystem::HomeSystem()
//         : Reactive(Added<HomeRequest>(), [this](GameEntity request) { GoHome(request.Get<HomeRequest>()); }) {}
//
// It collects from its construction on. On its turn it gets each changed entity once, in order of the first change;
// what changes meanwhile waits for the next turn. Several triggers are joined by |: Added<Coins>() | Removed<Offer>()
#pragma once

#include <concepts>
#include <functional>
#include <span>
#include <utility>
#include <vector>

#include "ecs/contexts.h"
#include "ecs/subscriptions.h"

namespace ecs {

// Waits for entities that come to match (added) or cease to (removed). Replacing a record they are matched by counts as
// both.
template <int contexts>
struct Triggers {
    struct Wait {
        const TypeList& Matcher;
        bool Enters, Leaves;
    };
    std::vector<Wait> Waits;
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
concept Trigger = requires(T trigger) { TriggersOf(trigger); };

template <class Run, In context>
concept RunsOver = std::invocable<Run&, Entity<context>> || std::invocable<Run&, std::span<const Entity<context>>>;

// The context whose entities the run takes, out of those that know the triggers' records.
template <int contexts, class Run, int bit = static_cast<int>(In::Input)>
constexpr In HomeOf() {
    static_assert(bit != 0, "the run takes an entity of the context its triggers belong to, or a span of them");
    if constexpr ((contexts & bit) != 0 && RunsOver<Run, static_cast<In>(bit)>) {
        return static_cast<In>(bit);
    } else {
        return HomeOf<contexts, Run, bit / 2>();
    }
}

}  // namespace ecs

template <ecs::Trigger A, ecs::Trigger B>
auto operator|(A a, B b) {
    auto joined = ecs::TriggersOf(a);
    for (const auto& wait : ecs::TriggersOf(b).Waits) joined.Waits.push_back({wait.Matcher, wait.Enters, wait.Leaves});
    return joined;
}

class Reactive {
public:
    // The run takes an entity, or all of them at once as a span. Without a filter an entity counts while what it was
    // collected for still holds: it has the record that was added, or lacks the one that was removed.
    template <ecs::Trigger T, class Run>
    Reactive(T trigger, Run run) : Reactive(trigger, nullptr, std::move(run)) {}

    template <ecs::Trigger T, class Filter, class Run>
    Reactive(T trigger, Filter filter, Run run)
        : Reactive(ecs::TriggersOf(trigger), std::move(filter), std::move(run), 0) {}

    void Execute() {
        std::vector<ecs::Entry> batch = collector.Collected.Take();
        execute(batch);
        collector.Collected.GiveBack(std::move(batch));
    }
    const ecs::Changes& Waiting() const { return collector.Collected; }

private:
    template <int contexts, class Filter, class Run>
    Reactive(const ecs::Triggers<contexts>& triggers, Filter filter, Run run, int)
        : world(The<ecs::ContextType<ecs::HomeOf<contexts, Run>()>>().Home()), collector(WatchesOf(triggers)) {
        using Entity = ecs::Entity<ecs::HomeOf<contexts, Run>()>;
        execute = [this, filter, run](std::span<const ecs::Entry> batch) mutable {
            std::vector<Entity> entities;
            for (ecs::Entry entry : batch) {
                const Entity entity(world, entry);
                if (Counts(filter, entity)) entities.push_back(entity);
            }
            if (entities.empty()) return;
            if constexpr (std::invocable<Run&, Entity>) {
                for (Entity entity : entities) run(entity);
            } else {
                run(std::span<const Entity>(entities));
            }
        };
    }

    template <class Filter, class Entity>
    bool Counts(Filter& filter, Entity entity) const {
        if constexpr (std::same_as<Filter, std::nullptr_t>) {
            return collector.StillHolds(entity.Place());
        } else {
            return filter(entity);
        }
    }

    template <int contexts>
    std::vector<ecs::Watch> WatchesOf(const ecs::Triggers<contexts>& triggers) {
        std::vector<ecs::Watch> watches;
        for (const auto& wait : triggers.Waits)
            watches.push_back({&world.Group(wait.Matcher), wait.Enters, wait.Leaves});
        return watches;
    }

    ecs::World& world;
    ecs::Collector collector;
    std::function<void(std::span<const ecs::Entry>)> execute;
};
