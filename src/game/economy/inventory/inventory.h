// How many boosters, tickets and the like the player holds. Saved whenever it changes.
#pragma once

#include "base/core/predicate.h"
#include "base/tasks/scope.h"
#include "game/economy/inventory_records.h"

#include <string_view>

// `location` tells analytics where the change happened.
void AddConsumable(ConsumableType type, int amount, std::string_view location = {});
void RemoveConsumable(ConsumableType type, int amount, std::string_view location = {});  // never goes below zero
void SetConsumableAmount(ConsumableType type, int amount, std::string_view location);    // ignores a negative amount

// Satisfied while the player holds one of these types and has unlocked it.
Predicate HasAnyNonLockedConsumableAmountPredicate(std::vector<ConsumableType> types);

class InventoryUserDataSystem {
public:
    void Initialise();

private:
    Scope life{"inventory"};
};
