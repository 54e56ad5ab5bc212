/*
 * Declares the function that adds wrong-tap marks to the registry.
 */
#pragma once

class Registry;

void RegisterWrongTapMarks(Registry& registry);
