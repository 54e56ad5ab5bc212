/*
 * Declares the one call that adds all offers to a Registry.
 */
#pragma once

class Registry;

void RegisterOffers(Registry& registry);
