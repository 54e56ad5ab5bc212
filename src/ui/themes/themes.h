// A theme is a palette of theme.json: "Default", and "Dark" for the evening.
#pragma once

#include <string_view>

void UseSavedTheme();  // before the first picture

// From now on, and at the next start. One that is not there is "Default".
void ChooseTheme(std::string_view id);

// Letters that the theme's own font lacks: Chinese and Japanese write the same ones differently.
void UseFontFor(std::string_view language);
