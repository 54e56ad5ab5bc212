// Finds the entities of a group by a key. It remembers the key of each, so that an entity leaves under its old one,
// whatever made it leave.
#pragma once

#include <functional>
#include <string>
#include <unordered_map>
#include <vector>

#include "ecs/core/members.h"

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

    // Files what changed since the last time. Look-ups do it themselves.
    void CatchUp();

private:
    struct Filed {
        Entry Entity;
        std::string Key;
    };
    void File(Entry entity);

    World& world;
    Members& group;
    std::function<std::string(Entry)> keyOf;
    Collector changes;
    std::unordered_map<std::uint32_t, Filed> filed;  // by slot
    std::unordered_map<std::string, std::vector<Entry>> entities;
};

}  // namespace ecs
