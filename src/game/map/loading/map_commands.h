// The script commands that load a map, and `print map`.
#pragma once

class Registry;

void AddMapCommands(Registry& registry);
