/*
 * Declares the entry point through which map loading adds its parts to the registry.
 */
#pragma once

class Registry;

void RegisterMapLoading(Registry& registry);
