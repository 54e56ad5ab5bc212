#pragma once

#include "base/math/math.h"

// Drops confetti from the top of the visible area, in front of everything.
void ThrowConfetti();

// Shoots confetti up from a place on the screen.
void BurstConfetti(Vec2 onScreen);
