/*
 * Keeps an index from a text key to the entities of a group and updates it lazily. Changes gather
 * in a collector until a lookup or the world's CleanUp applies them; File then moves each changed
 * entity from its old key to its current one.
 */
#include "ecs/entity_index.h"

#include <algorithm>

#include "base/core/log.h"
#include "ecs/world.h"

namespace ecs {

static const Logger logger{"Ecs"};

EntityIndex::EntityIndex(World& world, Members& group, std::function<std::string(Entry)> key)
    : world(world), group(group), keyOf(std::move(key)), changes({{&group, true, true}}) {
    // Entities that are already in the group cause no change, so they are queued by hand.
    for (std::size_t i = 0, end = group.BeginWalk(); i < end; ++i) {
        if (group.At(i)) changes.Collect(group.At(i));
    }
    group.EndWalk();
    world.indices.push_back(this);
}

EntityIndex::~EntityIndex() { std::erase(world.indices, this); }

Entry EntityIndex::Find(const std::string& key) {
    ApplyChanges();
    const auto found = entities.find(key);
    return found == entities.end() ? Entry{} : found->second.front();
}

std::vector<Entry> EntityIndex::FindAll(const std::string& key) {
    ApplyChanges();
    const auto found = entities.find(key);
    return found == entities.end() ? std::vector<Entry>{} : found->second;
}

void EntityIndex::ApplyChanges() {
    if (changes.IsEmpty()) return;
    std::vector<Entry> batch = changes.Take();
    for (Entry entity : batch) Guarded(logger, "Index", [&] { File(entity); });
    changes.GiveBack(std::move(batch));
}

void EntityIndex::File(Entry entity) {
    const bool belongs = group.Contains(entity);
    // Computed before the old entry is touched: if it throws, the index stays as it was.
    std::string key = belongs ? keyOf(entity) : std::string{};

    const auto old = indexed.find(entity.Slot);
    if (old != indexed.end()) {
        if (belongs && old->second.Entity == entity && old->second.Key == key) return;
        const auto same = entities.find(old->second.Key);
        std::erase(same->second, old->second.Entity);
        // No empty list may stay behind, because Find takes front() of whatever it finds.
        if (same->second.empty()) entities.erase(same);
        indexed.erase(old);
    }
    if (!belongs) return;
    entities[key].push_back(entity);
    indexed[entity.Slot] = {entity, std::move(key)};
}

}  // namespace ecs
