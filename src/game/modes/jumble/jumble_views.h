// What the player sees of the jumble. No other code needs these classes by name.
#pragma once

class Registry;

void AddJumbleBoardViews(Registry& registry);      // items, mat, cloth and the marks of taps
void AddJumbleInterfaceViews(Registry& registry);  // bar, score, popups and the home card
