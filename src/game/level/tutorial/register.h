/*
 * Declares the function that adds tutorial data and views to a Registry.
 */
#pragma once

class Registry;

void RegisterTutorial(Registry& registry);
