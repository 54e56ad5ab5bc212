/*
 * Declares the startup call that registers everything about pickups.
 */
#pragma once

class Registry;

void RegisterPickups(Registry& registry);
