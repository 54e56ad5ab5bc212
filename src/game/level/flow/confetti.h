#pragma once

// Over everything, from the upper edge of what the player sees.
void ThrowConfetti();
