#pragma once

// Drops confetti from the top of the visible area, in front of everything.
void ThrowConfetti();
