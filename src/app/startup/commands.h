#pragma once

class ScriptPlayer;

// Adds the script commands of docs/scripts.md that show or steer the start-up, the systems and the running game.
void AddStartCommands(ScriptPlayer& player);
