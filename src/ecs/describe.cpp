// Texts for logs, tests and the debug panel.
#include <fmt/ranges.h>

#include <algorithm>
#include <utility>

#include "ecs/world.h"

namespace ecs {

// Turns numbers, addresses, records, groups, entities and the whole world into text. FieldWriter
// builds up the text of a record field by field, while the World methods read slots, kinds and
// groups and change nothing. Names and records are sorted on the way, so that the texts do not
// depend on the bits of the types.
std::string NumberText(double number) { return fmt::format("{:g}", number); }
std::string AddressText(const void* object) { return object ? fmt::format("{}", object) : "null"; }

void FieldWriter::Add(const char* name, const std::string& value) const {
    // Without IsFirst the fields are strung together: X and a nested Size with W inside give "X =
    // 1, Size = {W = 2}". No comma opens the text or follows an opening brace.
    if (!IsFirst) {
        Text += fmt::format("{}{} = {}", Text.empty() || Text.ends_with('{') ? "" : ", ", name, value);
    } else if (std::exchange(*IsFirst, false)) {
        // The first value stands bare, without its name. The exchange has just lowered the flag,
        // so the fields after it are dropped.
        Text = value;
    }
}

void FieldWriter::Open(const char* name) const { Add(name, "{"); }

void FieldWriter::Close(const char* format) const {
    // The record's own braces have no indent before them.
    if (!IsFirst && std::string_view(format).starts_with("%s}")) Text += '}';
}

std::string World::NameOf(Entry entity) const {
    return entity ? fmt::format("{}#{}", name, entity.Index) : fmt::format("{}#nobody", name);
}

std::string World::NameOf(const Members& group) const {
    std::string text;
    const auto add = [&](const char* title, const TypeSet& types) {
        std::vector<std::string_view> names;
        types.Each([&](int bit) { names.push_back(pools[bit]->Type.Row.Name); });
        std::ranges::sort(names);
        if (!names.empty()) text += fmt::format("{}{}({})", text.empty() ? "" : " ", title, fmt::join(names, ", "));
    };
    add("All", group.All);
    add("Any", group.Any);
    add("None", group.None);
    return text;
}

std::string World::Describe(Entry entity) const {
    // Must come before the slot is read: its Kind may belong to a later entity by now.
    if (!IsAlive(entity)) return NameOf(entity) + " (gone)";
    std::vector<std::string> records;
    for (const Pool* pool : slots[entity.Slot].Kind->Pools) {
        const RecordType& type = pool->Type;
        const std::string fields = type.Text ? fmt::format("({})", type.Text(RecordAt(entity.Slot, type))) : "";
        // The space leads each part, so the parts join without a separator and an entity without
        // records is just its name.
        records.push_back(fmt::format(" {}{}", type.Row.Name, fields));
    }
    std::ranges::sort(records);
    return NameOf(entity) + fmt::format("{}", fmt::join(records, ""));
}

std::string World::Describe() const {
    const std::vector<Entry> all = All();
    std::string text = fmt::format("{}: {} entities\n", name, all.size());
    for (const auto& group : groups) text += fmt::format("  {}: {}\n", NameOf(*group), group->Count());
    for (Entry entity : all) text += fmt::format("  {}\n", Describe(entity));
    return text;
}

}  // namespace ecs
