/*
 * Declares the single call that adds the farm pass to the registry.
 */
#pragma once

class Registry;

void RegisterFarmPass(Registry& registry);
