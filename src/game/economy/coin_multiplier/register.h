/*
 * Declares one function; a forward declaration of Registry suffices for its reference parameter.
 */
#pragma once

class Registry;

void RegisterCoinMultiplier(Registry& registry);
