// A hash index over the entities of a group. It remembers each entity's key, so that it can remove the entry after the
// record has changed or gone.
#pragma once

#include <functional>
#include <string>
#include <unordered_map>
#include <vector>

#include "ecs/members.h"

namespace ecs {

class World;

class EntityIndex {
public:
    EntityIndex(World& world, Members& group, std::function<std::string(Entry)> key);
    ~EntityIndex();
    EntityIndex(const EntityIndex&) = delete;
    EntityIndex& operator=(const EntityIndex&) = delete;

    Entry Find(const std::string& key);
    std::vector<Entry> FindAll(const std::string& key);

    // Applies the pending changes to the index. Find and FindAll call it themselves.
    void ApplyChanges();

private:
    struct Indexed {
        Entry Entity;
        std::string Key;
    };
    void File(Entry entity);

    World& world;
    Members& group;
    std::function<std::string(Entry)> keyOf;
    Collector changes;
    std::unordered_map<std::uint32_t, Indexed> indexed;  // by slot
    std::unordered_map<std::string, std::vector<Entry>> entities;
};

}  // namespace ecs
