// The script commands and prints of the home screen; see docs/scripts.md.
#pragma once

class Registry;

void AddHomeCommands(Registry& registry);
