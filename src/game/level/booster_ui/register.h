/*
 * Declares the one call that adds the booster views and print.
 */
#pragma once

class Registry;

void RegisterBoosterUi(Registry& registry);
