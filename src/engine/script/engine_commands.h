#pragma once

class ScriptPlayer;

// Adds the script commands for touch input, and the prints of the frame and the open views.
void AddEngineCommands(ScriptPlayer& player);
