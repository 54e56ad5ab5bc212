/*
 * Declares the single call that adds the cheat pages to a registry.
 */
#pragma once

class Registry;

void RegisterCheats(Registry& registry);
