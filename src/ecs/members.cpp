/*
 * Keeps a group's list of entities as they come and go, and passes the changes on to the
 * collectors that registered with it. Leaving only blanks an entry, so the indexes of a running
 * walk stay valid; the gaps are closed later, when no walk is open. Both the index of each entity
 * and the runs of slots are worked out late, on the first call that needs them.
 */
#include "ecs/members.h"

#include <algorithm>
#include <utility>

#include "base/core/error.h"
#include "ecs/world.h"

namespace ecs {

namespace {
constexpr std::uint32_t PageSize = 256;
}

Collector::Collector(std::vector<Watch> groups) : watched(std::move(groups)) {
    for (const Watch& watch : watched) watch.Group->watchers.push_back({this, watch.Enters, watch.Leaves});
}

Collector::~Collector() {
    for (const Watch& watch : watched) {
        std::erase_if(watch.Group->watchers,
                      [this](const Members::Watcher& watcher) { return watcher.Collector == this; });
    }
}

// Judges by the present state: an entity that entered and left again no longer holds for a watch
// on entering alone.
bool Collector::StillHolds(Entry entity) const {
    return std::ranges::any_of(
        watched, [&](const Watch& watch) { return watch.Group->Contains(entity) ? watch.Enters : watch.Leaves; });
}

// Pages are created on demand, so slot 600 needs only page 2, at offset 88. A slot not yet noted
// reads as 0, which is also a valid index.
std::uint32_t& Members::PlaceOf(std::uint32_t slot) {
    const std::size_t page = slot / PageSize;
    if (page >= places.size()) places.resize(page + 1);
    if (!places[page]) places[page] = std::make_unique<std::uint32_t[]>(PageSize);
    return places[page][slot % PageSize];
}

bool Members::Contains(Entry entity) const { return world.IsAlive(entity) && Matches(world.RecordsOf(entity)); }

Entry Members::First() const {
    const auto found = std::ranges::find_if(entries, [this](Entry entity) { return world.IsAlive(entity); });
    return found == entries.end() ? Entry{} : *found;
}

void Members::Leave(Entry entity) {
    // Catches up on the entries added since the last call. Going upwards lets the later entry win
    // where two have the same slot.
    for (; noted < entries.size(); ++noted) {
        if (entries[noted]) PlaceOf(entries[noted].Slot) = static_cast<std::uint32_t>(noted);
    }
    entries[PlaceOf(entity.Slot)] = {};
    --count;
    runsAreStale = true;
    // With 10 members left, this waits until the list is longer than 28 entries, which spreads the
    // cost of compaction over many departures.
    if (walks == 0 && (count == 0 || entries.size() > 2 * count + 8)) Compact();
    if (!watchers.empty()) NotifyWatchers(entity, false, true);
}

void Members::Compact() {
    std::size_t kept = 0, stillNoted = 0;
    for (std::size_t i = 0; i < entries.size(); ++i) {
        if (!world.IsAlive(entries[i])) continue;
        // Entries from `noted` on have no stored index yet; Leave will note them at their new
        // position.
        if (i < noted) {
            PlaceOf(entries[i].Slot) = static_cast<std::uint32_t>(kept);
            ++stillNoted;
        }
        entries[kept++] = entries[i];
    }
    entries.resize(kept);
    noted = stillNoted;
}

void Members::MakeRoom() {
    if (walks == 0 && entries.size() > count + count / 4) Compact();
    if (entries.size() == entries.capacity()) entries.reserve(std::max<std::size_t>(4, entries.capacity() * 2));
}

void Members::NotifyWatchers(Entry entity, bool enters, bool leaves) {
    for (const Watcher& watcher : watchers) {
        if ((watcher.Enters && enters) || (watcher.Leaves && leaves)) watcher.Collector->Collect(entity);
    }
}

void Members::CheckNamed(const RecordType& type) const {
    if (!All.Has(type.Bit)) Fail("a walk over '{}' needs a group of entities that all have it", type.Row.Name);
}

const std::vector<Members::Run>& Members::Runs() {
    if (!std::exchange(runsAreStale, false)) return runs;
    runs.clear();
    for (Entry entity : entries) {
        if (!world.IsAlive(entity)) continue;
        const bool follows = !runs.empty() && entity.Slot == runs.back().Slot + runs.back().Count;
        // Slots 5, 6, 7 and 9 give the runs {5, 3} and {9, 1}, but a slot that begins a page of
        // records starts a new run.
        if (follows && entity.Slot % RecordsPerPage != 0) {
            ++runs.back().Count;
        } else {
            runs.push_back({entity.Slot, 1});
        }
    }
    return runs;
}

}  // namespace ecs
