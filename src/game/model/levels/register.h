/*
 * Declares the function through which startup adds the level rules' configuration.
 */
#pragma once

class Registry;

void RegisterLevelRules(Registry& registry);
