// The entities of a group, in the order in which they came to match.
#pragma once

#include <cstdint>
#include <memory>
#include <utility>
#include <vector>

#include "ecs/core/changes.h"
#include "ecs/core/record_type.h"

namespace ecs {

class Members;
class World;

// What a collector waits for: entities that come to match or are replaced, or that cease to or are.
struct Watch {
    Members* Group;
    bool Enters, Leaves;
};

// Whoever wants to know that a collector has something.
struct Sleeper {
    virtual void Wake() = 0;

protected:
    ~Sleeper() = default;
};

class Collector {
public:
    explicit Collector(std::vector<Watch> watched);
    ~Collector();
    Collector(const Collector&) = delete;
    Collector& operator=(const Collector&) = delete;

    // Whether what the entity was collected for is still so.
    bool StillHolds(Entry entity) const;

    void Collect(Entry entity) {
        if (sleeper && collected.IsEmpty()) sleeper->Wake();
        collected.Add(entity);
    }
    bool IsEmpty() const { return collected.IsEmpty(); }
    std::vector<Entry> Take() { return collected.Take(); }
    void GiveBack(std::vector<Entry>&& batch) { collected.GiveBack(std::move(batch)); }

    void WakeWithIt(Sleeper& who) {
        sleeper = &who;
        if (!IsEmpty()) who.Wake();
    }

private:
    std::vector<Watch> watched;
    Changes collected;
    Sleeper* sleeper = nullptr;
};

// May change while it is walked: who leaves is skipped, who enters waits for the next walk.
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
        runsAreOld = true;
        if (!watchers.empty()) TellWatchers(entity, true, false);
    }
    void Leave(Entry entity);
    // The dead stay in the list until it is next tidied: whole maps end at once.
    void Die(Entry entity) {
        if (--count == 0 && walks == 0) Clear();
        runsAreOld = true;
        if (!watchers.empty()) TellWatchers(entity, false, true);
    }
    // A record it is known by was replaced: a change that keeps the place.
    void Replaced(Entry entity) { TellWatchers(entity, true, true); }
    bool IsWatched() const { return !watchers.empty(); }

    // Gives the number of places to walk. Some are empty, and some hold the dead. They never close during a walk.
    std::size_t BeginWalk() {
        if (walks == 0 && entries.size() != count) Tidy();
        ++walks;
        return entries.size();
    }
    void EndWalk() { --walks; }
    Entry At(std::size_t place) const { return entries[place]; }

    // The members as rows of neighbouring slots on one page, for walks over plain records.
    struct Run {
        std::uint32_t Slot, Count;
    };
    const std::vector<Run>& Runs();
    // Every member must have a record to be walked that way.
    void CheckNamed(const RecordType& type) const;

private:
    friend class Collector;

    struct Watcher {
        Collector* Who;
        bool Enters, Leaves;
    };

    std::uint32_t& PlaceOf(std::uint32_t slot);
    void Clear() { entries.clear(), noted = 0; }
    void Tidy();
    void MakeRoom();
    void TellWatchers(Entry entity, bool enters, bool leaves);

    std::vector<Entry> entries;
    std::size_t count = 0;
    int walks = 0;
    bool runsAreOld = true;
    std::vector<Watcher> watchers;
    std::vector<Run> runs;

    // Where each is, by slot. Newborns are only appended; places are noted when somebody leaves.
    std::vector<std::unique_ptr<std::uint32_t[]>> places;
    std::size_t noted = 0;

    const World& world;
};

}  // namespace ecs
