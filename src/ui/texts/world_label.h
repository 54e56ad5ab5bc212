// Lets a thing of the world show a text, centred on its position and in the player's language:
//
//   "WorldLabel": {"LocalizeTextKey": "Start.Motto"}
#pragma once

#include <string>

class Object;
class Templates;

void AddWorldLabel(Templates& templates);
// The same for a text that code composes. `style` is an interface template with a label called Text.
void ShowWorldLabel(Object& on, std::string text, std::string style);
