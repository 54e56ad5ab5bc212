/*
 * Provides the script command "give", which adds a number of one consumable type, named as in the
 * enum, through AddConsumable.
 */
#include "game/economy/inventory/register.h"

#include "app/startup/registry.h"
#include "base/core/enums.h"
#include "base/core/error.h"
#include "engine/script/script_player.h"
#include "game/economy/inventory/inventory.h"
#include "game/model/products/consumable_data.h"

static bool Give(ScriptCall& call) {
    const std::string& name = call.Word(0, "a type of consumable");
    const std::span<const EnumValue> types = ValuesOf<ConsumableType>();
    const auto type = std::ranges::find(types, name, &EnumValue::Name);
    // Checked before type is read, because the end of the list holds no value.
    if (type == types.end()) Fail("there is no type of consumable '{}'", name);
    // The cast drops any fraction. A count below 1 adds nothing, though the command still returns
    // true.
    AddConsumable(static_cast<ConsumableType>(type->Number), static_cast<int>(call.Number(1, "how many")), "cheats");
    return true;
}

void RegisterInventory(Registry& registry) { registry.AddCommand("give", Give); }
