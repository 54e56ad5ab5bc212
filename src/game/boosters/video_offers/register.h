/*
 * Declares the function that adds the video offer settings to the registry.
 */
#pragma once

class Registry;

void RegisterVideoOffers(Registry& registry);
