/*
 * Declares the function that adds the flights' config to a Registry.
 */
#pragma once

class Registry;

void RegisterFlights(Registry& registry);
