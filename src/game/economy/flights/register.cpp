/*
 * Adds FlightsConfig to the registry under the name "Trovara".
 */
#include "game/economy/flights/register.h"

#include "app/startup/registry.h"
#include "game/economy/flights/flights_config.h"

void RegisterFlights(Registry& registry) { registry.AddConfig<FlightsConfig>("Trovara"); }
