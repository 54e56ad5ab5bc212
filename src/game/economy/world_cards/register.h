/*
 * Declares the call that adds the world card views to a registry.
 */
#pragma once

class Registry;

void RegisterWorldCards(Registry& registry);
