#pragma once

class ScriptPlayer;

// Adds the script commands of the start-up and the running games. docs/scripts.md describes them.
void AddStartCommands(ScriptPlayer& player);
