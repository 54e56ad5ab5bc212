/*
 * Declares the call that registers coin views and debug pages.
 */
#pragma once

class Registry;

void RegisterCoins(Registry& registry);
