// The entities of a group. group.h tells their order.
#pragma once

#include <cstdint>
#include <memory>
#include <utility>
#include <vector>

#include "ecs/changes.h"
#include "ecs/record_type.h"

namespace ecs {

class Members;
class World;

// What a collector watches: entities entering a group, leaving it, or both. Replacing a record counts as both.
struct Watch {
    Members* Group;
    bool Enters, Leaves;
};

// Is notified when a collector stops being empty.
struct Wakeable {
    virtual void Wake() = 0;

protected:
    ~Wakeable() = default;
};

class Collector {
public:
    explicit Collector(std::vector<Watch> watched);
    ~Collector();
    Collector(const Collector&) = delete;
    Collector& operator=(const Collector&) = delete;

    // Whether the condition for which the entity was collected is still true.
    bool StillHolds(Entry entity) const;

    void Collect(Entry entity) {
        if (sleeper && collected.IsEmpty()) sleeper->Wake();
        collected.Add(entity);
    }
    bool IsEmpty() const { return collected.IsEmpty(); }
    std::vector<Entry> Take() { return collected.Take(); }
    void Clear() { collected.Clear(); }
    void GiveBack(std::vector<Entry>&& batch) { collected.GiveBack(std::move(batch)); }

    void SetWakeTarget(Wakeable& who) {
        sleeper = &who;
        if (!IsEmpty()) who.Wake();
    }

private:
    std::vector<Watch> watched;
    Changes collected;
    Wakeable* sleeper = nullptr;
};

// May be modified during iteration: entities that leave are skipped, and those that enter are not visited.
class Members {
public:
    Members(const World& world, const TypeSet& all, const TypeSet& any, const TypeSet& none)
        : All(all), Any(any), None(none), world(world) {}

    const TypeSet All, Any, None;
    bool Matches(const TypeSet& records) const {
        return records.Covers(All) && !records.Meets(None) && (Any == TypeSet{} || records.Meets(Any));
    }

    std::size_t Count() const { return count; }
    bool Contains(Entry entity) const;
    Entry First() const;

    void Enter(Entry entity) {
        if (entries.size() == entries.capacity()) MakeRoom();
        entries.push_back(entity);
        ++count;
        runsAreStale = true;
        if (!watchers.empty()) NotifyWatchers(entity, true, false);
    }
    void Leave(Entry entity);
    // Destroyed entities stay in the list until the next compaction, because whole maps are destroyed at once.
    void RemoveDestroyed(Entry entity) {
        if (--count == 0 && walks == 0) Clear();
        runsAreStale = true;
        if (!watchers.empty()) NotifyWatchers(entity, false, true);
    }
    // A record that the group matches on was replaced. The entity keeps its position.
    void Replaced(Entry entity) { NotifyWatchers(entity, true, true); }
    bool IsWatched() const { return !watchers.empty(); }

    // Starts an iteration and returns the entry count, including gaps and dead entities. Compaction waits for EndWalk.
    std::size_t BeginWalk() {
        if (walks == 0 && entries.size() != count) Compact();
        ++walks;
        return entries.size();
    }
    void EndWalk() { --walks; }
    Entry At(std::size_t place) const { return entries[place]; }

    // The members as runs of consecutive slots within a page, for fast iteration over their records.
    struct Run {
        std::uint32_t Slot, Count;
    };
    const std::vector<Run>& Runs();
    // Fails unless the group's matcher guarantees that every member has this record.
    void CheckNamed(const RecordType& type) const;

private:
    friend class Collector;

    struct Watcher {
        ecs::Collector* Collector;
        bool Enters, Leaves;
    };

    std::uint32_t& PlaceOf(std::uint32_t slot);
    void Clear() {
        entries.clear();
        noted = 0;
    }
    void Compact();
    void MakeRoom();
    void NotifyWatchers(Entry entity, bool enters, bool leaves);

    std::vector<Entry> entries;
    std::size_t count = 0;
    int walks = 0;
    bool runsAreStale = true;
    std::vector<Watcher> watchers;
    std::vector<Run> runs;

    // Each member's index in `entries`, by slot. It is filled lazily, when an entity leaves.
    std::vector<std::unique_ptr<std::uint32_t[]>> places;
    std::size_t noted = 0;

    const World& world;
};

}  // namespace ecs
