#pragma once

#include "base/math/math.h"
#include "ecs/contexts.h"

// Drops confetti from the top of the visible area, in front of everything.
void ThrowConfetti();

// Shoots confetti up from a place on the screen. It stays below popups, unless it is an EffectOfPopup.
GameEntity BurstConfetti(Vec2 onScreen);
