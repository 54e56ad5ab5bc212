#pragma once

#include <functional>

class Subscriptions;

// Calls back when the map in play is left or another one begins to load in its place.
void OnMapExit(Subscriptions& listeners, const std::function<void()>& run);
