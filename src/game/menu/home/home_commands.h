// The script commands and prints of the home screen; see docs/scripts.md.
#pragma once

#include <string>

class Registry;
class View;
class Widget;

void AddHomeCommands(Registry& registry);

// Adds "tap NAME" for a widget that may have to be scrolled into view. `find` looks for it in the top screen or popup.
using FindInTopView = Widget (*)(const View& top, const std::string& name);
void AddScrollAndTapCommand(Registry& registry, const std::string& name, FindInTopView find);
