// For popups that open by themselves on a map: they wait until the player is neither in a popup, a tutorial or an ad,
// nor watching an area open, the camera move by itself or the map end.
#pragma once

#include <functional>

#include "base/tasks/task.h"

bool IsCalmMoment();

// Lets a find's effect begin before a popup opens or new things appear.
inline constexpr double SecondsAfterFind = 0.7;
// The same for a found thing that first flies to its place on the HUD.
inline constexpr double SecondsAfterFlight = 1.8;

// Runs `action` at the first calm moment after the delay, unless the map ends before.
Task<> RunWhenCalm(double delaySeconds, std::function<void()> action);
