/*
 * Declares the one call that registers the booster offers at startup.
 */
#pragma once

class Registry;

void RegisterBoosterOffers(Registry& registry);
