// A theme is a palette of theme.json: "Default", and "Dark" for the evening.
#pragma once

#include <string_view>

void UseSavedTheme();  // call before the first frame

// Applies and saves the theme. An unknown id selects "Default".
void ChooseTheme(std::string_view id);

// Selects the fallback font for the language. Chinese and Japanese draw the same characters differently.
void UseFontFor(std::string_view language);
