#pragma once

class ScriptPlayer;

// What a finger does, and waiting for what it needs; prints of the frame and of the open views.
void AddEngineCommands(ScriptPlayer& player);
