// Texts for logs, tests and the debug panel.
#include <fmt/format.h>

#include "ecs/core/world.h"

namespace ecs {

// Builds short names and a listing of the whole world from its slots, kinds and groups, and
// changes nothing. The listing puts the group texts and the entity texts together, a line for
// each.
std::string World::NameOf(Entry entity) const {
    return entity ? fmt::format("{}#{}", name, entity.Index) : fmt::format("{}#nobody", name);
}

std::string World::NameOf(const Members& group) const {
    std::string text;
    const auto add = [&](const char* title, const TypeSet& types) {
        std::string names;
        // names is also the test for the comma: two types give "A, B" in the order in which Each
        // visits their bits, and an empty set adds not even its title.
        types.Each([&](int bit) { names += (names.empty() ? "" : ", ") + std::string(pools[bit]->Type.Row.Name); });
        if (!names.empty()) text += fmt::format("{}{}({})", text.empty() ? "" : " ", title, names);
    };
    add("All", group.All);
    add("Any", group.Any);
    add("None", group.None);
    return text;
}

std::string World::Describe(Entry entity) const {
    std::string text = NameOf(entity);
    // Asked before the slot is read, as another entity may live there by now.
    if (!IsAlive(entity)) return text + " (gone)";
    for (const Pool* pool : slots[entity.Slot].Kind->Pools) text += fmt::format(" {}", pool->Type.Row.Name);
    return text;
}

std::string World::Describe() const {
    const std::vector<Entry> all = All();
    std::string text = fmt::format("{}: {} entities\n", name, all.size());
    for (const auto& group : groups) text += fmt::format("  {}: {}\n", NameOf(*group), group->Count());
    for (Entry entity : all) text += fmt::format("  {}\n", Describe(entity));
    return text;
}

}  // namespace ecs
