#pragma once

class ScriptPlayer;

// Adds the script commands "language German" and "theme Dark".
void AddInterfaceCommands(ScriptPlayer& player);
