#include "game/economy/inventory/register.h"

#include "app/assets/assets.h"
#include "app/startup/registry.h"
#include "base/core/error.h"
#include "engine/script/script_player.h"
#include "game/economy/inventory/inventory.h"
#include "game/model/products/consumable_data.h"

static bool Give(ScriptCall& call) {
    const std::string& key = call.Word(0, "a booster");
    const BoosterData* booster = Assets<BoosterData>().Find(key);
    if (!booster) Fail("there is no booster '{}'", key);
    AddConsumable(booster->Type, static_cast<int>(call.Number(1, "how many")), "cheat");
    return true;
}

void RegisterInventory(Registry& registry) { registry.AddCommand("give", Give); }
