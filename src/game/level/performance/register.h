/*
 * Lets startup code register the performance settings and debug page.
 */
#pragma once

class Registry;

void RegisterPerformance(Registry& registry);
