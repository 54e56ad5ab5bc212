/*
 * Declares the function that registers ad breaks with a given Registry.
 */
#pragma once

class Registry;

void RegisterAdBreaks(Registry& registry);
