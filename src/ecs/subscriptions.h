// Subscriptions to entity events. Views and services keep one as a member; destroying it unsubscribes them.
//
//     subscriptions.On<Added<CameraZoomTarget>>(game, [this](const CameraZoomTarget& target) { ... });
//     subscriptions.On<SelfRemoved<AreaLocked>>(area, [this] { LiftClouds(); });
//
// Listeners are called in the frame's event step, once per changed entity, with the record's current value. A listener
// may take no parameter, the entity, the record, or the entity and the record.
#pragma once

#include <concepts>
#include <memory>
#include <new>
#include <type_traits>
#include <utility>

#include "base/tasks/scope.h"
#include "ecs/contexts.h"
#include "ecs/places.h"

// Changes of any entity. A trigger of a reactive system may name several records, which the entity must all have.
template <ecs::Record T, ecs::Record... More>
struct Added {
    using Record = T;
    static constexpr On Change = On::Added;
};
template <ecs::Record T, ecs::Record... More>
struct Removed {
    using Record = T;
    static constexpr On Change = On::Removed;
};
// Changes of one given entity.
template <ecs::Record T>
struct SelfAdded {
    using Record = T;
    static constexpr On Change = On::SelfAdded;
};
template <ecs::Record T>
struct SelfRemoved {
    using Record = T;
    static constexpr On Change = On::SelfRemoved;
};
// Notices delivered immediately, not in the event step: any entity was created, or the given entity was destroyed.
struct Created {
    static constexpr int Place = ecs::World::CreatedPlace;
};
struct Gone {
    static constexpr int Place = ecs::World::GonePlace;
};

namespace ecs {

template <class E>
concept Notice = requires { E::Place; };

template <class E>
concept OfOneEntity =
    std::same_as<E, Gone> || requires { requires E::Change == On::SelfAdded || E::Change == On::SelfRemoved; };

}  // namespace ecs

class Subscriptions final : Bound {
public:
    Subscriptions() = default;
    // Unsubscribes when the scope ends, and ignores later calls to On.
    explicit Subscriptions(Scope& scope) : isOver(!BindTo(scope)) {}

    // The subscription also ends when the holder is destroyed. For Added and Removed, any entity of the context will
    // do.
    template <class E, In context, class F>
    void On(ecs::Entity<context> holder, F run) {
        if constexpr (ecs::Notice<E>) {
            Add<void, context>(holder.Home(), holder.Id(), nullptr, E::Place, std::move(run));
        } else {
            using T = typename E::Record;
            static_assert(ecs::Declares<T, E::Change>, "the record's row does not declare this event");
            constexpr bool hasRecord = ecs::Data<T> && (E::Change == ::On::Added || E::Change == ::On::SelfAdded);
            Add<std::conditional_t<hasRecord, const T, void>, context>(holder.Home(), holder.Id(),
                                                                       &ecs::RecordTypeIn<T, context>(),
                                                                       ecs::PlaceIn<T, E::Change>(), std::move(run));
        }
    }
    // Subscribes with an internal helper entity as the holder. It lasts until End, or until the game it is tagged with
    // ends.
    template <class E, In context, class F>
    void On(const ecs::ContextOf<context>& home, F run) {
        static_assert(!ecs::OfOneEntity<E>, "events of one entity are heard on that entity");
        if (isOver) return;
        On<E>(ecs::Entity<context>(home.Home(), listeners.OwnHolder(home.Home())), std::move(run));
    }

    // Ends the first of our subscriptions to this event on this holder.
    template <class E, In context>
    void End(ecs::Entity<context> holder) {
        listeners.End(holder.Home(), holder.Id(), ecs::PlaceIn<typename E::Record, E::Change>());
    }
    void End() { listeners.End(); }

private:
    template <class F>
    struct Boxed : ecs::Box {
        explicit Boxed(F run) : Run(std::move(run)) {}
        F Run;
    };

    template <class T, In context, class F>
    void Add(ecs::World& world, ecs::Entry holder, const ecs::RecordType* type, int place, F run) {
        if (isOver) return;
        // Most lambdas capture little more than `this`, so small ones are stored inline.
        constexpr std::size_t word = sizeof(std::uintptr_t);
        if constexpr (std::is_trivially_copyable_v<F> && sizeof(F) <= 3 * word && alignof(F) <= word) {
            const ecs::Call call = [](void* capture, const ecs::Delivery& delivery) {
                Invoke<T, context>(*static_cast<F*>(capture), delivery);
            };
            new (listeners.Add(world, holder, type, place, call, (sizeof(F) + word - 1) / word, false))
                F(std::move(run));
        } else {
            const ecs::Call call = [](void* capture, const ecs::Delivery& delivery) {
                Invoke<T, context>(static_cast<Boxed<F>*>(*static_cast<ecs::Box**>(capture))->Run, delivery);
            };
            auto box = std::make_unique<Boxed<F>>(std::move(run));
            *static_cast<ecs::Box**>(listeners.Add(world, holder, type, place, call, 1, true)) = box.release();
        }
    }

    template <class T, In context, class F>
    static void Invoke(F& run, const ecs::Delivery& delivery) {
        const ecs::Entity<context> entity(delivery.World, delivery.Entity);
        if constexpr (std::is_invocable_v<F&, ecs::Entity<context>>) {
            run(entity);
        } else if constexpr (std::is_invocable_v<F&>) {
            run();
        } else {
            static_assert(!std::is_void_v<T>, "this event has no record to tell of: take the entity or nothing");
            if constexpr (!std::is_void_v<T>) {
                static_assert(std::is_copy_constructible_v<T>, "listeners get a copy: take only the entity");
                T& record = *static_cast<T*>(delivery.Record);
                if constexpr (std::is_invocable_v<F&, T&>) {
                    run(record);
                } else {
                    run(entity, record);
                }
            }
        }
    }

    void ScopeEnded() override {
        isOver = true;
        End();
    }

    ecs::Listeners listeners;
    bool isOver = false;
};
