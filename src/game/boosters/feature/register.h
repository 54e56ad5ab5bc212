/*
 * Declares the call that enters the boosters into a registry.
 */
#pragma once

class Registry;

void RegisterBoosters(Registry& registry);
