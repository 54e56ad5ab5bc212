/*
 * Declares the one call that registers the level flow.
 */
#pragma once

class Registry;

void RegisterFlow(Registry& registry);
