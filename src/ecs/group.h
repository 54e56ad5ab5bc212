// The entities that match a matcher, in the order in which they began to match. Those that did so before the group was
// first asked for lead it, in the order of their creation. A group may change during iteration: entities that leave are
// skipped, and those that enter are not visited.
#pragma once

#include <cstddef>
#include <iterator>
#include <type_traits>
#include <utility>
#include <vector>

#include "ecs/entity.h"

namespace ecs {

template <In context>
class Walk {
public:
    using value_type = Entity<context>;
    using difference_type = std::ptrdiff_t;

    Walk(World& world, Members& members) : world(&world), members(&members), end(members.BeginWalk()) { SkipHoles(); }
    ~Walk() {
        if (members) members->EndWalk();
    }
    Walk(Walk&& other) noexcept
        : world(other.world), members(std::exchange(other.members, nullptr)), at(other.at), end(other.end) {}
    Walk& operator=(Walk&& other) noexcept {
        std::swap(world, other.world);
        std::swap(members, other.members);
        std::swap(at, other.at);
        std::swap(end, other.end);
        return *this;
    }

    Entity<context> operator*() const { return {*world, members->At(at)}; }
    Walk& operator++() {
        ++at;
        SkipHoles();
        return *this;
    }
    void operator++(int) { ++*this; }
    bool operator==(std::default_sentinel_t) const { return at == end; }

private:
    void SkipHoles() {
        while (at != end && !world->IsAlive(members->At(at))) ++at;
    }
    World* world;
    Members* members;
    std::size_t at = 0, end;
};

template <In context>
class Group {
public:
    Group(World& world, Members& members) : world(&world), members(&members) {}

    std::size_t Count() const { return members->Count(); }
    bool IsEmpty() const { return Count() == 0; }
    bool Contains(Entity<context> entity) const { return members->Contains(entity.Id()); }
    Entity<context> First() const { return {*world, members->First()}; }          // null when empty
    Entity<context> Single() const { return {*world, world->Single(*members)}; }  // throws if there are several

    Walk<context> begin() const { return {*world, *members}; }
    std::default_sentinel_t end() const { return {}; }
    std::vector<Entity<context>> Entities() const {
        std::vector<Entity<context>> entities;
        for (Entity<context> entity : *this) entities.push_back(entity);
        return entities;
    }

    // Each([](const Position& position, Tint& tint) {...}) iterates over the records directly, many times faster than
    // calling Get. The callback must not add or remove anything, nor take the same record type twice.
    template <class F>
    void Each(F run) const {
        EachWith(run, &F::operator());
    }

private:
    template <class F, class... T>
    void EachWith(F& run, void (F::*)(T&...) const) const {
        (members->CheckNamed(RecordTypeOf<std::remove_const_t<T>>), ...);
        for (const Members::Run& row : members->Runs()) {
            EachOf<F, T...>(run, row.Count, RecordAt<T>(row.Slot)...);
        }
    }
    template <class F, class... T>
    static void EachOf(F& run, std::uint32_t count, T* __restrict... records) {
        for (std::uint32_t i = 0; i < count; ++i) run(records[i]...);
    }
    template <class T>
    T* RecordAt(std::uint32_t slot) const {
        return reinterpret_cast<T*>(world->RecordAt(slot, RecordTypeOf<std::remove_const_t<T>>));
    }

    World* world;
    Members* members;
};

}  // namespace ecs
