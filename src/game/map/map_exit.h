#pragma once

#include <functional>

class Subscriptions;

// Calls back when the map in play is left or another one begins to load in its place. By then CurrentMap() may no
// longer be that map: what still has to know it is deferred in MapLife().
void OnMapExit(Subscriptions& listeners, const std::function<void()>& run);
