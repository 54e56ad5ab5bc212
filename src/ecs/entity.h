// Entities are small handles that are copied freely. A handle never dangles: once its entity is destroyed it converts
// to false, has no records and still equals its copies.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "ecs/world.h"

namespace ecs {

// An entity of any context.
class Handle {
public:
    Handle() = default;
    Handle(World& world, Entry entry) : world(entry ? &world : nullptr), entry(entry) {}

    explicit operator bool() const { return world && world->IsAlive(entry); }
    friend bool operator==(const Handle&, const Handle&) = default;

    // Increases with each entity created in the context.
    std::uint32_t CreationIndex() const { return entry.Index; }
    void Destroy() const { Home().Destroy(entry); }
    // The game tag it was created with (see TagNew), or empty.
    std::string_view GameTag() const { return world ? world->TagOf(entry) : std::string_view(); }

    World& Home() const {
        if (!world) FailNull();
        return *world;
    }
    Entry Id() const { return entry; }

protected:
    [[noreturn]] static void FailNull();

    World* world = nullptr;
    Entry entry;
};

std::string ToString(const Handle& entity);  // "Game#17"
std::string Describe(const Handle& entity);  // with its records

template <In context>
class Entity : public Handle {
public:
    using Handle::Handle;

    template <class T>
    bool Has() const {
        return world && world->Has(entry, RecordTypeIn<T, context>());
    }
    // Returns a reference to the record. Writing through it raises no event; see Touch.
    template <Data T>
    T& Get() const {
        return *static_cast<T*>(Home().Get(entry, RecordTypeIn<T, context>()));
    }
    // Returns null if the entity lacks the record.
    template <Data T>
    T* Find() const {
        return world ? static_cast<T*>(world->Find(entry, RecordTypeIn<T, context>())) : nullptr;
    }

    // Throws if the entity already has the record.
    template <class T>
    void Add(T record) const {
        Home().Add(entry, RecordTypeIn<T, context>(), &record);
    }
    // Adds or overwrites the record. It always raises the event, even if the value is unchanged.
    template <class T>
    void Replace(T record) const {
        Home().Replace(entry, RecordTypeIn<T, context>(), &record);
    }
    // Raises the event for a record that was modified in place.
    template <class T>
    void Touch() const {
        Home().Touch(entry, RecordTypeIn<T, context>());
    }
    template <class T>
    void Remove() const {
        Home().Remove(entry, RecordTypeIn<T, context>());
    }
    // Does nothing for records that the entity lacks.
    template <class... T>
    void RemoveIfPresent() const {
        ((Has<T>() ? Remove<T>() : void()), ...);
    }
    // Adds or removes a flag. It does nothing if the flag already has that value.
    template <Flag T>
    void Set(bool value) const {
        if (Has<T>() != value) Home().Set(entry, RecordTypeIn<T, context>(), value);
    }
};

}  // namespace ecs

// The filter that every entity passes.
inline constexpr auto Always = [](const ecs::Handle&) { return true; };

using AppEntity = ecs::Entity<In::App>;
using AudioEntity = ecs::Entity<In::Audio>;
using BattlePassEntity = ecs::Entity<In::BattlePass>;
using ConfigEntity = ecs::Entity<In::Config>;
using GameEntity = ecs::Entity<In::Game>;
using GameStateEntity = ecs::Entity<In::GameState>;
using InputEntity = ecs::Entity<In::Input>;

// Marks an entity for destruction in the frame's cleanup. Its view is notified first, and groups that exclude Destroyed
// drop it immediately.
struct Destroyed {
    static constexpr ecs::Row Row{.Context = In::App | In::Audio | In::Game | In::GameState | In::Input,
                                  .Name = "Destroyed",
                                  .Events = {{On::SelfAdded, ecs::LastPlace}},
                                  .Cleanup = {Ends::Entity, 32}};
};

template <In context>
struct std::hash<ecs::Entity<context>> {
    std::size_t operator()(const ecs::Entity<context>& entity) const { return entity.CreationIndex(); }
};
