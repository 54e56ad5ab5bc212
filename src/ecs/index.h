// Indexes the entities of a group by a computed key. If the key is a record's first field, give that record's row a
// Lookup instead.
//
//     ecs::Index items{game, All<Collectable, ItemId>().None<Destroyed>(),
//                      [](GameEntity item) { return item.Get<ItemId>().Value; }};
#pragma once

#include <utility>
#include <vector>

#include "ecs/contexts.h"

namespace ecs {

template <In context>
class Index {
public:
    template <class M, class KeyOf>
    Index(const ContextOf<context>& home, M matcher, KeyOf keyOf)
        : world(home.Home()), index(world, world.Group(matcher.List()), [this, keyOf = std::move(keyOf)](Entry entry) {
              return FieldText(keyOf(Entity<context>(world, entry)));
          }) {}

    template <class Key>
    Entity<context> Find(const Key& key) {
        return {world, index.Find(FieldText(key))};
    }
    template <class Key>
    std::vector<Entity<context>> FindAll(const Key& key) {
        std::vector<Entity<context>> entities;
        for (Entry entry : index.FindAll(FieldText(key))) entities.emplace_back(world, entry);
        return entities;
    }

private:
    World& world;
    EntityIndex index;
};

}  // namespace ecs
