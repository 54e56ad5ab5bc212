// The button to the game's page on Instagram, which is in the settings and in the main menu.
#pragma once

bool HasInstagramButton();
void OpenInstagram();
