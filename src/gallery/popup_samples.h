// The game's popups in the gallery. No game runs there, so each template gets sample values in place of its class.
#pragma once

#include <string>
#include <vector>

class Interface;

void AddPopupSamples(Interface& interface);  // before the templates are loaded
std::vector<std::string> PopupSampleNames();
