/*
 * Declares the function that adds the inventory's script command.
 */
#pragma once

class Registry;

void RegisterInventory(Registry& registry);
