// The script command `go-home`, and `print player`: the coins, boosters, worlds and settings that the menu shows.
#pragma once

class Registry;

void AddHomeCommands(Registry& registry);
